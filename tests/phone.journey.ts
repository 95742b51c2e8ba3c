/*
 * These journeys run the app on a simulated installed phone and check what it does with the
 * phone's own abilities: its disk, other apps, Bluetooth and camera. A test signs in or opens a
 * new phone, sets switches or codes on it, taps through the pages, and then looks at the page, the
 * handset or the sandbox's records. What arrives late is polled for, because a tap returns before
 * its effects are complete.
 */
import { readFile } from 'node:fs/promises'
import { expect, it } from 'vitest'
import { newPhone, state, switchSandbox, useSandbox } from './harness'
import { InstalledPhone } from './phone/installed'
import { press, signedIn } from './steps'
import { openTools } from './toolSteps'

useSandbox()

it.each(['android', 'ios'] as const)(
  'on %s somebody signs in, and is still there after the app was killed',
  async system => {
    const phone = await signedIn('director', undefined, new InstalledPhone(system))
    await phone.sees('今日作业')
    await phone.restart()
    await phone.at('pages/comm/home')
    await phone.sees('今日作业')
    // The bar above the keyboard is expected on iOS alone.
    expect(phone.handset.hasKeyboardBar).toBe(system === 'ios')
  },
)

it('a document is opened by an app of the phone', async () => {
  const phone = await signedIn('director', undefined, new InstalledPhone())
  await phone.tap('更换跌落式熔断器，装设接地线两组')
  await phone.at('pages/quorlin/daily/dailyDetails')
  await phone.page.getByRole('button', { name: 'PDF' }).click()
  // The whole list is compared, so a second handing over would fail the test as well.
  await expect
    .poll(() => phone.handset.handedOver)
    .toEqual([{ method: 'FileViewer.openDocumentFromLocalPath', options: { path: expect.any(String) } }])
  const { path } = phone.handset.handedOver[0]!.options as { path: string }
  // A page that the app shows could lead its frame there: it may not know where.
  expect(path).toMatch(/\/[0-9a-f-]{36}\/[^/]+$/)
  // The path is the phone's own; the disk turns it into the real place, where the bytes can be
  // read.
  expect(await readFile(phone.handset.disk.real(path), 'utf8')).toContain('%PDF-')
})

it('padlocks of every kind open by Bluetooth', async () => {
  const phone = await signedIn('director', undefined, new InstalledPhone())
  const open = async (name: string) => {
    await phone.showCode(`YXSJ${name}`)
    await phone.tap('开锁')
    await phone.tap('确定')
  }
  await phone.tap('快捷操作')
  await phone.tap('智能锁')
  await phone.at('pages/quorlin/smartLock/menu_lock')
  // Without the permission the page must show its hint. This try may leave no record either: the
  // list checked further down begins with the refused opening.
  phone.handset.mayFindDevices = false
  await phone.showCode('YXSJ04D3F6B9')
  await phone.tap('开锁')
  await phone.sees('请在系统设置中允许本应用使用附近设备和精确位置')
  await phone.tap('取消')
  phone.handset.mayFindDevices = true
  // Cuts off the four letters that were put before the name: YXSJ04D3F6B9 becomes 04D3F6B9.
  const onRecord = async () =>
    (await state<{ openings: { qrCode: string }[] }>('locks')).openings.map(({ qrCode }) => qrCode.slice(4))
  await switchSandbox({ padlocks: 'refuses' })
  await open('04D3F6B9')
  await phone.sees('开锁失败')
  // A failed try stands on record too.
  await expect.poll(onRecord).toEqual(['04D3F6B9'])
  await switchSandbox({ padlocks: null })
  const locks = ['01A7C3E9', '02B1D4F6', '03C2E5A8', '04D3F6B9']
  // The refused try stays at the head of the list while each opening adds one name. At index 1 the
  // list is 04D3F6B9, 01A7C3E9, 02B1D4F6.
  for (const [at, name] of locks.entries()) {
    await open(name)
    await expect.poll(onRecord).toEqual(['04D3F6B9', ...locks.slice(0, at + 1)])
  }
})

it('the camera reads the code of a tool', async () => {
  const phone = await signedIn('director', undefined, new InstalledPhone())
  await openTools(phone)
  await phone.showCode('013000000000001')
  await phone.tap('器具识别')
  await phone.at('pages/into/wmq/applianceDetail/applianceDetail')
  await phone.sees('可使用')
})

it.each(['android', 'ios'] as const)(
  'on %s no other app covers this one while an ID card is read: nothing typed gets lost',
  async system => {
    const phone = await newPhone(new InstalledPhone(system))
    await phone.tap('用户注册')
    await press(phone, '同意')
    await phone.page.getByLabel('手机号').fill('13812345678')
    const wasCovered: unknown[] = []
    // Listens before the first scan, so that a file chooser opened at any point of the reading
    // would be noticed. The list must still be empty at the end.
    phone.page.on('filechooser', chooser => wasCovered.push(chooser))
    const scan = () => press(phone, '扫描')
    await scan()
    const shutter = phone.page.getByRole('button', { name: '拍照' })
    await shutter.waitFor()
    // Android has a back key: it must close the camera and leave the form as it was, after which a
    // second scan works.
    if (system === 'android') {
      phone.handset.back()
      await shutter.waitFor({ state: 'detached' })
      await scan()
    }
    await shutter.click()
    const card = phone.page.getByLabel('身份证')
    await expect.poll(() => card.inputValue()).toHaveLength(18)
    expect(await phone.page.getByLabel('手机号').inputValue()).toBe('13812345678')
    expect(wasCovered).toEqual([])
  },
)

import { expect, it } from 'vitest'
import { PlatformPhone } from './enterprisePlatform'
import { photograph, state, useSandbox } from './harness'
import { card, goBack, openWithoutMenu, press, signedIn } from './steps'

useSandbox()

/** A page that a copier has scanned, in the form that takes a reader of its own: all black. */
const scanned = Buffer.from(`%PDF-1.5
1 0 obj<</Type/Catalog/Pages 2 0 R>>endobj
2 0 obj<</Type/Pages/Kids[3 0 R]/Count 1>>endobj
3 0 obj<</Type/Page/Parent 2 0 R/MediaBox[0 0 8 8]/Contents 4 0 R/Resources<</XObject<</I 5 0 R>>>>>>endobj
4 0 obj<</Length 20>>stream
8 0 0 8 0 0 cm /I Do
endstream endobj
5 0 obj<</Subtype/Image/Width 8/Height 8/ColorSpace/DeviceGray/BitsPerComponent 8/Length 179/Filter[/ASCIIHexDecode/JPXDecode]>>stream
ff4fff510029000000000008000000080000000000000000000000080000000800000000000000000001070101ff52000c00000001000004040001ff5c00044040ff90000a0000000000160001ff93df8028115054a36fffd9>
endstream endobj
trailer<</Root 1 0 R>>`)

it('inside the enterprise platform a day starts without a network, and arrives by itself once it is back', async () => {
  const phone = await signedIn('director', undefined, new PlatformPhone())
  const { page } = phone
  await phone.tap('开工')
  await phone.at('pages/quorlin/daily/workFlow_zq')
  await phone.tap('知道了')
  await phone.offline()
  await phone.sees('无网络')
  await photograph(phone, '票卡单', 2)
  await photograph(phone, '班前会及安全交底', 1)
  // The app itself would offer the offline page by now.
  expect(await page.getByText('是否切换到离线状态').count()).toBe(0)
  await phone.tap('离线提交')
  await phone.sees('离线保存成功')
  await phone.at('pages/comm/home')
  await phone.offline(false)
  const states = async () => {
    const { days } = await state<{ days: { state: string; content: string }[] }>('fieldwork')
    return days.filter(day => day.content.includes('跌落式')).map(day => day.state)
  }
  await expect.poll(states, { timeout: 20_000 }).toContain('WORKING')

  // The way there, in the words of an Android phone.
  await card(phone, '跌落式').getByRole('button', { name: '导航' }).first().click()
  await phone.tap('高德地图')
  await expect.poll(() => phone.asked()).toContain('request3rdApp: {"scheme":"amapuri://route/plan/')
})

it('inside the enterprise platform scanner, padlocks and the turning of films are those of the platform', async () => {
  const phone = await signedIn('director', undefined, new PlatformPhone())
  await phone.tap('快捷操作')
  await phone.tap('智能锁')
  await phone.at('pages/quorlin/smartLock/menu_lock')
  await phone.page.evaluate(() => (window.platform.code = 'YXSJ01A7C3E9'))
  await phone.tap('开锁')
  await phone.tap('确定')
  await phone.sees('开锁成功')

  await openWithoutMenu(phone, 'other/warningEducation/pages/safety/safety')
  await phone.tap('杆塔作业失去保护高处坠落')
  await phone.at('other/warningEducation/pages/safety/detail')
  for (const [turn, orientation] of [
    ['全屏', '0'],
    ['退出全屏', '1'],
  ] as const) {
    await press(phone, turn)
    const call = `ext_screenControl_direction: {"orientation":"${orientation}"}`
    await expect.poll(() => phone.asked()).toContain(call)
  }
})

it('inside the enterprise platform a document opens in the app, and never a web page that calls itself one', async () => {
  const phone = await signedIn('director', undefined, new PlatformPhone())
  const { page } = phone
  await phone.tap('快捷操作')
  await phone.tap('帮助中心')
  const name = '班组管控操作手册'
  const open = () => card(phone, name).getByRole('button', { name: '查看附件' }).click()
  await open()
  const paper = page.getByRole('dialog', { name })
  const ink = () =>
    paper
      .locator('canvas')
      .first()
      .evaluate((canvas: HTMLCanvasElement) =>
        canvas
          .getContext('2d')!
          .getImageData(0, 0, canvas.width, canvas.height)
          .data.some((value, at, all) => at % 4 === 0 && value < 50 && all[at + 3]),
      )
  await expect.poll(ink).toBe(true)
  await goBack(phone)
  await paper.waitFor({ state: 'hidden' })

  await page.route(/downloadFile/, route => route.fulfill({ contentType: 'application/pdf', body: scanned }))
  await open()
  await expect.poll(ink).toBe(true)
  await goBack(phone)
  await paper.waitFor({ state: 'hidden' })

  for (const reply of [
    // It would run with the rights of the app, and read the token.
    { contentType: 'text/html', body: '<script>opener.seen = localStorage.length</script>' },
    { contentType: 'application/pdf', body: 'damaged, or locked by a password' },
  ]) {
    await page.route(/downloadFile/, route => route.fulfill(reply))
    const saved = page.waitForEvent('download')
    await open()
    expect((await saved).suggestedFilename()).toBe(`${name}.pdf`)
    await phone.sees('该文件暂不支持预览')
  }
  expect(page.context().pages()).toHaveLength(1)
})

/*
 * Drives the app as it runs when installed on a phone, lets one thing around it fail, and checks
 * what its user reads and what still reaches the sandbox. Trouble comes from two sides:
 * `phone.handset` refuses native calls, changes the network or sends the app to the back, while
 * `switchSandbox` makes the server fail. Where a test is about the next start, the trouble is set
 * first and `restart` follows. `settled` stands before checks that something did not happen, since
 * such a check would pass too early while work is still going on.
 */
import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { countsOf, dayOf, openDay, takeStartPhotos } from './daySteps'
import { address, photograph, state, switchSandbox, useSandbox } from './harness'
import { InstalledPhone } from './phone/installed'
import { Refused } from './phone/native'
import {
  accept,
  card,
  fromMenu,
  loseNetwork,
  openAssignment,
  openWithoutMenu,
  pick,
  press,
  signedIn,
} from './steps'

useSandbox()

/**
 * Shared by the two tests that refuse `Filesystem.writeFile`. The I/O errors of the first test
 * carry the same code, so only the message tells a full phone from another failure.
 */
const full = new Refused(
  "'writeFile' failed with: write failed: ENOSPC (No space left on device)",
  'OS-PLUG-FILE-0013',
)
/**
 * Builds a new phone with each call. A test that needs a certain system calls `signedIn` itself.
 */
const installed = (account = 'director') => signedIn(account, undefined, new InstalledPhone())

it.each(['readdir', 'readFile'])(
  'waits for its records as long as the phone refuses %s, and signs nobody out',
  async method => {
    const phone = await installed()
    // What the sign-in still reads must be done before the fault is set, so that the refusal meets
    // the restart and nothing earlier.
    await phone.settled()
    const trouble = new Refused(`'${method}' failed with: I/O error`, 'OS-PLUG-FILE-0013')
    phone.handset.faults.set(`Filesystem.${method}`, trouble)
    await phone.restart()
    await phone.sees('暂时无法读取本机保存的数据')
    // Nothing is tapped from here on. The home page has to come by itself, which shows that the
    // app tries again and that the account was kept.
    phone.handset.faults.clear()
    await phone.at('pages/comm/home')
  },
)

it('says why no photo can be taken where the app may not use the camera', async () => {
  const phone = await installed()
  await openDay(phone)
  // Android answers for the camera, without a word.
  await phone.page.evaluate(() =>
    document.addEventListener('click', event => {
      // Only the click on a file input is stopped, which keeps the chooser shut. The `cancel`
      // event is what a browser sends when a chooser closes without a file. The listener lives in
      // the loaded document, so a restart between here and the press would remove it.
      if (!(event.target as Element).matches('[type=file]')) return
      event.preventDefault()
      event.target!.dispatchEvent(new Event('cancel'))
    }),
  )
  await press(phone, '拍照')
  await phone.sees('请在系统设置中允许本应用使用相机')
})

it('leads to the settings that keep positions from the app: those of the phone, or its own', async () => {
  const phone = await installed()
  const { handset } = phone
  // Empties the list while reading it, so each call gives only what was handed over since the last
  // one. That is why the second check expects `['location']` alone and not
  // `['application_details', 'location']`.
  const settings = () => handset.handedOver.splice(0).map(({ options }) => options)
  handset.mayLocate = false
  await phone.restart()
  await phone.sees('请在系统设置中允许本应用使用定位')
  await press(phone, '设置')
  await expect.poll(settings).toEqual(['application_details'])
  // Who has refused it is not asked again by each map.
  const { questions } = handset
  await phone.tap('全景')
  // The phone may have known its place before.
  await phone.sees(/项作业|未获取到定位/)
  await phone.settled()
  // Compared only after `settled`, since a question that the map asks late would otherwise be
  // missed.
  expect(handset.questions).toBe(questions)
  // `mayLocate` is not set back. With both in the way, the app is expected to lead to the location
  // service of the phone first.
  await switchSandbox({ position: null })
  await phone.restart()
  await phone.sees('请打开定位服务')
  await press(phone, '去设置')
  await expect.poll(settings).toEqual(['location'])
})

it('reads the code that the camera sees', async () => {
  const phone = await installed()
  await phone.showCode('RY:worker1')
  await phone.tap('快捷操作')
  await phone.tap('信息识别')
  await phone.at('pages/quorlin/daily/infoIdentify')
})

it('a map gets its streets past the rules of the web', async () => {
  const phone = await installed()
  const style = {
    version: 8,
    sources: { streets: { type: 'vector', tiles: ['https://streets.example/{z}/{x}/{y}.pbf'] } },
    layers: [{ id: 'roads', type: 'line', source: 'streets', 'source-layer': 'roads' }],
  }
  // The slash is matched in its escaped form, `%2F`, as it stands when one address is carried
  // inside another. The style then names a tile server of a foreign origin.
  await phone.page.route(/map%2Fstyle/, route => route.fulfill({ json: style }))
  // Begins to listen before the tap and is awaited after it, so a quick request can't slip by. The
  // path belongs to Capacitor's native HTTP, to which the cross-origin rules of the web view do
  // not apply.
  const asked = phone.page.waitForRequest(/_capacitor_http_interceptor_.*streets\.example/)
  await phone.tap('全景')
  await asked
})

it.each([
  ['https://updates.example/app.apk', true],
  ['https://elsewhere.example/app.apk', false],
])('a forced update from %s is fetched by the browser: %s', async (versionUrl, isFetched) => {
  const phone = await installed()
  const body = JSON.stringify({ name: 'QUV', versionCode: '1.0.9', versionUrl, versionRemark: '更省电' })
  await fetch(`${address}/sandbox/version`, { method: 'POST', body })
  await phone.restart()
  await phone.sees('更省电')
  await press(phone, '立即更新')
  // Waits for the refusal before the list is checked: an empty list would match at once, even if
  // the app had not decided yet.
  if (!isFetched) await phone.sees('更新地址不受信任')
  const opened = isFetched ? [{ method: 'AppLauncher.openUrl', options: { url: versionUrl } }] : []
  await expect.poll(() => phone.handset.handedOver).toEqual(opened)
})

it.each(['android', 'ios'] as const)(
  'on %s neither a stronger signal nor a question of the system is taken for a way back',
  async system => {
    const phone = await signedIn('director', undefined, new InstalledPhone(system))
    const { handset, page } = phone
    const { asked } = handset.web
    const welcome = page.getByText('程序已经返回前台运行')
    await phone.settled()
    // A welcome left from the start has to be gone, or the count of zero below would be about that
    // one.
    await welcome.waitFor({ state: 'detached' })
    // Empties the array in place. `asked` is the handset's own list, and a new array would not
    // receive the later requests.
    asked.length = 0
    for (let times = 0; times < 5; times++) {
      // The network was there already, so this reports a connection without any loss before it.
      // Five rounds must lead neither to a welcome nor to a request for the plans.
      handset.setNetwork(true)
      handset.interrupt()
    }
    await phone.settled()
    expect(asked).not.toContain('/quv-pla/persons/plans')
    expect(await welcome.count()).toBe(0)

    // The counterpart: after really leaving and coming back the same signs must appear. Without
    // it, the checks above would also pass in an app that never reacts.
    handset.setFront(false)
    handset.setFront(true)
    await welcome.waitFor()
    handset.setNetwork(false)
    handset.setNetwork(true)
    await expect.poll(() => asked).toContain('/quv-pla/persons/plans')
  },
)

it('offers the way back online although the network was there before the offline page had loaded', async () => {
  const phone = await installed()
  await loseNetwork(phone)
  // The function given to a Promise runs at once, so `load` already releases `isBack` when the
  // route is set.
  let load = () => {}
  const isBack = new Promise<void>(resolve => (load = resolve))
  await phone.page.route(/offLine_myBusiness_zq-.*js/, async route => {
    await isBack
    await route.fallback()
  })
  await phone.tap('确定')
  await phone.at('pages/quorlin/offLine_myBusiness_zq')
  // The order is the point of the test. The network returns while the script of the page is held
  // back, so the page can't hear the change and has to look at the state once it runs.
  await phone.offline(false)
  load()
  await phone.sees('是否切换到在线状态')
})

it('a phone whose date is wrong says so where work is shown and begun, while there is a network', async () => {
  const phone = await installed()
  await phone.settled()
  // One day ahead, as 24 × 60 × 60 × 1000 is 86,400,000 milliseconds. The sign-in was made with
  // the right date.
  await phone.page.clock.setSystemTime(Date.now() + 86_400_000)
  await press(phone, '刷新')
  await phone.sees('手机日期是')
  // The day's team comes later, without a word, and without the same question.
  await switchSandbox({ fail: { path: 'planId/workers', status: 503, times: 1 } })
  await card(phone, '跌落式').getByRole('button', { name: '开工' }).first().click()
  await phone.at('pages/quorlin/daily/workFlow_zq')
  await accept(phone, '手机日期不正确')
  await phone.tap('知道了')
  await phone.page.getByText('成员的照片加载失败').waitFor({ state: 'detached' })
  await phone.settled()
  // The question was accepted once and must not return when the team has come, while the standing
  // hint about the date stays until the network is lost.
  expect(await phone.page.getByText('手机日期不正确').count()).toBe(0)
  await phone.sees('手机日期是')
  await loseNetwork(phone)
  await phone.tap('取消')
  await phone.page.getByText('手机日期是').locator('visible=true').waitFor({ state: 'detached' })
})

it('photos of a member arrive although the map service is gone', async () => {
  // Set before the sign-in and without `times`, as the map is to be gone from the first page to
  // the last.
  await switchSandbox({ fail: { path: '/sandbox/map', status: 503 } })
  const phone = await installed('member')
  await card(phone, '跌落式').getByRole('button', { name: '开工' }).first().click()
  await phone.at('pages/quorlin/daily/workFlow_zq')
  await phone.tap('知道了')
  await photograph(phone, '票卡单', 2)
  await photograph(phone, '班前会及安全交底', 1)
  await press(phone, '上传')
  await phone.sees('上传成功')
})

it('a day begins although the phone has no room left', async () => {
  const phone = await installed()
  const errors: string[] = []
  await openDay(phone)
  await takeStartPhotos(phone)
  // Collects exceptions that nobody in the page caught. The fault is set after the photos were
  // taken, so it meets only what is written from the submission on.
  phone.page.on('pageerror', error => errors.push(String(error)))
  phone.handset.faults.set('Filesystem.writeFile', full)
  await phone.tap('提交开工阶段')
  await phone.sees('提交作业阶段')
  await phone.settled()
  expect((await dayOf('跌落式')).state).toBe('WORKING')
  expect(await countsOf('跌落式', 'ticket', 'pcm')).toEqual([2, 1])
  expect(errors).toEqual([])
})

it('an inspection that was sent from a full phone does not come back, or its writer is told', async () => {
  const phone = await installed('auditor')
  const { disk, faults } = phone.handset
  // Runs twice. The first time there is nothing to restore; the second time the missing message
  // shows that the inspection sent from the full phone left no draft behind.
  const write = async () => {
    await fromMenu(phone, '检查结果录入', 'pages/quorlin/onDuty/dealDutyPlan')
    await phone.sees('示例省')
    await phone.settled()
    expect(await phone.page.getByText('已恢复上次未提交的内容').count()).toBe(0)
    await pick(phone, '被检单位', '安全监察部')
    await photograph(phone, '现场采集', 1)
    await phone.settled()
  }
  await write()
  await disk.fillUp(0)
  await press(phone, '提交')
  await phone.sees('提交成功')
  // The camera's copy goes a moment after its photo was taken.
  await phone.page.waitForTimeout(2000)
  await phone.restart()
  // Room is needed again, as the second round takes another photo.
  disk.empty()
  await write()
  faults.set('Filesystem.writeFile', full)
  await press(phone, '提交')
  await phone.sees('已提交成功，但手机存储空间不足，草稿未能删除，请勿重复提交')
})

it('an inspection whose only photo the phone has lost arrives with a new one', async () => {
  const phone = await installed('supervisor')
  await openAssignment(phone)
  await photograph(phone, '现场采集', 1)
  await loseNetwork(phone)
  await phone.tap('取消')
  await phone.tap('离线提交')
  await phone.sees('离线保存成功')
  // Done after the offline save, so the record still exists but its file does not. Without
  // `force`, `rm` fails on a missing folder, so this also shows that the photo had been written
  // there.
  await rm(join(phone.handset.disk.folder('DATA'), 'media'), { recursive: true })
  await phone.at('pages/quorlin/myBusiness_zq_tab')
  await phone.offline(false)
  await phone.tap('首页')
  await phone.sees('无法上传：手机上已找不到该文件')
  await openWithoutMenu(phone, 'pages/quorlin/offLine_myBusiness_zq?tab=1')
  await phone.choose(() => press(phone, '重新拍照'), 'photo.jpg', 'image/jpeg', await phone.seen())
  await phone.sees('操作成功')
  const { inspections } = await state<{ inspections: { id: string; attachmentIds?: string[] }[] }>(
    'fieldwork',
  )
  // Exactly one attachment: the new photo replaces the lost one and does not join it.
  expect(inspections.find(each => each.attachmentIds?.length === 1)).toBeTruthy()
})

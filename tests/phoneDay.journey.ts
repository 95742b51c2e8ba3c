/*
 * Plays working days through the app's pages on a simulated phone and checks much of the outcome
 * on the sandbox that stands for the servers. The handset supplies what a page alone cannot: an
 * ended app, a lost network, another app in front. Files and the state of the network belong to
 * the handset, so they outlast kill and restart. Sandbox switches such as slow and fail are set
 * back by the test itself before the steps that need normal answers.
 */
import { expect, it } from 'vitest'
import { countsOf, dayOf, dayWith, openDay, startOffline, takeStartPhotos } from './daySteps'
import { address, glance, photograph, state, switchSandbox, useSandbox } from './harness'
import { InstalledPhone } from './phone/installed'
import { accept, card, inFooter, openAssignment, noon, press, setNoon, signedIn } from './steps'

// The main roads of the field, on a phone: its files, its key store, its HTTP, photos of 12 megapixels.
useSandbox()

const onPhone = (account: string, system?: 'android' | 'ios') =>
  signedIn(account, undefined, new InstalledPhone(system))

const arrived = async (fileId: string): Promise<Buffer> =>
  Buffer.from(await (await fetch(`${address}/sandbox/file/${fileId}`)).arrayBuffer())

/** Back to the work that had begun when the app was ended. */
async function goOn(phone: InstalledPhone): Promise<void> {
  await card(phone, '跌落式').getByRole('button', { name: '继续作业' }).first().click()
  await phone.at('pages/quorlin/daily/workFlow_zq')
  await phone.tap('知道了')
}

interface Inspection {
  id: string
  state: string
  attachmentIds?: string[]
}

declare global {
  interface Window {
    takeMicrophone?: () => void
  }
}

/** Width and height of a JPEG. */
function sizeOf(photo: Buffer): number[] {
  // Skips the two-byte start marker, then hops from segment to segment: a marker takes 2 bytes,
  // and the length after it counts itself, so a first segment of length 16 moves `at` from 2 to
  // 20. It stops at a frame header, C0 to C2, where the height comes before the width. In data
  // without one, reading past the end throws a RangeError.
  let at = 2
  while (photo.readUInt8(at + 1) < 0xc0 || photo.readUInt8(at + 1) > 0xc2)
    at += 2 + photo.readUInt16BE(at + 2)
  return [photo.readUInt16BE(at + 7), photo.readUInt16BE(at + 5)]
}

it('a day on site from start to end, with photos as phones take them', async () => {
  await setNoon()
  const phone = await onPhone('director')
  phone.lens = [4000, 3000]
  await openDay(phone)
  await takeStartPhotos(phone)
  await phone.tap('提交开工阶段')
  await phone.sees('提交作业阶段')
  await photograph(phone, '安全措施', 1)
  await phone.tap('提交作业阶段')
  await inFooter(phone).getByRole('button', { name: '收工' }).waitFor()
  expect(await countsOf('跌落式', 'ticket', 'pcm', 'sm')).toEqual([2, 1, 1])
  const { id, smAttachmentIds } = await dayOf('跌落式')
  expect(sizeOf(await arrived((smAttachmentIds as string[])[0]!))).toEqual([4000, 3000])

  // Ten minutes must lie between the start and the end. Meanwhile the system has ended the app.
  await photograph(phone, '班后会及工作总结', 1)
  await phone.kill()
  // 2,400,000 ms are 40 minutes, so the sandbox's clock stands 40 minutes past noon, well over the
  // ten. It is moved while no app runs, so the next start meets the new time at once.
  await switchSandbox({ clockAhead: noon + 2_400_000 - Date.now() })
  await phone.start()
  await goOn(phone)
  await inFooter(phone).getByRole('button', { name: '收工' }).click()
  await phone.tap('确定')
  await expect.poll(async () => (await dayWith(id))?.state).toBe('COMPLETED')
  // The photo taken just before the kill is neither lost nor doubled.
  expect((await dayWith(id))?.acmAttachmentIds).toHaveLength(1)
  // The camera that its owner hands back records nobody any more.
  await phone.tap('解绑')
  // Joined to one string, because toContain on an array would want an entire path to match, not a
  // part of it.
  await expect.poll(() => phone.handset.web.asked.join()).toContain('/stopRecording')
})

it('photos outlive the end of the app in a form and on their way, and arrive once', async () => {
  const phone = await onPhone('director')
  await openDay(phone)
  await takeStartPhotos(phone)
  await phone.restart()
  await openDay(phone)
  // Two for ticket and one for pcm, the same three that are counted on the server at the end.
  await expect.poll(() => phone.page.locator('.tile img').count()).toBe(3)

  // The photos are there, and the request that begins the day gets through while the app is ended.
  await switchSandbox({ slow: 700 })
  await phone.tap('提交开工阶段')
  // Asks the sandbox and not the page: the server has begun the day, while its slowed answer may
  // still be on its way. A kill at this moment leaves the app to find out after its next start
  // what became of the request.
  await expect.poll(async () => (await dayOf('跌落式')).state).toBe('WORKING')
  await phone.kill()
  await switchSandbox({ slow: 0 })
  await phone.start()
  await goOn(phone)
  await phone.sees('提交作业阶段')
  expect(await countsOf('跌落式', 'ticket', 'pcm')).toEqual([2, 1])
})

/** A director's phone on the page of a day that he has just begun. */
async function withBegunDay() {
  const phone = await onPhone('director')
  await openDay(phone)
  await takeStartPhotos(phone)
  await phone.tap('提交开工阶段')
  await phone.sees('提交作业阶段')
  return phone
}
async function openRecorder(phone: InstalledPhone) {
  // Without `exact`, the name would also match as a part of 更多操作.
  await phone.page.getByRole('button', { name: '更多', exact: true }).locator('visible=true').first().click()
  await phone.tap('音频')
  const recorder = phone.page.getByRole('button', { name: '开始录音' })
  await recorder.waitFor()
  return recorder
}

it('a day that comes back after a bad network takes no recorder away, though another phone has moved it on', async () => {
  const phone = await withBegunDay()
  await phone.restart()
  await switchSandbox({ fail: { path: 'GET /quv-pla/plans/planId', status: 503 } })
  await card(phone, '跌落式').getByRole('button', { name: '继续作业' }).first().click()
  await phone.sees('最新数据加载失败')
  const recorder = await openRecorder(phone)

  await switchSandbox({ fail: [] })
  const other = await signedIn('director')
  await card(other, '跌落式').getByRole('button', { name: '继续作业' }).first().click()
  await other.tap('知道了')
  await other.tap('提交作业阶段')
  await inFooter(other).getByRole('button', { name: '收工' }).waitFor()
  const comeBack = async () => {
    phone.handset.setFront(false)
    phone.handset.setFront(true)
    // The pause gives the app time to start its requests; `settled`, asked at once, could find
    // nothing under way yet.
    await phone.page.waitForTimeout(glance)
    await phone.settled()
  }
  await comeBack()
  // isVisible answers at once without waiting, so it means something only after comeBack has let
  // the refresh end.
  expect(await recorder.isVisible()).toBe(true)
  await press(phone, '关闭')
  await comeBack()
  await inFooter(phone).getByRole('button', { name: '撤回' }).waitFor()
})

it('a network that comes back leaves the recorder open, and a photo out that was taken out meanwhile', async () => {
  const phone = await withBegunDay()
  await photograph(phone, '安全措施', 1)
  await phone.tap('更多操作')
  await phone.tap('上传')
  await phone.sees('上传成功')
  await phone.settled()
  // Has to be 1 here, or the 0 at the end would prove nothing about the deletion.
  expect(await countsOf('跌落式', 'sm')).toEqual([1])
  phone.handset.back()
  await phone.at('pages/comm/home')
  await phone.settled()

  await phone.offline()
  await card(phone, '跌落式').getByRole('button', { name: '继续作业' }).first().click()
  await phone.sees('是否切换到离线状态')
  // Declining keeps the app out of its offline mode though there is no network, so the deletion
  // has to wait for an upload.
  await phone.tap('取消')
  await press(phone, '删除')
  await accept(phone, '上传后才会删除')
  const recorder = await openRecorder(phone)
  await phone.offline(false)
  await phone.settled()
  expect(await recorder.isVisible()).toBe(true)
  await press(phone, '关闭')
  await phone.tap('知道了')
  await phone.tap('提交作业阶段')
  await inFooter(phone).getByRole('button', { name: '收工' }).waitFor()
  expect(await countsOf('跌落式', 'sm')).toEqual([0])
})

it('a photo is safe in its inspection as soon as the page can be used again', async () => {
  const phone = await onPhone('supervisor', 'ios')
  await openAssignment(phone)
  await photograph(phone, '现场采集', 1)
  // No pause may come between this and the restart: it would give a late save time to finish and
  // hide the loss.
  await phone.page.getByText('正在保存').waitFor({ state: 'detached' })
  await phone.restart()
  await openAssignment(phone)
  await phone.page.locator('.tile img').waitFor()
})

it.each(['android', 'ios'] as const)(
  'on %s a day begun without a network outlives the app, and arrives when the network is back',
  async system => {
    const phone = await onPhone('director', system)
    await startOffline(phone)
    await phone.restart()
    await phone.at('pages/quorlin/offLine_myBusiness_zq')
    // The restart has not brought the network back, as that lies with the handset, so the server
    // still knows nothing of the day.
    expect((await dayOf('跌落式')).state).toBe('NOT_STARTED')
    await phone.offline(false)
    await phone.sees('是否切换到在线状态')
    await phone.tap('确定')
    await expect.poll(async () => (await dayOf('跌落式')).state).toBe('WORKING')
    expect(await countsOf('跌落式', 'ticket', 'pcm')).toEqual([2, 1])
  },
)

// Both lenses are 6000 × 4000, but 5016 × 3344 makes 16,773,504 pixels, just under 4096 × 4096 =
// 16,777,216; the next whole size in the ratio 3:2, 5019 × 3346, would be over it.
it.each([
  ['android', [6000, 4000]],
  // Its canvases hold no more.
  ['ios', [5016, 3344]],
] as const)('on %s an inspection takes a large photo and a recording', async (system, size) => {
  const phone = await onPhone('supervisor', system)
  phone.lens = [6000, 4000]
  await openAssignment(phone)
  await photograph(phone, '现场采集', 1)
  const { page } = phone
  const section = page.locator('section.card', { has: page.getByRole('heading', { name: '现场采集' }) })
  await section.getByRole('button', { name: '更多' }).click()
  await phone.tap('音频')
  await page.waitForTimeout(glance)
  await page.evaluate(() => {
    const { mediaDevices } = navigator
    // Bound, as the browser's method throws when it is called without its object.
    const open = mediaDevices.getUserMedia.bind(mediaDevices)
    mediaDevices.getUserMedia = async wanted => {
      const stream = await open(wanted)
      // Reaches the listeners alone; the track itself is not muted by it.
      window.takeMicrophone = () => stream.getTracks()[0]!.dispatchEvent(new Event('mute'))
      return stream
    }
  })
  await page.getByRole('button', { name: '开始录音' }).click()
  await page.getByRole('timer').getByText('00:00:02').waitFor()
  // Somebody calls. An iPhone can tell it above the app.
  if (system === 'ios') await page.evaluate(() => window.takeMicrophone!())
  else {
    phone.handset.setFront(false)
    phone.handset.setFront(true)
  }
  // The last digit is left open: the timer had reached 2, but the recording may run on a little
  // before the interruption takes hold.
  await accept(phone, '未能录完，只保留了前 00:00:0')
  if (system === 'ios') {
    await page.locator('audio').waitFor()
    await phone.tap('确定')
  }
  await section.getByRole('button', { name: '录音' }).waitFor()
  await page.getByText('正在保存').waitFor({ state: 'detached' })
  await page.waitForTimeout(glance)
  await phone.tap('提交')
  // Gives undefined until a completed inspection exists, hence the poll below; ids that begin with
  // A7 are passed over.
  const filed = async () =>
    (await state<{ inspections: Inspection[] }>('fieldwork')).inspections.find(
      ({ id, state }) => state === 'COMPLETED' && !id.startsWith('A7'),
    )
  await expect.poll(async () => (await filed())?.attachmentIds?.length).toBe(2)
  const ids = (await filed())!.attachmentIds!
  const files = await Promise.all(ids.map(id => fetch(`${address}/sandbox/file/${id}`)))
  // By its kind the server knows a recording from a photo.
  const kinds = files.map(({ headers }) => headers.get('content-type')!.replace(/\/.*/, ''))
  expect(kinds.sort()).toEqual(['audio', 'image'])
  const contents = await Promise.all(files.map(async file => Buffer.from(await file.arrayBuffer())))
  // Even the smaller of the two files needs more than 1000 bytes, which rules out an empty
  // recording.
  expect(Math.min(...contents.map(({ length }) => length))).toBeGreaterThan(1000)
  // The order of the ids is not relied on: the photo is found by the two bytes that begin a JPEG,
  // FF D8.
  expect(sizeOf(contents.find(content => content.readUInt16BE() === 0xffd8)!)).toEqual(size)
})

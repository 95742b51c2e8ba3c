/*
 * Drives signed-in phones through feedback and video lessons, and checks the stored records
 * besides the screens. Its first journey passes a report from worker to supervisor to adviser and
 * back, with a poor rating in between, so each phone depends on the step that another has just
 * finished. The second lets two colleagues answer one report from pages opened before either had
 * sent. The third follows one lesson's record through interruptions, a failed save and a second
 * viewing. Screens tell when a step is over, and what `state` returns tells what was kept.
 */
import { expect, it } from 'vitest'
import { glance, state, switchSandbox, useSandbox, type Phone } from './harness'
import { openWithoutMenu, openRow, pick, press, signedIn, type } from './steps'

useSandbox()

it('takes a report to the one who answers it, and the answer back, until it satisfies', async () => {
  const title = '照片上传后是黑的'
  const list = 'pages/quorlin/feedback/feedbackList'
  const openReport = async (phone: Phone) => {
    await openWithoutMenu(phone, list)
    await phone.tap(title)
    await phone.at('pages/quorlin/feedback/detail')
  }
  // Matches that are in the document but hidden are filtered out, so that `shows` waits for a card
  // the user can see.
  const card = (phone: Phone) => phone.page.locator('article', { hasText: title }).locator('visible=true')
  const shows = (phone: Phone, text: string) => card(phone).getByText(text).first().waitFor()

  const worker = await signedIn('member')
  await worker.tap('快捷操作')
  await worker.tap('意见反馈')
  await worker.at(list)
  await worker.sees('暂无反馈')
  await worker.page.locator('[data-button=add]').locator('visible=true').click()
  await worker.at('pages/quorlin/feedback/feedbackAdd')
  await pick(worker, '问题类别', '系统功能')
  await pick(worker, '问题子类型', '页面报错')
  await openRow(worker, '要求答复')
  await press(worker, '展开云溪供电公司')
  const departments = worker.page.getByRole('dialog').getByRole('button', { name: '安全监察部', exact: true })
  // The name fits two departments, one in each of two units, so the poll waits until both are
  // listed; `last()` would otherwise take whichever came first. The path read after the click
  // proves that the one under 云溪供电公司 was taken.
  await expect.poll(() => departments.count()).toBe(2)
  await departments.last().click()
  await worker.sees('示例省电力公司/云溪供电公司')
  await type(worker, '请输入标题', title)
  await type(worker, '请输入文字描述', '开工照片上传后打不开。\n重新登录也一样。')
  const photo = await worker.page.screenshot({ type: 'jpeg' })
  // The same picture goes in twice and has to give two tiles. Waiting for the count after each
  // round keeps the second choice from starting before the first tile is there.
  for (const count of [1, 2]) {
    await worker.choose(() => press(worker, '拍照'), 'photo.jpg', 'image/jpeg', photo)
    await expect.poll(() => worker.page.locator('.tile img').count()).toBe(count)
  }
  await worker.tap('提交')
  await worker.at(list)
  await shows(worker, '待办')

  const officer = await signedIn('supervisor')
  await openReport(officer)
  await officer.tap('指派')
  await officer.page.getByRole('dialog').getByRole('radio', { name: '陆知行' }).click()
  await officer.sees('是否确定将反馈指派给陆知行')
  await officer.page.waitForTimeout(glance)
  await officer.tap('确定')
  await officer.at(list)
  await shows(officer, '陆知行')

  const colleague = await signedIn('adviser')
  // Opens the report afresh each time, because sending leads back to the list. It therefore serves
  // both the first answer and the one after the rating.
  const answer = async (text: string) => {
    await openReport(colleague)
    await type(colleague, '请输入回复', text)
    await colleague.tap('提交')
    await colleague.at(list)
    await shows(colleague, '已办')
  }
  await openReport(colleague)
  await expect.poll(() => colleague.page.locator('.tile img').locator('visible=true').count()).toBe(2)
  await press(colleague, '已解决')
  // It arrives, though nobody says so.
  await switchSandbox({ loseAnswer: { path: 'operationType', times: 1 } })
  await answer('请更新到最新版本。')

  await openReport(worker)
  await worker.sees('请更新到最新版本。')
  // `nth` counts from zero, so this is the second star, and the record must say `satisfaction: 2`.
  // That rating puts the report back to 待办 for the colleague.
  await worker.page.locator('.van-rate__item').locator('visible=true').nth(1).click()
  await worker.tap('提交')
  await worker.at(list)
  await shows(worker, '已办')

  await openWithoutMenu(colleague, list)
  await shows(colleague, '待办')
  await answer('已修复，请再试。')
  await openReport(worker)
  await worker.sees('已修复，请再试。')

  // The new report has to come first in the store, and no other entry may bear its title: a report
  // filed twice would fail here. The history shows the same for the steps, since the answer whose
  // reply was lost would make a fifth entry if it were recorded again.
  const [filed, ...others] = await state<Record<string, unknown>[]>('feedback')
  expect(others.some(item => item.title === title)).toBe(false)
  expect(filed).toMatchObject({ title, satisfaction: 2, disposePerson: '陆知行' })
  // Assigned, answered, rated, answered again: each once.
  expect(filed!.history).toHaveLength(4)
})

it('an answer does not take the place of one that a colleague has given meanwhile', async () => {
  const colleagues = [await signedIn('supervisor'), await signedIn('adviser')]
  const texts = ['已处理，请重试。', '请更新到最新版本。']
  // Both pages are open and filled in before either answer is sent. In one loop with the sending,
  // the second phone would load the report already answered and no conflict would arise.
  for (const [at, phone] of colleagues.entries()) {
    await openWithoutMenu(phone, 'pages/quorlin/feedback/detail?id=FB0')
    await type(phone, '请输入回复', texts[at]!)
  }
  await colleagues[0]!.tap('提交')
  await colleagues[0]!.sees('提交成功')
  await colleagues[1]!.tap('提交')
  await colleagues[1]!.sees('已由他人处理：沈安')
  // The refused text must still be in its field, so that the colleague loses nothing, while the
  // stored reply is the first one.
  expect(await colleagues[1]!.page.getByPlaceholder('请输入回复').inputValue()).toBe(texts[1])
  const items = await state<{ id: string; reply: string }[]>('feedback')
  expect(items.find(({ id }) => id === 'FB0')!.reply).toContain(texts[0])
})

it('keeps every second of a lesson that was watched, and goes on where it was left', async () => {
  const phone = await signedIn('member')
  const { page } = phone
  await openWithoutMenu(phone, 'other/warningEducation/pages/safety/safety')
  await phone.tap('杆塔作业失去保护高处坠落')
  await phone.at('other/warningEducation/pages/safety/detail')
  const film = page.locator('video')
  const place = () => film.evaluate((video: HTMLVideoElement) => video.currentTime)
  const records = () => state<{ learningDuration: number; readProgressTime: number }[] | null>('studyRecords')
  // A mark on the element itself. If going to full screen and back built a new `video`, the mark
  // would be missing, and with it the place in the film.
  await film.evaluate(video => (video.dataset.same = 'yes'))
  await expect.poll(place, { timeout: 10_000 }).toBeGreaterThan(2)
  for (const turn of ['全屏', '退出全屏']) {
    await press(phone, turn)
    await page.waitForTimeout(1000)
  }
  expect(await film.getAttribute('data-same')).toBe('yes')

  // A call comes in, and there is no network when it ends.
  const away = (hidden: boolean) =>
    page.evaluate(there => {
      // An own property on `document` hides the browser's `hidden`. It has to be configurable,
      // because the second call, with `false`, would otherwise throw.
      Object.defineProperty(document, 'hidden', { value: there, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, hidden)
  await away(true)
  // Hiding the page must be enough to save the time watched. Until the first record exists the
  // value is undefined, and the poll tries again.
  await expect.poll(async () => (await records())?.[0]?.learningDuration).toBeGreaterThan(2)
  const before = (await records())![0]!.learningDuration
  await away(false)
  await press(phone, '播放')
  await page.waitForTimeout(3000)
  // The save that fails is one made around leaving the page. About three more seconds have been
  // played by then, and they must still reach the record: with 3 before, at least 5 are expected,
  // which leaves a second for starting.
  await switchSandbox({ fail: { path: 'updateRecord', times: 1 } })
  // Read before leaving and rounded down, so that a record in whole seconds passes: a place of 7.8
  // asks for at least 7.
  const left = Math.floor(await place())
  await press(phone, '返回')
  await phone.at('other/warningEducation/pages/safety/safety')
  await phone.tap('学习记录')
  await phone.at('other/warningEducation/pages/safety/study')
  await phone.sees('学习时长')
  const all = (await records())!
  expect(all).toHaveLength(1)
  expect(all[0]!.learningDuration).toBeGreaterThanOrEqual(before + 2)
  expect(all[0]!.readProgressTime).toBeGreaterThanOrEqual(left)

  await phone.tap('杆塔作业失去保护高处坠落')
  await phone.at('other/warningEducation/pages/safety/detail')
  await expect.poll(place).toBeGreaterThanOrEqual(left)

  // Seen to its end, then begun again: it is still seen, also while the list shows what was before.
  await film.evaluate((video: HTMLVideoElement) => (video.currentTime = video.duration - 1))
  await page.getByRole('button', { name: '播放', exact: true }).waitFor()
  await press(phone, '播放')
  // The film had just reached its end, so a place below 100 can only mean that it began again.
  await expect.poll(place).toBeLessThan(100)
  await switchSandbox({ slow: 1500 })
  await press(phone, '返回')
  await phone.at('other/warningEducation/pages/safety/study')
  await phone.tap('杆塔作业失去保护高处坠落')
  await phone.at('other/warningEducation/pages/safety/detail')
  // Having been seen to its end, the lesson opens there and not at the few seconds of the second
  // viewing. The bound needs a film longer than 298 seconds.
  await expect.poll(place).toBeGreaterThan(298)
  await press(phone, '返回')
  await phone.at('other/warningEducation/pages/safety/study')
  await phone.sees('100%')
  expect(await records()).toHaveLength(1)
})

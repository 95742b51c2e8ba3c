/*
 * Plays the stages of a working day in the field, mostly where the network, the server or the app
 * gives way in the middle. Photos and submissions are made on the phone, then go out at once or
 * are kept there until the app sends them by itself. The tests compare the screen with what the
 * sandbox holds: the day's state, from `NOT_STARTED` over `WORKING` and `FINISHED` to `COMPLETED`,
 * and the number of photos in each group. Failures and clock changes are set just before the step
 * that should meet them. What the app sends unasked is polled with a long timeout.
 */
import { expect, it } from 'vitest'
import { toGcj02, wgs84 } from '../src/common/util/geography'
import { glance, photograph, state, switchSandbox, useSandbox, Phone } from './harness'
import { InstalledPhone } from './phone/installed'
import {
  countOfMembers,
  countsOf,
  dayOf,
  dayWith,
  openDay,
  startOffline,
  takeStartPhotos,
  workOffline,
} from './daySteps'
import {
  accept,
  card,
  inDialog,
  inFooter,
  loseNetwork,
  noon,
  openWithoutMenu,
  press,
  sendInVain,
  setNoon,
  shown,
  signedIn,
  startAgain,
} from './steps'

useSandbox()

it('a director starts a day, works without a network, and it arrives later', async () => {
  const phone = await signedIn('director')
  await openDay(phone)

  // What is missing is told, and nothing is sent.
  await phone.tap('提交开工阶段')
  await phone.sees('票卡单图片至少提交两张')
  // The server's state shows that the refused tap sent no start.
  expect((await dayOf('跌落式')).state).toBe('NOT_STARTED')

  await takeStartPhotos(phone)
  // Nobody waits for the day where only a photo was refused.
  await switchSandbox({ fail: { path: 'uploadBatchFile', status: 413, message: '文件过大', times: 1 } })
  // Requests for the dangerous steps serve as the sign that the day is being loaded again.
  let reloads = 0
  phone.page.on('request', request => void (request.url().includes('daily_risk') && reloads++))
  await phone.tap('提交开工阶段')
  await phone.sees('无法上传：文件过大')
  // A reload could still be on its way when the message appears, so the count is read only once
  // the phone is quiet.
  await phone.settled()
  expect(reloads).toBe(0)
  await phone.tap('提交开工阶段')
  await phone.sees('提交作业阶段')
  expect((await dayOf('跌落式')).state).toBe('WORKING')
  // Two tickets and one photo of the briefing, although the submission was tapped twice: the
  // failed attempt left nothing double behind.
  expect(await countsOf('跌落式', 'ticket', 'pcm')).toEqual([2, 1])

  await workOffline(phone)
  await photograph(phone, '安全措施', 1)
  await phone.tap('离线提交')
  await phone.sees('离线保存成功')
  await phone.at('pages/comm/home')
  // Still the old state, so the stage was kept on the phone and not sent.
  expect((await dayOf('跌落式')).state).toBe('WORKING')

  // The network is back: the app sends by itself what waits.
  await phone.offline(false)
  // Nobody taps anything here. The app has to notice the network and send, which may take a while.
  await expect.poll(async () => (await dayOf('跌落式')).state, { timeout: 20_000 }).toBe('FINISHED')
  expect(await countsOf('跌落式', 'sm')).toEqual([1])
})

it('what was saved without a network is there although the app is killed at that moment', async () => {
  const phone = await signedIn('director')
  await startOffline(phone)
  // No pause after saving: whatever the app had put off writing would be lost here.
  await phone.kill()
  expect((await dayOf('跌落式')).state).toBe('NOT_STARTED')

  // Started without an argument, the phone has a network again, so the kept start goes out.
  await phone.start()
  await phone.at('pages/comm/home')
  await expect.poll(async () => (await dayOf('跌落式')).state, { timeout: 20_000 }).toBe('WORKING')
  expect(await countsOf('跌落式', 'ticket', 'pcm')).toEqual([2, 1])
})

it('a start that a failing server has not taken yet is not offered again, and the next stage queues behind it', async () => {
  const phone = await signedIn('director')
  await startOffline(phone)
  await phone.at('pages/comm/home')
  await switchSandbox({ fail: { path: '/state/_start', status: 503 } })
  // The wait is set up before the network returns, as the answer could otherwise pass before
  // anybody listens for it.
  const answer = phone.page.waitForResponse(/persons\/plans/)
  await phone.offline(false)
  await answer
  await phone.settled()
  const card = phone.page.locator('article', { hasText: '跌落式' }).first()
  // The server has just listed the day as not started. The card has to go by the start that waits
  // on the phone and offer to continue.
  expect(await card.getByRole('button', { name: '继续作业' }).count()).toBe(1)
  expect((await dayOf('跌落式')).state).toBe('NOT_STARTED')

  await card.getByRole('button', { name: '继续作业' }).click()
  await phone.at('pages/quorlin/daily/workFlow_zq')
  await phone.tap('知道了')
  await phone.tap('离线提交')
  await phone.sees('离线保存成功')
  // Two stages wait now, the start and the one behind it. `FINISHED` shows that the second went in
  // after the first.
  await switchSandbox({ fail: [] })
  await expect.poll(async () => (await dayOf('跌落式')).state, { timeout: 20_000 }).toBe('FINISHED')
})

it('a whole day without a network is kept, outlives the app, and arrives in order', async () => {
  const phone = await signedIn('member')
  await phone.sees('更换低压熔断器熔丝')
  await loseNetwork(phone)
  await phone.tap('取消')

  const open = async (button: string) => {
    const card = phone.page.locator('article', { hasText: '更换低压熔断器熔丝' })
    // The same card can also stand on a page that is hidden. `visible=true` picks the one that can
    // be tapped.
    await card.getByText(button, { exact: true }).locator('visible=true').click()
    await phone.at('pages/quorlin/daily/workFlow_zq')
    await phone.sees('无网络')
  }
  const keep = async () => {
    // Tapped twice on purpose: one stage must give one record. The count of 3 further down, after
    // three stages, checks it.
    await phone.page.getByRole('button', { name: '离线提交' }).dblclick()
    await phone.sees('离线保存成功')
    // The next step looks for the card on the page below, so this one has to be gone first.
    await phone.page.locator('[data-page="pages/quorlin/daily/workFlow_zq"]').waitFor({ state: 'detached' })
  }
  await open('开工')
  await takeStartPhotos(phone)
  await keep()
  await open('继续作业')
  await photograph(phone, '安全措施', 1)
  await keep()
  await phone.kill()

  // The app starts again, still without a network, and knows how far the day has come.
  await phone.start(true)
  await phone.at('pages/quorlin/offLine_myBusiness_zq')
  await open('继续作业')
  await photograph(phone, '班后会及工作总结', 1)
  await keep()
  await phone.page.getByRole('tab', { name: '待上传记录' }).click()
  // One record for each stage kept: start, work and end.
  await expect.poll(() => phone.page.getByRole('button', { name: '删除' }).count()).toBe(3)
  expect((await dayOf('低压熔断器')).state).toBe('NOT_STARTED')

  await phone.offline(false)
  await phone.sees('是否切换到在线状态')
  await phone.tap('确定')
  await phone.at('pages/comm/home')
  // The final state is reached from `NOT_STARTED` only if the three records go in one after the
  // other, in their order.
  await expect.poll(async () => (await dayOf('低压熔断器')).state, { timeout: 20_000 }).toBe('COMPLETED')
  expect(await countsOf('低压熔断器', 'ticket', 'pcm', 'sm', 'acm')).toEqual([2, 1, 1, 1])
})

it('a stage that was kept without a network arrives, though its owner stays on the offline page', async () => {
  const phone = await signedIn('director')
  await startOffline(phone)
  await phone.kill()
  await phone.start(true)
  await phone.at('pages/quorlin/offLine_myBusiness_zq')
  await phone.offline(false)
  await phone.sees('是否切换到在线状态')
  // Declining the switch keeps the page, but must not keep the waiting stage from being sent.
  await phone.tap('取消')
  await expect.poll(async () => (await dayOf('跌落式')).state, { timeout: 20_000 }).toBe('WORKING')
  await phone.at('pages/quorlin/offLine_myBusiness_zq')
})

it('a start that waits is done again after it was deleted, without a network', async () => {
  const phone = await signedIn('director')
  await phone.sees('今日作业')
  await loseNetwork(phone)
  await phone.tap('确定')
  await phone.at('pages/quorlin/offLine_myBusiness_zq')
  const job = card(phone, '跌落式')
  const begin = async () => {
    await job.getByRole('button', { name: '开工' }).click()
    await phone.at('pages/quorlin/daily/workFlow_zq')
    await takeStartPhotos(phone)
    await phone.tap('离线提交')
    // The card changes its button once the start is kept, which shows that the record has been
    // written.
    await job.getByRole('button', { name: '继续作业' }).waitFor()
  }
  await begin()
  await phone.page.getByRole('tab', { name: '待上传记录' }).click()
  await phone.tap('删除')
  await accept(phone, '删除后无法恢复')
  await phone.sees('没有待上传的记录')
  await phone.tap('离线数据')
  // Works only if deleting the record has brought the button 开工 back to the card.
  await begin()

  await phone.offline(false)
  await phone.tap('确定')
  await expect.poll(async () => (await dayOf('跌落式')).state, { timeout: 20_000 }).toBe('WORKING')
  // The photos of the second start alone. Had those of the deleted one come along, this would be 4
  // and 2.
  expect(await countsOf('跌落式', 'ticket', 'pcm')).toEqual([2, 1])
})

it('a start whose answer got lost counts once', async () => {
  const phone = await signedIn('director')
  await openDay(phone)
  await takeStartPhotos(phone)
  // The start reaches the server, but the app doesn't hear so. It has to find out that the day has
  // begun and go on to the next stage.
  await switchSandbox({ loseAnswer: { path: '/state/_start' } })
  await phone.tap('提交开工阶段')
  await phone.sees('提交作业阶段')

  // Kept on the phone after an attempt that has arrived, with nobody there to ask.
  await photograph(phone, '安全措施', 1)
  await sendInVain(phone, /_finish/, () => phone.tap('提交作业阶段'), /quv-pla/)
  await phone.tap('更多操作')
  await phone.tap('离线提交')
  await phone.at('pages/comm/home')
  await phone.tap('继续作业')
  await phone.tap('知道了')
  await inFooter(phone).getByRole('button', { name: '收工' }).waitFor()
  expect(await phone.page.getByText('请重新提交').count()).toBe(0)
  // The stage was sent once and then kept for sending again. One photo, not two, shows that the
  // repetition didn't count.
  expect(await countsOf('跌落式', 'sm')).toEqual([1])
})

it('a submission whose refresh gets lost looks like the success that it is, and the next step comes back by itself', async () => {
  const phone = await signedIn('director')
  await openWithoutMenu(phone, 'pages/quorlin/count/planCount/planQueryListNew')
  await card(phone, '跌落式').getByRole('button', { name: '开工' }).click()
  await phone.tap('知道了')
  await takeStartPhotos(phone)
  // Turns true with the answer to the start and stays so. Until then requests for the plan pass;
  // from then on they are aborted.
  let isOut = false
  // Playwright asks this function for each request, so the route can be set up before the loss
  // begins. `unroute` needs the very same function to take it off again.
  const isLost = ({ href }: URL) => isOut && href.includes('quv-pla')
  phone.page.on('response', answer => void (isOut ||= answer.url().includes('/_start')))
  await phone.page.route(isLost, route => route.abort())
  await phone.tap('提交开工阶段')
  await phone.sees('最新数据加载失败')
  // What is told of something beside waits for two seconds.
  await phone.page.waitForTimeout(3000)
  expect(await phone.page.getByText('请求失败').count()).toBe(0)
  await phone.page.unroute(isLost)
  // Leaves the page and comes back without tapping a retry. The return alone has to load the plan
  // again.
  await press(phone, '更多')
  await phone.tap('随手拍相册')
  await phone.at('pages/quorlin/photo/photograph')
  await phone.page.goBack()
  await phone.sees('提交作业阶段')
  // The list below the day had got no answer either.
  await phone.page.goBack()
  await card(phone, '跌落式').getByRole('button', { name: '继续作业' }).waitFor()
})

/** A day that only has to be ended. */
async function workedDay() {
  // The clock is set before signing in, so that the whole day runs on the sandbox's time and not
  // on the hour of the test run.
  await setNoon()
  const phone = await signedIn('director')
  await openDay(phone)
  await takeStartPhotos(phone)
  await phone.tap('提交开工阶段')
  await phone.tap('提交作业阶段')
  const end = inFooter(phone).getByRole('button', { name: '收工' })
  await end.waitFor()
  // Moves the clock to 20 minutes after noon. The value is a distance from the real time: three
  // hours before noon it is 10,800,000 + 1,200,000 = 12,000,000 ms.
  await switchSandbox({ clockAhead: noon + 1_200_000 - Date.now() })
  await press(phone, '刷新定位')
  await phone.sees('定位刷新成功')
  await photograph(phone, '班后会及工作总结', 1)
  return { phone, end }
}

it('who ends a plan ahead reads that only the day was ended, and gets rid of the device', async () => {
  const { phone, end } = await workedDay()
  // Refuses just the request that ends the plan ahead. Ending the day itself goes through, so the
  // message has to tell both halves.
  await switchSandbox({ fail: { path: '/ahead/state/_complete', status: 400, message: '计划不能提前完工' } })
  await end.click()
  await inDialog(phone).getByRole('button', { name: '提前完工' }).click()
  await accept(phone, '作业已执行至')
  await accept(phone, '请确认是否解绑设备')
  await phone.sees('当日已收工，提前完工未成功。计划不能提前完工')
  const [device] = await state<{ receiver?: string }[]>('devices')
  // No receiver means that the device is bound to nobody any more.
  expect(device!.receiver).toBeUndefined()
})

it('who keeps the end of a day on the phone gets rid of the device, too', async () => {
  const { phone } = await workedDay()
  // He is home before the server answers, as it may be silent.
  let answer = () => {}
  // A promise runs its function at once, so `answer` already holds `resolve` when the request
  // comes. The handler keeps that request open until `answer()` is called below.
  const isHome = new Promise<void>(resolve => (answer = resolve))
  await phone.page.route(/full_worker_persons/, async route => {
    await isHome
    await route.continue()
  })
  await phone.tap('更多操作')
  await phone.tap('离线提交')
  await phone.at('pages/comm/home')
  // The request is still held here, so an indicator of loading would show that the page waits for
  // it.
  expect(await phone.page.getByText('加载中', { exact: true }).count()).toBe(0)
  answer()
  await accept(phone, '请确认是否解绑设备')
  await phone.sees('当前设备已解绑')
})

it('a photo that came after the end of the day had arrived stays on the phone when the plan is ended ahead', async () => {
  const { phone, end } = await workedDay()
  // Taken now, so that the later check reads this very day even if another one has the same text.
  const { id } = await dayOf('跌落式')
  const submit = async () => {
    await end.click()
    await phone.tap('确定')
  }
  // The end of the day arrives, but the app is left without knowing that. The photo taken next is
  // therefore newer than what the server has.
  await sendInVain(phone, /state\/_complete/, submit, /quv-pla/)
  await photograph(phone, '班后会及工作总结', 1)
  await end.click()
  await inDialog(phone).getByRole('button', { name: '提前完工' }).click()
  await accept(phone, '作业已执行至')
  await accept(phone, '此前已提交成功，之后修改的内容没有提交')
  await phone.sees('操作成功')
  await phone.tap('取消')
  await phone.at('pages/comm/home')
  // The server has the first photo only. The second stays on the phone, as the last line checks.
  expect((await dayWith(id))?.acmAttachmentIds).toHaveLength(1)
  await card(phone, '跌落式').getByRole('button', { name: '查看' }).first().click()
  await phone.sees('有 1 张照片未上传')
})

/** A start that was kept on the phone meets a server that says no, and its owner hears of it. */
async function refusedLater(): Promise<Phone> {
  const phone = await signedIn('director')
  await startOffline(phone)
  await phone.at('pages/comm/home')
  // Refuses one attempt. Whatever is sent after it meets a willing server.
  await switchSandbox({ fail: { path: '/state/_start', status: 400, message: '请重试', times: 1 } })
  await phone.offline(false)
  await phone.sees('未提交成功：请重试')
  return phone
}

/** The home card offers the refused stage again. */
async function openAgain({ page }: Phone): Promise<void> {
  const card = page.locator('article', { hasText: '跌落式' })
  await card.getByText('开工', { exact: true }).first().click()
  await page.getByText('请重新提交').waitFor()
}

it('a start that the server refuses later comes back with its photos', async () => {
  const phone = await refusedLater()
  await openAgain(phone)
  await phone.tap('知道了')
  // No photo is taken before this tap, so the two tickets and the briefing counted below must have
  // come back with the refused start.
  await phone.tap('提交开工阶段')
  await phone.sees('提交作业阶段')
  expect(await countsOf('跌落式', 'ticket', 'pcm')).toEqual([2, 1])
})

it('a refused start is done again without a network', async () => {
  const phone = await refusedLater()
  await loseNetwork(phone)
  await phone.tap('取消')
  await openAgain(phone)
  // Kept again without new photos. The refused record has to give way to this one and be sent when
  // the network is back.
  await phone.tap('离线提交')
  await phone.sees('离线保存成功')
  await phone.at('pages/comm/home')
  await phone.offline(false)
  await expect.poll(async () => (await dayOf('跌落式')).state, { timeout: 15_000 }).toBe('WORKING')
  expect(await countsOf('跌落式', 'ticket', 'pcm')).toEqual([2, 1])
})

it('a refused start can still be sent by hand after somebody has looked at its day on the next one', async () => {
  const phone = await refusedLater()
  const { id } = await dayOf('跌落式')
  // One day in milliseconds. The restart after it makes the app begin on the next day.
  await switchSandbox({ clockAhead: 86_400_000 })
  await startAgain(phone)
  // With slow answers the menu can be opened while the plan is still loading. Back at 0, the test
  // goes on at full speed.
  await switchSandbox({ slow: 700 })
  await openWithoutMenu(phone, `pages/quorlin/daily/dailyDetails?planId=${id}`)
  // The plan isn't there yet.
  await phone.page.getByRole('button', { name: '更多' }).locator('visible=true').last().click()
  await switchSandbox({ slow: 0 })
  await phone.tap('关联班组管控记录')
  await phone.sees('不是今日作业，只能查看')
  await phone.settled()
  await openWithoutMenu(phone, 'pages/quorlin/offLine_myBusiness_zq?tab=1')
  await press(phone, '提交')
  // Looking at the day on the wrong date must not have thrown away the kept start. It's asked for
  // by its id.
  await expect.poll(async () => (await dayWith(id))?.state).toBe('WORKING')
})

it('on a page left open over midnight work can go on, but not begin', { timeout: 120_000 }, async () => {
  // Ten minutes before midnight where the phones are.
  const clockAhead = new Date().setUTCHours(15, 50, 0, 0) - Date.now()
  // 15:50 UTC is 23:50 at UTC+8. The difference to the real time can be negative, depending on
  // when the test runs.
  await switchSandbox({ reset: true, clockAhead })
  const open = async (content: string, button: string) => {
    const phone = await signedIn('director')
    const card = phone.page.locator('article', { hasText: content })
    await card.getByRole('button', { name: button }).click()
    await phone.at('pages/quorlin/daily/workFlow_zq')
    await phone.tap('知道了')
    return phone
  }
  // Two phones, both opened before midnight: one on work that has already begun, one on a job that
  // has not.
  const begun = await open('低压接户线消缺', '继续作业')
  const fresh = await open('跌落式', '开工')

  // Adds 20 minutes, which makes it ten past midnight. Both pages then refresh their location
  // while they stay open.
  await switchSandbox({ clockAhead: clockAhead + 1_200_000 })
  for (const { page } of [begun, fresh]) await page.getByRole('button', { name: '刷新定位' }).click()
  await fresh.sees('定位刷新成功')
  await fresh.tap('提交开工阶段')
  await fresh.sees('不是今日作业，只能查看')
  // The late start left no trace on the server, while the work that was under way can still be
  // submitted below.
  expect((await dayOf('跌落式')).state).toBe('NOT_STARTED')
  await begun.tap('提交作业阶段')
  await inFooter(begun).getByRole('button', { name: '收工' }).waitFor()
  expect((await dayOf('低压接户线消缺')).state).toBe('FINISHED')
})

it('a day that was begun before midnight is ended after it, with the last day that nobody needs', async () => {
  const clockAhead = new Date().setUTCHours(15, 50, 0, 0) - Date.now()
  await switchSandbox({ reset: true, clockAhead })
  // Moves on without a reset. The data were laid out for the evening before, so that day is now
  // found under 昨日.
  await switchSandbox({ clockAhead: clockAhead + 1_200_000 })
  const phone = await signedIn('worker3')
  await openWithoutMenu(phone, 'pages/quorlin/count/planCount/planQueryListNew')
  await phone.tap('昨日')
  await phone.page.setViewportSize({ width: 320, height: 480 })
  await card(phone, '联络开关检修').getByRole('button', { name: '继续作业' }).click()
  await phone.tap('知道了')
  const notice = phone.page.getByText(/^这是\d\d月\d\d日的作业$/)
  // Tests one point near the top left corner, 9 px in and 1 px down. If the notice is scrolled out
  // of view or covered there, another element or null comes back and the result is false.
  const isInView = (each: Element) => {
    const { left, top } = each.getBoundingClientRect()
    return each.contains(document.elementFromPoint(left + 9, top + 1))
  }
  await expect.poll(() => notice.evaluate(isInView)).toBe(true)
  await phone.tap('提交作业阶段')
  const end = inFooter(phone).getByRole('button', { name: '收工' })
  await end.waitFor()
  await photograph(phone, '班后会及工作总结', 1)
  await end.click()
  await inDialog(phone).getByRole('button', { name: '提前完工' }).click()
  await accept(phone, '作业已执行至')
  await phone.sees('当前设备已解绑')
  const { days } = await state<{ days: { content: string; state: string }[] }>('fieldwork')
  // The job has several days with the same text, so their states are compared in order: the one
  // that was worked is completed, the one after it revoked.
  const states = days.filter(({ content }) => content.includes('联络开关检修')).map(day => day.state)
  expect(states).toEqual(['COMPLETED', 'REVOKED'])
})

it('dangerous steps and a ticket that did not load are not told as none, and asked for again', async () => {
  const phone = await signedIn('director')
  // The dangerous steps fail twice and the tickets until the failure is lifted. Neither may be
  // shown as if there were none.
  await switchSandbox({ fail: [{ path: 'daily_risk', times: 2 }, { path: 'tickets/_batch' }] })
  await phone.tap('开工')
  await phone.tap('点击查看')
  await phone.sees('工序及风险')
  await phone.tap('知道了')
  await phone.page.getByText('点击查看').waitFor({ state: 'detached' })
  await switchSandbox({ fail: [] })
  await phone.tap('重试')
  await phone.sees('解绑票卡单')
})

it('with several jobs open, photos land in the one that was chosen', async () => {
  const phone = await signedIn('director')
  await phone.tap('班组管控')
  await phone.at('pages/quorlin/daily/workFlow_zq')
  await phone.tap('知道了')
  const change = async (job: string) => {
    // Changing starts from the page of the job that is open, so each change depends on the one
    // before.
    await phone.tap('换作业')
    await phone.page.waitForTimeout(glance)
    await phone.page.getByRole('radio', { name: job }).click()
  }
  await change('配电变压器增容改造')
  await phone.sees('当日作业暂停中')
  await change('低压接户线消缺')
  await phone.tap('知道了')
  // Waits for the heading of the chosen job. Before that a photo could still be taken on the page
  // of the job just left.
  await phone.page.getByRole('heading', { name: '低压接户线消缺' }).locator('visible=true').waitFor()
  await photograph(phone, '安全措施', 1)
  await phone.tap('更多操作')
  await phone.tap('上传')
  await phone.sees('上传成功')
  expect(await countsOf('低压接户线消缺', 'sm')).toEqual([1])
})

it('paused work is resumed from the offline page once the network is back', async () => {
  const phone = await signedIn('director')
  await phone.sees('今日作业')
  await loseNetwork(phone)
  await phone.tap('确定')
  await phone.at('pages/quorlin/offLine_myBusiness_zq')
  await phone.offline(false)
  await phone.tap('取消')
  // The offer to resume stands on the offline page, so the question about going online is declined
  // first.
  await phone.tap('恢复暂停')
  await phone.page.getByText('恢复暂停').waitFor({ state: 'detached' })
  expect((await dayOf('变压器增容')).state).toBe('WORKING')
})

it('a photo arrives although the network comes or goes while the camera is open', async () => {
  const phone = await signedIn('director')
  await phone.sees('今日作业')
  await loseNetwork(phone)
  await phone.tap('取消')
  const card = phone.page.locator('article', { hasText: '低压接户线消缺' })
  await card.getByRole('button', { name: '继续作业' }).click()
  await phone.sees('无网络')
  // Opens the stage that is already done, named with the time it began.
  await phone.page.getByRole('button', { name: '开工 08:12' }).click()
  await photograph(phone, '票卡单', 1, async () => {
    // Listening starts before the network returns, and the camera stays open until the plan has
    // been answered. So the reload falls between opening the camera and taking the photo.
    const loaded = phone.page.waitForResponse(/planId\/extend/)
    await phone.offline(false)
    await loaded
  })
  await phone.tap('知道了')
  // The opposite case: the network goes while the camera is open. Together with the photo before,
  // two are waiting.
  await photograph(phone, '票卡单', 1, () => loseNetwork(phone))
  await phone.sees('有 2 张照片未上传')
})

it.each([
  ['browser', Phone],
  ['phone', InstalledPhone],
])(
  'in a %s work that waits to be sent outlives somebody else, and goes out in its own name',
  async (_, Kind) => {
    // The phone is created here because its kind differs between the two runs. The steps are the
    // same for both.
    const phone = await signedIn('director@@', undefined, new Kind())
    const signOut = async () => {
      await phone.tap('我的')
      await phone.tap('退出登录')
    }
    await startOffline(phone)
    await signOut()
    await phone.sees('还有 1 条离线记录未上传')
    await phone.tap('退出')
    await phone.at('pages/comm/login')
    await phone.offline(false)
    await phone.signIn('outside')
    await phone.at('pages/comm/home')
    // The other person also restarts the app, since sending what waits could be set off by a start
    // as well.
    await phone.restart()
    await phone.sees('欢迎, 马大勇')
    await phone.settled()
    // With a network and somebody else signed in, the start must stay where it is. It goes out
    // only after its owner has signed in again.
    expect((await dayOf('跌落式')).state).toBe('NOT_STARTED')
    await signOut()
    await phone.at('pages/comm/login')
    await phone.signIn('director')
    await expect.poll(async () => (await dayOf('跌落式')).state, { timeout: 20_000 }).toBe('WORKING')
  },
)

it('a day begun far away without a network arrives with the place where it began', async () => {
  const phone = await signedIn('director')
  await phone.sees('多云')
  // 40 km on. The app hears of it with the next answer.
  await switchSandbox({ position: [112.5, 28.4] })
  // Opening another tab makes the app ask the server, and that answer carries the new position. It
  // has to arrive before the network is cut.
  await phone.tap('待办')
  await phone.sees('班组管控')
  await phone.settled()
  await phone.tap('首页')
  await loseNetwork(phone)
  await phone.tap('取消')
  await phone.tap('开工')
  await phone.sees('已定位，暂无地址')
  await takeStartPhotos(phone)
  await phone.tap('离线提交')
  await phone.sees('离线保存成功')
  await phone.at('pages/comm/home')
  await phone.offline(false)
  await expect.poll(async () => (await dayOf('跌落式')).state, { timeout: 20_000 }).toBe('WORKING')
  const { startingLocation, startingCoordinateX, startingCoordinateY } = await dayOf('跌落式')
  // Without a network no address could be looked up. The coordinates are sent nevertheless.
  expect(startingLocation).toBe('无位置信息')
  const [longitude, latitude] = toGcj02(wgs84(112.5, 28.4))
  // The map service's system lies a little beside the phone's.
  expect(Number(startingCoordinateX)).toBeCloseTo(longitude + 0.0065, 4)
  // Four digits mean a difference below 0.00005 degrees, far less than the offset itself, so a
  // missing conversion would be noticed.
  expect(Number(startingCoordinateY)).toBeCloseTo(latitude + 0.006, 4)
})

it('a stage that was taken back is open again', async () => {
  const phone = await signedIn('director')
  await openDay(phone)
  await takeStartPhotos(phone)
  await phone.tap('提交开工阶段')
  await phone.tap('提交作业阶段')
  // The page has to stand at the last step before going back to 作业, or the tap could come while it
  // is still changing.
  await phone.page.locator('[aria-current=step]', { hasText: '收工' }).waitFor()
  await phone.page.getByRole('button', { name: '作业' }).first().click()
  await phone.tap('撤回')
  await phone.tap('确定')
  await phone.at('pages/comm/home')
  // The day had reached `FINISHED` and is now one stage back.
  expect((await dayOf('跌落式')).state).toBe('WORKING')
})

it('photos that a member took are pointed out after the stage went on without them', async () => {
  const [member, director] = [await signedIn('member'), await signedIn('director')]
  const open = async (button: string) => {
    await card(member, '跌落式').getByRole('button', { name: button }).first().click()
    await member.at('pages/quorlin/daily/workFlow_zq')
    await member.tap('知道了')
  }
  await open('开工')
  await photograph(member, '票卡单', 1)
  await member.sees('未上传')
  // Left without uploading: the photo exists on the member's phone alone while the director starts
  // the day.
  await member.page.goBack()
  await openDay(director)
  await takeStartPhotos(director)
  await director.tap('提交开工阶段')
  await director.sees('提交作业阶段')
  await member.restart()
  // The day has begun in the meantime, so the card has another button than before.
  await open('继续作业')
  await member.tap('未上传')
  await member.tap('增补')
  await member.sees('增补成功')
  await member.page.getByText('未上传').waitFor({ state: 'detached' })
})

it('a photo that a member takes out is gone only when the server has taken that, and stays away', async () => {
  const phone = await signedIn('member')
  await card(phone, '跌落式').getByRole('button', { name: '开工' }).first().click()
  await phone.at('pages/quorlin/daily/workFlow_zq')
  await phone.tap('知道了')
  await photograph(phone, '票卡单', 4)
  await photograph(phone, '班前会及安全交底', 1)
  const upload = () => press(phone, '上传')
  const takeOut = async (says: string) => {
    // Limits the search to the visible card of tickets, as the other groups have delete buttons
    // too.
    const tickets = shown(phone, 'section.card').filter({ hasText: '票卡单' })
    await tickets.getByRole('button', { name: '删除' }).last().click()
    await accept(phone, says)
  }
  // The upload arrives, but the phone doesn't learn of it. That is why the first dialog still
  // speaks of a photo that exists nowhere else.
  await sendInVain(phone, /workers\/_start/, upload, /quv-pla/)
  await takeOut('删除后无法恢复')
  await upload()
  await phone.sees('上传成功')
  // Four tickets were taken and one was removed, which leaves 3 even though the server already had
  // the fourth.
  expect(await countOfMembers('跌落式')).toBe(3)

  await phone.page.getByText('上传成功').waitFor({ state: 'detached' })
  // Now the phone knows that the photo is on the server, and the dialog says that it goes with the
  // next upload.
  await takeOut('上传后才会删除')
  await switchSandbox({ fail: { path: 'workers/_start', message: '暂不受理', times: 1 } })
  await upload()
  await phone.sees('暂不受理')
  // The server refused that upload, so the number there must not have dropped to 2.
  expect(await countOfMembers('跌落式')).toBe(3)
})

it('a photo that a member takes out is not brought back where too few are left', async () => {
  const phone = await signedIn('member')
  await card(phone, '跌落式').getByRole('button', { name: '开工' }).first().click()
  await phone.at('pages/quorlin/daily/workFlow_zq')
  await phone.tap('知道了')
  await takeStartPhotos(phone)
  await press(phone, '上传')
  await phone.sees('上传成功')
  const tickets = shown(phone, 'section.card').filter({ hasText: '票卡单' })
  // Two tickets were uploaded and one is taken out. With one left the upload has to be refused
  // with the usual message, not quietly filled up with the removed photo.
  await tickets.getByRole('button', { name: '删除' }).last().click()
  await accept(phone, '上传后才会删除')
  await press(phone, '上传')
  await phone.sees('票卡单图片至少提交两张')
})

it('a member whose page was open before the day began adds one photo to its start', async () => {
  const [member, director] = [await signedIn('member'), await signedIn('director')]
  // The member's page is opened before the start and isn't loaded again by the test, so it still
  // believes that the day has not begun.
  await card(member, '跌落式').getByRole('button', { name: '开工' }).first().click()
  await member.at('pages/quorlin/daily/workFlow_zq')
  await member.tap('知道了')
  await openDay(director)
  await takeStartPhotos(director)
  await director.tap('提交开工阶段')
  await director.sees('提交作业阶段')
  await photograph(member, '票卡单', 1)
  await press(member, '上传')
  await member.sees('增补成功')
  // One ticket is enough here, although a start needs two, because the photo is added to a start
  // that has already been made.
  expect(await countOfMembers('跌落式')).toBe(1)
})

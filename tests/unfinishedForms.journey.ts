/*
 * Drives the app through forms that are interrupted and checks what is left of them. Some tests
 * write part of a form, restart the app with startAgain and come back to the form, expecting the
 * text or photos again. Others let a submission reach the sandbox while its answer is withheld,
 * submit once more, and read the sandbox through state to see what was really stored. Screen and
 * sandbox are both checked there, because a lost answer makes the two disagree.
 */
import { expect, it } from 'vitest'
import { glance, photograph, state, switchSandbox, useSandbox, type Phone } from './harness'
import {
  accept,
  card,
  chooseDay,
  confirm,
  inDialog,
  openAssignment,
  openWithoutMenu,
  photographPaper,
  pick,
  press,
  sendUnanswered,
  signedIn,
  startAgain,
  type,
} from './steps'
import { capture, openVideo } from './videoSteps'

useSandbox()

it('a half-written violation outlives the app, its photo too, and stays with its inspection', async () => {
  const phone = await signedIn('supervisor')
  await openAssignment(phone)
  await phone.tap('添加')
  await type(phone, '请输入违章具体情况', '23 号杆小号侧未挂接地线')
  await photograph(phone, '现场采集', 1)
  await startAgain(phone)
  await phone.tap('工作台')
  await phone.tap('检查结果录入')
  // This entry leads to a different inspection, so it has to be empty. A draft kept once for the
  // whole app instead of per inspection would show up here.
  await phone.sees('没有发现违章')
  await phone.page.goBack()
  await openAssignment(phone)
  await phone.tap('有一条违章未填完，继续填写')
  await phone.page.locator('[data-page$="addDutyQuestion"] img').waitFor()
  expect(await phone.page.getByPlaceholder('请输入违章具体情况').inputValue()).toContain('未挂接地线')
})

it('a half-written plan outlives the app until its writer gives it up', async () => {
  const phone = await signedIn('director')
  const open = async () => {
    await phone.tap('工作台')
    await phone.tap('作业计划编制')
  }
  await open()
  await type(phone, '请输入作业地点', '东线 23 号杆')
  await startAgain(phone)
  await open()
  await phone.sees('已恢复上次未提交的内容')
  // 东线 23 号杆 is eight characters, both spaces included, so the counter proves that the whole text
  // came back. Once the draft is given up below, the same counter has to read 0.
  await phone.sees('8 / 2000')
  await phone.tap('取消')
  await phone.tap('离开')
  await open()
  await phone.sees('0 / 2000')
})

it('a half-written change of a plan outlives the app', async () => {
  const phone = await signedIn('director')
  const open = () => phone.page.locator('.card', { hasText: '低压接户线消缺' }).getByText('作业调整').click()
  await open()
  await type(phone, '请输入作业地点', '河口村 2 号台区')
  await startAgain(phone)
  await open()
  await phone.sees('已恢复上次未提交的内容')
  await phone.tap('提交')
  await phone.sees('保存成功')
  await phone.at('pages/comm/home')
  const { plans } = await state<{ plans: { content: string; location: string }[] }>('fieldwork')
  expect(plans.find(plan => plan.content === '低压接户线消缺')).toMatchObject({ location: '河口村 2 号台区' })
})

// Two phones on the same account touch different fields of one plan: the first leaves a new
// location unsent, the second submits new content. If the first draft were sent as a complete
// form, it would put the old content back, and the lookup by the new content at the end would find
// nothing.
it('a change of a plan that was left half-written is laid over what somebody else has changed since', async () => {
  const open = (phone: Phone) =>
    phone.page.locator('.card', { hasText: '低压接户线消缺' }).getByText('作业调整').click()
  const phone = await signedIn('director')
  await open(phone)
  await type(phone, '请输入作业地点', '河口村 2 号台区')
  const other = await signedIn('director')
  await open(other)
  await type(other, '请输入作业内容', '低压接户线消缺，更换表箱')
  await other.tap('提交')
  await other.sees('保存成功')
  await startAgain(phone)
  await open(phone)
  await phone.sees('已恢复上次未提交的内容')
  await phone.tap('提交')
  await phone.sees('保存成功')
  await phone.at('pages/comm/home')
  const { plans } = await state<{ plans: Record<string, unknown>[] }>('fieldwork')
  expect(plans.find(plan => plan.content === '低压接户线消缺，更换表箱')).toMatchObject({
    location: '河口村 2 号台区',
  })
})

it('what was written about an organisation outlives the app', async () => {
  const phone = await signedIn('leader')
  const open = () => openWithoutMenu(phone, 'pages/comm/tempOrganize?id=D0000000000000000000000000000001')
  await open()
  await phone.page.locator('[data-page] header button').locator('visible=true').last().click()
  await type(phone, '请输入内容', '迎峰度夏')
  await startAgain(phone)
  await open()
  await phone.sees('已恢复上次未提交的内容')
  await pick(phone, '有效期至', '确定')
  await press(phone, '提交')
  await phone.sees('保存成功')
})

it('photos of a ticket are stored once although nobody could be asked about them', async () => {
  const phone = await signedIn('director')
  const open = async () => {
    await phone.tap('票卡单')
    await phone.at('pages/quorlin/daily/workFlow_pkd')
  }
  await open()
  await photograph(phone, '票卡单', 2)
  const plan = /quv-pla\/(plan\/planId\/upload|extra\/plans|plans\/planId)/
  await sendUnanswered(phone, plan, () => phone.tap('提交'))
  await open()
  await phone.tap('提交')
  await phone.sees('提交成功')
  const { days } = await state<{ days: { ticketAttachmentIds?: string[] }[] }>('fieldwork')
  // Attachments are counted over all days, so it does not matter which day holds them: a second
  // copy of the two photos would make 4.
  expect(days.flatMap(day => day.ticketAttachmentIds ?? []).length).toBe(2)
})

// Each row gives the words for %s in the title, what is done to the restored form, and the message
// that must follow. An untouched form may simply report success, while one with a new photo must
// say that the later change was not submitted. Neither may add a second proof.
it.each([
  ['as it was', async () => undefined, '保存成功'],
  [
    'with another photo',
    async (phone: Phone) => {
      await inDialog(phone).getByRole('button', { name: '删除' }).first().click()
      await accept(phone, '删除后无法恢复')
      await phone.page.waitForTimeout(glance)
      await photographPaper(phone)
    },
    '此前已提交成功，之后修改的内容没有提交',
  ],
])(
  'a proof that arrived without an answer is not sent again %s when the app was killed since',
  async (_, change, says) => {
    const phone = await signedIn('member')
    const open = async () => {
      await phone.tap('我的')
      await phone.tap('个人信息完善')
      await phone.at('pages/comm/addUserDataZQ')
      await phone.tap('新增资料')
      await phone.page.waitForTimeout(glance)
    }
    const proofs = async () =>
      Object.values(await state<Record<string, { evidences: unknown[] }>>('papers')).flatMap(
        ({ evidences }) => evidences,
      ).length

    await open()
    const before = await proofs()
    await photographPaper(phone)
    // Nobody can tell what became of it.
    await switchSandbox({
      loseAnswer: { path: 'person_evidences', times: 1 },
      fail: { path: 'personId/evidences' },
    })
    await confirm(phone)
    // The sandbox has to hold the proof before the app is restarted. Otherwise the test would
    // cover a form that was never sent, not an answer that was lost.
    await expect.poll(proofs).toBe(before + 1)
    await phone.page.waitForTimeout(1000)
    await startAgain(phone)
    // Lifts the failure on personId/evidences; were it kept, the reopened form would still be
    // unable to find out what became of the proof.
    await switchSandbox({ fail: [] })
    await open()
    await phone.sees('已恢复上次未提交的内容')
    await change(phone)
    await confirm(phone)
    await phone.sees(says)
    expect(await proofs()).toBe(before + 1)
  },
)

it('a complaint that arrived without an answer is known again after the app was killed, though it was changed since', async () => {
  const phone = await signedIn('director')
  const open = () =>
    openWithoutMenu(phone, 'pages/into/wmq/qualityFeedback/addQualityFeedback?applianceId=013000000000001')
  const complaints = async () => (await state<unknown[]>('qualityFeedback')).length
  await open()
  await type(phone, '描述', '帽壳有裂纹')
  let isSent = false
  await phone.page.route(/qualityFeedback/, async route => {
    // route.fetch carries the POST to the server and waits for the response, so the complaint has
    // been handled there before the request is aborted towards the page. Any response counts as
    // sent, whatever its status. From then on every matching request of this page is aborted too,
    // so the app cannot ask about the complaint either.
    if (route.request().method() === 'POST') isSent = !!(await route.fetch())
    return isSent ? route.abort() : route.continue()
  })
  await phone.tap('提交')
  await expect.poll(() => isSent).toBe(true)
  const filed = await complaints()
  await startAgain(phone)
  await open()
  await phone.sees('已恢复上次未提交的内容')
  await type(phone, '描述', '帽壳有两处裂纹')
  await phone.tap('提交')
  await accept(phone, '此前已提交成功，之后修改的内容没有提交')
  await phone.page.locator('[data-page$="addQualityFeedback"]').waitFor({ state: 'detached' })
  expect(await complaints()).toBe(filed)
})

it('a problem seen on a video, which arrived without an answer, is known again after the app was killed', async () => {
  const phone = await signedIn('supervisor')
  const open = async () => {
    await openVideo(phone)
    await capture(phone, '发现问题')
    await phone.at('pages/quorlin/onDuty/findProblem')
  }
  const inspections = async () => (await state<{ inspections: unknown[] }>('fieldwork')).inspections.length
  await open()
  await phone.tap('未设围栏')
  const before = await inspections()
  let isSent = false
  await phone.page.route(/quv-pla/, async route => {
    if (route.request().url().includes('createProblem')) isSent = !!(await route.fetch())
    return isSent ? route.abort() : route.continue()
  })
  await press(phone, '提交')
  await expect.poll(() => isSent).toBe(true)
  await startAgain(phone)
  await open()
  // 未设围栏 is not tapped again after the restart, so this second submission relies on what was kept
  // from the first.
  await press(phone, '提交')
  // There is another photo by now.
  await accept(phone, '此前已提交成功，之后修改的内容没有提交')
  expect((await inspections()) - before).toBe(1)
})

it('what was changed on a plan after a lost answer goes out with the next tap', async () => {
  const phone = await signedIn('director')
  const place = (text: string) => type(phone, '请输入作业地点', text)
  const placeOf = async () => {
    const { plans } = await state<{ plans: Record<string, string>[] }>('fieldwork')
    return plans.find(({ content }) => content === '低压接户线消缺')?.location
  }
  await card(phone, '低压接户线消缺').getByText('作业调整').click()
  await phone.at('pages/quorlin/daily/dailyAddNew')
  await place('河口村 2 号台区')
  let isSent = false
  await phone.page.route(/quv-pla/, async route => {
    const request = route.request()
    if (request.method() === 'POST' && request.url().includes('/plans/planId?'))
      isSent ||= !!(await route.fetch())
    return isSent ? route.abort() : route.continue()
  })
  await phone.tap('提交')
  await phone.sees('请求失败')
  // isSent stays true, so without this the handler would go on aborting requests and the next tap
  // could not succeed.
  await phone.page.unroute(/quv-pla/)
  await place('河口村 3 号台区')
  await phone.tap('提交')
  await phone.sees('保存成功')
  expect(await placeOf()).toBe('河口村 3 号台区')
})

it('a certificate that has ended while its form was open is not sent', async () => {
  const phone = await signedIn('outside')
  await phone.tap('我的')
  await phone.tap('个人信息完善')
  await phone.at('pages/comm/addUserDataZQ')
  await press(phone, '新增证书')
  await phone.page.waitForTimeout(glance)
  await chooseDay(phone, '资质有效期')
  await type(phone, '请输入证件号', 'ZS1')
  await photographPaper(phone)
  await confirm(phone)
  // Sets the page's clock two days (2 × 86,400,000 ms) ahead of the runner's time, after the form
  // was confirmed. The chosen day has to fall within that span: if it was tomorrow, it was later
  // than today when confirmed and is already past when 提交 is tapped.
  await phone.page.clock.setFixedTime(Date.now() + 2 * 86_400_000)
  await phone.tap('提交')
  await phone.sees('证件有效期应晚于今天！')
  await startAgain(phone)
  await phone.tap('我的')
  await phone.tap('个人信息完善')
  await phone.tap('1 处待补')
  await phone.sees('证件有效期应晚于今天！')
})

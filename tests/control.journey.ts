/*
 * Plays through inspections and the two lists of people who are barred from work. In the first
 * journey one visit passes from phone to phone: the planner adds a person, the auditor hands the
 * visit on, the leader carries it out, and the planner finds it in the records. The others start
 * from an archive, the negative list and the blacklist. They check who may do what, and that the
 * lists stay complete when a request fails.
 */
import { expect, it } from 'vitest'
import { glance, photograph, state, switchSandbox, useSandbox, type Phone } from './harness'
import { addViolation, card, fromMenu, signedIn } from './steps'

useSandbox()

it(
  'a check is planned, handed on, carried out, and found among the records',
  { timeout: 120_000 },
  async () => {
    const site = '河口村 1 号台区'
    const planner = await signedIn('supervisor')
    await fromMenu(planner, '检查计划编制', 'pages/quorlin/control/inspectionDayControl')
    await card(planner, site, '1人').getByRole('button', { name: '添加检查计划' }).click()
    await planner.at('pages/quorlin/control/addPerson')
    await planner.tap('到岗到位')
    await planner.tap('新增')
    await planner.page.waitForTimeout(glance)
    const people = planner.page.getByRole('dialog')
    await people.getByRole('button', { name: '查询' }).click()
    await people.getByRole('checkbox', { name: '程审之' }).click()
    await people.getByRole('button', { name: /确定/ }).click()
    // A double tap must not hand the plan in twice. The card showed 1人 before, and below it has to
    // show 2人.
    await planner.page.getByRole('button', { name: '确定', exact: true }).dblclick()
    await planner.at('pages/quorlin/control/inspectionDayControl')
    await card(planner, site, '2人').waitFor()

    const auditor = await signedIn('auditor')
    await auditor.tap('待办')
    await card(auditor, site).getByRole('button', { name: '委托' }).click()
    await auditor.at('pages/quorlin/control/entrust')
    await auditor.tap('替换')
    await auditor.page.getByRole('radio', { name: '顾长河' }).click()
    await auditor.sees('顾长河')
    await auditor.page.getByRole('button', { name: '确定', exact: true }).click()
    await auditor.at('pages/quorlin/myBusiness_zq_tab')
    // Once handed on, the visit must vanish from the auditor's own list; the leader then finds it
    // under 待办.
    await card(auditor, site).waitFor({ state: 'detached' })

    const leader = await signedIn('leader')
    await leader.tap('待办')
    await card(leader, site).getByRole('button', { name: '执行' }).click()
    await leader.at('pages/quorlin/onDuty/dealDutyPlan')
    await leader.sees('示例省')
    await addViolation(leader, '漏挂接地线或漏合接地刀闸', '小号侧未挂接地线')
    await photograph(leader, '现场采集', 1)
    await leader.page.getByRole('button', { name: '提交', exact: true }).click()
    await leader.at('pages/quorlin/myBusiness_zq_tab')

    // The planner's phone has stayed on the planning page since the card showed 2人, so it goes
    // back before it uses the menu again.
    await planner.page.goBack()
    await fromMenu(planner, '检查记录查询', 'pages/quorlin/checkRecord')
    await card(planner, site).click()
    await planner.at('pages/quorlin/lookCheckRecord')
    await planner.sees('小号侧未挂接地线')
    // The record has to name 顾长河, to whom the auditor handed the visit.
    await planner.sees('顾长河')
  },
)

it('a figure of an archive opens the inspections behind it, down to what they found', async () => {
  const phone = await signedIn('leader')
  await fromMenu(phone, '作业人员查询', 'pages/quorlin/operators/operators')
  await phone.page.getByText('沈安').first().click()
  await phone.at('pages/comm/userInfo')
  const figure = phone.page.getByRole('button', { name: /安全督查/ })
  // Takes the first run of digits in the button. Number reads the match as its text, so a match of
  // "7" gives 7; without digits the match is null and the count 0.
  const count = Number((await figure.innerText()).match(/\d+/))
  await figure.click()
  await phone.at('pages/quorlin/checkRecord')
  // The cards arrive after the page does, so they are counted until they equal the figure that was
  // tapped.
  await expect.poll(() => card(phone).count()).toBe(count)
  await card(phone, '东线 23 号杆', '连带数1').click()
  await phone.tap('存在问题')
  await phone.page.getByRole('button', { name: '查看', exact: true }).first().click()
  await phone.at('pages/quorlin/existIssue')
  await phone.sees('工具统一放入围栏内')
})

it('who is barred from work proves that he has learnt, and only the safety department lets him back', async () => {
  // Needs 停岗中 as well as the name, so the entry stops matching as soon as its state changes, even
  // if the person stays in the list. It takes the phone because the worker and the officer both
  // look at it.
  const entry = (phone: Phone) => card(phone, '孙宁', '停岗中')
  const barred = await signedIn('worker4')
  await fromMenu(barred, '人员负面清单', 'pages/quorlin/nameList/personNegative')
  await entry(barred).getByRole('button', { name: '记录上传' }).first().click()
  const { page } = barred
  const shutter = page.getByRole('dialog').getByRole('button', { name: '拍照' })
  await barred.choose(() => shutter.click(), 'exam.jpg', 'image/jpeg', 'exam')
  // The tile shows that the picture has reached the dialog; confirming earlier could send the
  // proof without it.
  await page.getByRole('dialog').locator('.tile').waitFor()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).dblclick()
  await barred.sees('提交成功')
  // This count does not wait, so it has to come after the message of success. The barred worker
  // sees the entry but gets no button to release himself.
  expect(await entry(barred).getByRole('button', { name: '解除停岗状态' }).count()).toBe(0)

  const officer = await signedIn('supervisor')
  await fromMenu(officer, '人员负面清单', 'pages/quorlin/nameList/personNegative')
  // The rule on time is tried first, with another person: even the officer is refused while the
  // term still runs.
  await card(officer, '郑伟').getByRole('button', { name: '解除停岗状态' }).click()
  await officer.sees('未到解除时间')
  await entry(officer).getByRole('button', { name: '解除停岗状态' }).click()
  await officer.sees('把此人解除负面清单')
  await officer.page.waitForTimeout(glance)
  await officer.tap('确定')
  await entry(officer).waitFor({ state: 'detached' })
  const entries = await state<{ examAttachmentId?: string; state: string }[]>('negatives')
  // Finds the entry by its exam photo, which ties the upload of the worker to the release by the
  // officer.
  expect(entries.find(each => each.examAttachmentId)?.state).toBe('RESUME_WORK')
})

it('a list goes on after a failed page, and says who may not release its entries', async () => {
  const leader = await signedIn('leader')
  await fromMenu(leader, '人员黑名单', 'pages/quorlin/nameList/personBlackList')
  const rows = card(leader)
  await expect.poll(() => rows.count()).toBe(10)
  // Set only after the first ten rows have come, or the first page would use up the failure. It
  // happens once, so the retry gets through.
  await switchSandbox({ fail: { path: 'black_list_persons', times: 1 } })
  await rows.last().scrollIntoViewIfNeeded()
  await leader.page.getByRole('button', { name: '点击重试' }).click()
  await expect.poll(() => rows.count()).toBeGreaterThan(10)
  await rows.last().scrollIntoViewIfNeeded()
  // The 22 rows come in pages of ten: 10, then 20 after the retry, then the last 2.
  await expect.poll(() => rows.count()).toBe(22)
  // As many different headings as rows: the page that failed and was asked for again did not add
  // its rows twice.
  expect(new Set(await rows.locator('h3').allTextContents()).size).toBe(22)

  // What it is already proves nothing.
  await card(leader, '已解除').last().getByRole('button', { name: '解除' }).click()
  await leader.sees('对该条数据进行解除操作')
  await leader.page.waitForTimeout(glance)
  await leader.tap('确定')
  // The leader gets the button and the question like anybody else; the refusal comes only after he
  // confirms.
  await leader.sees('只有安监部门可以发布或解除黑名单')
})

/*
 * Lets two or three phones work on the same thing and checks that none of them loses what another
 * has saved. The usual course: the phones open one entry, one saves, and another then saves from
 * the older view it still has. What only one side changed has to be kept without a question; where
 * both changed the same field, the later one is asked and its answer decides. The order of
 * opening, writing and saving is therefore the substance of a case and can't be rearranged. Stored
 * results are read from the sandbox state or from a page opened anew, not from the form that saved
 * them.
 */
import { expect, it } from 'vitest'
import { openTeam } from './companySteps'
import { chooseTeam, countOfMembers, countsOf } from './daySteps'
import { declare, glance, photograph, state, switchSandbox, useSandbox, type Phone } from './harness'
import {
  accept,
  card,
  confirm,
  fromMenu,
  inDialog,
  inFooter,
  openWithoutMenu,
  photographPaper,
  pick,
  press,
  setNoon,
  signedIn,
  startAgain,
  type,
  writeContract,
} from './steps'
import { capture, openVideo } from './videoSteps'
import { openFiled, record } from './visitSteps'

useSandbox()

it('a form that was left half-written undoes nothing that was changed on another phone', async () => {
  const open = async (phone: Phone) => {
    await phone.tap('我的')
    await phone.tap('个人信息完善')
    await phone.at('pages/comm/addUserDataZQ')
  }
  const first = await signedIn('member')
  await open(first)
  // Neither choice is submitted: both have to outlive the restart below.
  await pick(first, '政治面貌', '群众')
  await pick(first, '学历', '本科')

  const second = await signedIn('member')
  await open(second)
  await pick(second, '政治面貌', '共青团员')
  await pick(second, '性别', '女')
  await second.tap('提交')
  await second.sees('保存成功')

  await startAgain(first)
  await open(first)
  await first.sees('上次填写后，政治面貌已有变更，请选择')
  // Only 政治面貌 is asked about; 学历, which this phone alone has changed, has to go along with the
  // next submit.
  await first.tap('用现在的：共青团员')
  await first.tap('提交')
  await first.sees('保存成功')
  await open(second)
  // Two values come from the second phone and 本科 from the first one, read on a form that was
  // opened again.
  for (const [row, value] of Object.entries({ 政治面貌: '共青团员', 性别: '女', 学历: '本科' }))
    await second.page.locator('.form-row', { hasText: row }).getByText(value, { exact: true }).waitFor()
})

it('two phones that complete one record, or change one team, undo nothing of each other', async () => {
  const complete = async (phone: Phone) => {
    await phone.tap('我的')
    await phone.tap('个人信息完善')
    await phone.at('pages/comm/addUserDataZQ')
  }
  const [first, second] = [await signedIn('member'), await signedIn('member')]
  // Both forms are open before either is submitted, so the second submit comes from a form that
  // doesn't know the first.
  await complete(first)
  await complete(second)
  await pick(first, '学历', '本科')
  await pick(second, '性别', '女')
  for (const phone of [first, second]) {
    await phone.tap('提交')
    await phone.sees('保存成功')
  }
  await complete(first)
  await complete(second)
  await pick(first, '政治面貌', '群众')
  await pick(second, '政治面貌', '共青团员')
  await first.tap('提交')
  await first.sees('保存成功')
  await second.tap('提交')
  // Here the question comes at the submit and not at the opening, and the answer sends the form
  // without another tap on 提交.
  await second.sees('上次填写后，政治面貌已有变更，请选择')
  await second.tap('用我填写的：共青团员')
  await second.sees('保存成功')
  await complete(first)
  for (const [row, value] of Object.entries({ 性别: '女', 学历: '本科' }))
    await first.page.locator('.form-row', { hasText: row }).getByText(value, { exact: true }).waitFor()

  const [clerk, leader] = [await signedIn('leader'), await signedIn('leader')]
  // Both rename the same contract before either saves. Each then changes something of its own: the
  // clerk adds a contract, the leader a speciality.
  for (const [phone, name] of [
    [clerk, '甲标'],
    [leader, '乙标'],
  ] as const) {
    await openTeam(phone)
    await phone.tap('编辑')
    await phone.at('pages/comm/ranksEstablish')
    await phone.tap('修改')
    await type(phone, '请输入合同名称', name)
    await confirm(phone)
  }
  await clerk.tap('新增合同')
  await writeContract(clerk)
  await leader.page.getByRole('button', { name: '输电' }).click()
  for (const phone of [clerk, leader]) {
    await inFooter(phone).getByRole('button', { name: '保存' }).click()
    // The clerk saves first, so only the leader meets another name than the one the form began
    // with.
    if (phone === leader) await phone.tap('用我填写的：乙标')
    await phone.sees('保存成功')
  }
  const [team] = await state<{ specialities: string[]; contracts: { name: string }[] }[]>('outsideTeams')
  expect(team!.specialities).toEqual(['03', '02'])
  // Order and length count here: the leader's name has replaced the clerk's, and the clerk's new
  // contract stands behind it instead of being lost.
  expect(team!.contracts.map(({ name }) => name)).toEqual(['乙标', expect.stringContaining('中标合同')])
})

it('a filed visit keeps what both phones have written, and asks about what both have changed', async () => {
  await setNoon()
  const submit = async (phone: Phone) => {
    // Exact, because a part of the name would match 离线提交 as well.
    await phone.page.getByRole('button', { name: '提交', exact: true }).click()
    await phone.sees('提交成功')
  }
  const first = await signedIn('leader')
  await first.tap('待办')
  const planned = first.page.locator('article', { hasText: '更换跌落式熔断器' })
  await planned.getByRole('button', { name: '执行' }).first().click()
  await first.at(record)
  await type(first, '请输入领导要求', '加强监护')
  await photograph(first, '督导附件', 1)
  await submit(first)
  await first.at('pages/quorlin/myBusiness_zq_tab')

  await openFiled(first)
  await type(first, '请输入其他描述', '已现场整改')
  // Left unsent. The second phone changes this field too, and leaves the one above alone.
  await type(first, '请输入领导要求', '要求一')
  const second = await signedIn('leader')
  await openFiled(second)
  await type(second, '请输入领导要求', '要求二')
  await type(second, '请输入发现问题', '未挂标示牌')
  await photograph(second, '督导附件', 1)
  await submit(second)

  await startAgain(first)
  await openFiled(first)
  // Asked about the demand alone. The problem and the photo that the second phone added are taken
  // over without a question.
  await first.tap('用我填写的：要求一')
  await submit(first)
  const { records } = await state<{ records: Record<string, unknown>[] }>('fieldwork')
  // Found by what only the first phone wrote. One photo was filed at the start and one by the
  // second phone, so two IDs are left when neither list replaced the other.
  expect(records.find(each => each.other === '已现场整改')).toMatchObject({
    leaderRequire: '要求一',
    discoverProblems: '未挂标示牌',
    attachmentIds: [expect.any(String), expect.any(String)],
  })

  // Looks the record up afresh by the text of the second phone, which no later step changes.
  const told = async () =>
    (await state<{ records: Record<string, unknown>[] }>('fieldwork')).records.find(
      each => each.discoverProblems === '未挂标示牌',
    )!.leaderRequire
  /** Both have it open, and the first one submits. */
  const change = async (...demands: string[]) => {
    for (const phone of [first, second]) {
      await startAgain(phone)
      await openFiled(phone)
      // shift takes the demands in the order of the phones: with 要求三 and 要求四 the first phone gets
      // 要求三.
      await type(phone, '请输入领导要求', demands.shift()!)
    }
    await submit(first)
  }
  await change('要求三', '要求四')
  // submit would wait for 提交成功 at once, but here the question comes first.
  await second.page.getByRole('button', { name: '提交', exact: true }).click()
  await second.tap('用现在的：要求三')
  await second.sees('提交成功')
  expect(await told()).toBe('要求三')

  // One of them has no network.
  await change('要求五', '要求六')
  await second.tap('离线提交')
  await second.sees('离线保存成功')
  await startAgain(second)
  // What was kept offline comes back after the restart, as the record has changed since. It must
  // not overrule 要求五 before somebody has answered the question.
  await second.sees('1 条被退回')
  expect(await told()).toBe('要求五')
  await second.tap('1 条被退回')
  await second.at('pages/quorlin/offLine_myBusiness_zq')
  await press(second, '提交')
  await second.tap('用我填写的：要求六')
  await second.sees('操作成功')
  expect(await told()).toBe('要求六')
})

/** The planned visit gets another site, which is still to be sent. */
async function moveVisit(phone: Phone, site: string) {
  await phone.tap('工作台')
  await phone.tap('督导计划管理')
  await card(phone, '顾长河', '已计划督导数2').getByRole('button', { name: '计划' }).click()
  await card(phone, '更换跌落式熔断器').getByRole('button', { name: '编辑' }).click()
  await phone.page.waitForTimeout(glance)
  await phone.tap('关联日计划')
  await phone.at('pages/quorlin/leaderSupervision/addSupervisionPlan')
  await phone.page.locator('.pick-row', { hasText: site }).first().click()
  // This one confirms the chosen site. The 确定 that saves the visit is left to the caller, so that
  // two phones can stand before it at the same time.
  await inFooter(phone).getByRole('button', { name: '确定' }).click()
  await phone.page.waitForTimeout(glance)
}

it('who moves a planned visit that a colleague has moved too is asked once', async () => {
  await setNoon()
  const phones = [await signedIn('leader'), await signedIn('leader')] as const
  await moveVisit(phones[0], '10kV 联络开关检修')
  await moveVisit(phones[1], '低压接户线消缺')
  await inFooter(phones[0]).getByRole('button', { name: '确定' }).click()
  // The first move is stored before the second phone confirms, which therefore started from a site
  // that is no longer the present one.
  await phones[0].sees('编辑成功')
  await inFooter(phones[1]).getByRole('button', { name: '确定' }).click()
  await phones[1].sees('用现在的：10kV 联络开关检修')
  await phones[1].tap('用我填写的：低压接户线消缺')
  await phones[1].sees('编辑成功')
  const { supervisions } = await state<{ supervisions: { planName: string }[] }>('fieldwork')
  expect(supervisions.map(({ planName }) => planName)).toContain('低压接户线消缺')
})

it('a visit that was moved to another site keeps what was written of it, not its former site', async () => {
  await setNoon()
  const open = async (phone: Phone, site: string) => {
    await phone.tap('待办')
    await card(phone, site).getByRole('button', { name: '执行' }).first().click()
    await phone.at(record)
  }
  const phone = await signedIn('leader')
  await open(phone, '更换跌落式熔断器')
  // Written but not submitted, so the new site is chosen by somebody who can't know of it.
  await type(phone, '请输入领导要求', '加强监护')
  await photograph(phone, '督导附件', 1)

  const other = await signedIn('leader')
  await moveVisit(other, '10kV 联络开关检修')
  await inFooter(other).getByRole('button', { name: '确定' }).click()
  await other.sees('编辑成功')

  await startAgain(phone)
  // The visit is found under its new site now. What was written belongs to the visit and has to
  // follow it.
  await open(phone, '联络开关检修')
  await phone.sees('联络开关检修')
  expect(await phone.page.getByPlaceholder('请输入领导要求').inputValue()).toBe('加强监护')
  await phone.page.getByRole('button', { name: '提交', exact: true }).click()
  await phone.sees('提交成功')
  const { records, days } = await state<{
    records: { leaderRequire?: string; planId: string }[]
    days: { id: string; content: string }[]
  }>('fieldwork')
  const filed = records.find(each => each.leaderRequire === '加强监护')!
  // The record names its day by ID only, so the site is read from that day: a draft that brought
  // its former planId along would point to the former site.
  expect(days.find(day => day.id === filed.planId)!.content).toBe('10kV 联络开关检修')
})

it('photos of one paper ticket come from two phones of its director and one of a member', async () => {
  const phones = [await signedIn('director'), await signedIn('director'), await signedIn('member')]
  // All photos are taken before the first submit, so no phone has seen those of the others.
  for (const phone of phones) {
    await phone.tap('票卡单')
    await phone.at('pages/quorlin/daily/workFlow_pkd')
    await photograph(phone, '票卡单', 1)
  }
  for (const phone of phones) {
    await phone.tap('提交')
    await phone.sees('提交成功')
  }
  type Photos = { ticketAttachmentIds?: string[] }
  const { days } = await state<{ days: (Photos & { workers: Photos[] })[] }>('fieldwork')
  // The day is found by its having ticket photos at all. Those of the director are on the day,
  // those of a member on the worker: the first two phones give 2, the third gives 1.
  const day = days.find(({ ticketAttachmentIds }) => ticketAttachmentIds?.length)!
  const ofMembers = day.workers.flatMap(({ ticketAttachmentIds = [] }) => ticketAttachmentIds)
  expect([day.ticketAttachmentIds!.length, ofMembers.length]).toEqual([2, 1])
})

it('a company has the proofs of two phones, and is released with both', async () => {
  const [own, other] = [await signedIn('supervisor'), await signedIn('supervisor')]
  // Both pages date from before the first proof, also the one that releases the company later.
  for (const phone of [own, other])
    await openWithoutMenu(phone, 'pages/quorlin/nameList/enterpriseNegativeDetail?DATA_ID=K1')
  const prove = async (phone: Phone) => {
    await phone.tap('记录上传')
    await photographPaper(phone)
    await press(phone, '确定')
    await phone.sees('提交成功')
  }
  await prove(own)
  await prove(other)
  await press(own, '解除')
  await accept(own, '解除负面清单')
  await own.sees('解除成功')
  const [entry] = await state<{ attachmentIds: string[] }[]>('companyNegatives')
  expect(entry!.attachmentIds).toHaveLength(2)
})

it('feedback that was answered meanwhile is not put under another name', async () => {
  const [officer, adviser] = [await signedIn('supervisor'), await signedIn('adviser')]
  for (const phone of [officer, adviser]) await openWithoutMenu(phone, 'pages/quorlin/feedback/detail?id=FB0')
  const assign = async () => {
    await officer.tap('指派')
    await inDialog(officer).getByRole('radio', { name: '沈安' }).click()
    await accept(officer, '是否确定将反馈指派给沈安')
  }
  // The officer's page is already open and was loaded before there was a reply.
  await type(adviser, '请输入回复', '已处理，请重试。')
  await adviser.tap('提交')
  await adviser.sees('提交成功')
  await assign()
  await officer.sees('已由他人处理：陆知行')
  await officer.sees('已处理，请重试。')
  const items = await state<{ id: string; disposePerson: string }[]>('feedback')
  expect(items.find(({ id }) => id === 'FB0')!.disposePerson).toBe('陆知行')
})

it('who binds a GPS device to a vehicle reads which one a colleague has bound meanwhile', async () => {
  const phones = [await signedIn('director'), await signedIn('director')] as const
  for (const [at, phone] of phones.entries()) {
    await fromMenu(phone, '车辆登记', 'pages/comm/socialVehicleLedger')
    await phone.tap('查询')
    await card(phone, '云A10001').getByRole('button', { name: '绑定' }).click()
    // The index ends the number: 860000000000010 on the first phone, 860000000000011 on the
    // second.
    await inDialog(phone).locator('input').fill(`86000000000001${at}`)
  }
  const bound = async () => (await state<{ gpsImei?: string }[]>('cars'))[0]!.gpsImei
  await press(phones[0], '确认')
  await phones[0].sees('绑定成功')
  await press(phones[1], '确认')
  await phones[1].sees('该车辆已绑定设备860000000000010，是否更换为860000000000011？')
  await phones[1].page.waitForTimeout(glance)
  // Cancelled first to see that the question alone changes nothing. The next 确认 has to ask again.
  await press(phones[1], '取消')
  expect(await bound()).toBe('860000000000010')
  await press(phones[1], '确认')
  await accept(phones[1], '是否更换')
  await phones[1].sees('绑定成功')
  expect(await bound()).toBe('860000000000011')
})

it('a problem that never arrived is not told as sent because of an equal one of a colleague', async () => {
  const [own, other] = [await signedIn('supervisor'), await signedIn('supervisor')]
  for (const phone of [own, other]) {
    await openVideo(phone)
    await capture(phone, '发现问题')
    await phone.at('pages/quorlin/onDuty/findProblem')
    await phone.tap('未设围栏')
  }
  // The request of this phone is held until the colleague's equal problem is stored, and then
  // dropped. A look for an equal entry would therefore find one, though this phone's never
  // arrived.
  await own.page.route(/createProblem/, async route => {
    await press(other, '提交')
    await other.sees('提交成功')
    await route.abort()
  })
  const inspections = async () => (await state<{ inspections: unknown[] }>('fieldwork')).inspections.length
  const before = await inspections()
  await press(own, '提交')
  await own.sees('请求失败')
  await own.at('pages/quorlin/onDuty/findProblem')
  // The one more is the colleague's. After the second try, with the route gone, it is two.
  expect(await inspections()).toBe(before + 1)
  await own.page.unroute(/createProblem/)
  await press(own, '提交')
  await own.sees('提交成功')
  expect(await inspections()).toBe(before + 2)
})

it('two people who correct one help text undo nothing of each other, and a refusal is no "done"', async () => {
  await setNoon()
  const open = async (phone: Phone) => {
    await openWithoutMenu(phone, 'pages/quorlin/notices/commonProblem')
    await card(phone, '计划提交后还能修改吗').first().getByRole('button', { name: '修改' }).click()
    await phone.at('pages/quorlin/notices/commonProblemAdd')
    await phone.page.getByPlaceholder('请输入功能模块').waitFor()
  }
  const [first, second] = [await signedIn('adviser'), await signedIn('adviser')]
  await open(first)
  await open(second)
  // Each phone changes one field and still has the old text in the other, which must not be
  // written over the colleague's.
  await type(second, '请输入解决方案', '审批后不能再修改')
  await second.tap('提交')
  await second.sees('提交成功')
  await type(first, '请输入功能模块', '计划编制')
  await switchSandbox({ fail: { path: 'problem/operation', message: '暂不受理', times: 1 } })
  await first.tap('提交')
  await first.sees('暂不受理')
  await first.tap('提交')
  await first.sees('提交成功')
  const { questions } = await state<{ questions: object[] }>('help')
  expect(questions[0]).toMatchObject({ modular: '计划编制', reply: '审批后不能再修改' })
})

it('who hands on an inspection, and who chooses the inspectors meanwhile, undo nothing of each other', async () => {
  const site = '河口村 1 号台区'
  interface Inspection {
    state: string
    type: string
    planId: string
    inspectors: { personName: string }[]
  }
  // Read from the state at each poll, and sorted because only who is there matters and not in
  // which order.
  const inspectors = async () =>
    (await state<{ inspections: Inspection[] }>('fieldwork')).inspections
      .filter(each => each.planId.endsWith('05') && each.type === 'BY_SELF' && each.state === 'NOT_STARTED')
      .flatMap(each => each.inspectors.map(({ personName }) => personName))
      .sort()
  const planner = await signedIn('supervisor')
  await openWithoutMenu(planner, 'pages/quorlin/control/inspection')
  // Ticks without confirming, so that a step of the auditor can come between the two.
  const tick = async (name: string) => {
    await card(planner, site)
      .getByRole('button', { name: /添加|修改/ })
      .click()
    await planner.page.waitForTimeout(glance)
    await inDialog(planner).getByRole('button', { name: '查询' }).click()
    await inDialog(planner).getByRole('checkbox', { name }).click()
  }
  const confirmPeople = () => inDialog(planner).getByRole('button', { name: /确定/ }).click()
  await tick('程审之')
  await confirmPeople()
  await expect.poll(inspectors).toEqual(['程审之'])

  const auditor = await signedIn('auditor')
  await auditor.tap('待办')
  await card(auditor, site).getByRole('button', { name: '委托' }).click()
  await auditor.at('pages/quorlin/control/entrust')
  await auditor.sees('程审之')
  await tick('沈安')
  await confirmPeople()
  await expect.poll(inspectors).toHaveLength(2)
  // Stays unconfirmed while the auditor hands on, so this choice rests on a list from before that.
  await tick('秦严')

  await auditor.tap('替换')
  await auditor.page.getByRole('radio', { name: '顾长河' }).click()
  await auditor.sees('顾长河')
  await press(auditor, '确定')
  // Only 程审之 is replaced; 沈安 stays, though added after the auditor's page was opened.
  await expect.poll(inspectors).toEqual(['沈安', '顾长河'].sort())
  await confirmPeople()
  // Only 秦严 is added. 程审之, replaced meanwhile, must not return, and 顾长河 must not be dropped.
  await expect.poll(inspectors).toEqual(['沈安', '顾长河', '秦严'].sort())
})

/** At the photos of a start that is reported: one more of the ticket. */
async function addToStart(phone: Phone) {
  await card(phone, '低压接户线消缺').getByRole('button', { name: '继续作业' }).first().click()
  await phone.at('pages/quorlin/daily/workFlow_zq')
  await phone.tap('知道了')
  await phone.page.getByRole('button', { name: '开工 08:12' }).click()
  await photograph(phone, '票卡单', 1)
}

it('photos that a director adds to one stage from two phones are all there', async () => {
  const phones = [await signedIn('director'), await signedIn('director')]
  for (const phone of phones) await addToStart(phone)
  const [first, second] = phones as [Phone, Phone]
  await press(first, '增补')
  await first.sees('增补成功')
  // Whoever can't learn what is there takes nothing away.
  await second.page.route(/workers/, route => route.abort())
  await press(second, '增补')
  await second.sees('请求失败，请稍后再试')
  await second.page.unroute(/workers/)
  // This time the workers can be read, but the upload is refused, once.
  await switchSandbox({ fail: { path: 'upload/planFileId', message: '暂不受理', times: 1 } })
  await press(second, '增补')
  await second.sees('暂不受理')
  await second.settled()
  await press(second, '增补')
  await second.sees('增补成功')
  // One ticket photo from each phone. The two failed tries of the second must not leave a copy.
  expect(await countsOf('低压接户线消缺', 'ticket')).toEqual([2])
})

it('who submits work that a second phone has reported meanwhile goes on with its end, and is not offered to take it back', async () => {
  const [first, second] = [await signedIn('director'), await signedIn('director')]
  for (const phone of [first, second]) {
    await card(phone, '低压接户线消缺').getByRole('button', { name: '继续作业' }).click()
    await phone.tap('知道了')
    await photograph(phone, '安全措施', 1)
  }
  // Both have the work open and unsent; the second submits only when the first is through.
  await first.tap('提交作业阶段')
  await inFooter(first).getByRole('button', { name: '收工' }).waitFor()
  await second.tap('提交作业阶段')
  await second.sees('不能作业')
  await second.settled()
  await inFooter(second).getByRole('button', { name: '收工' }).waitFor()
})

it('who has handed a day over takes no photo of the new director away', async () => {
  const [former, other] = [await signedIn('director'), await signedIn('director')]
  await addToStart(former)
  await chooseTeam(other, '低压接户线消缺', '何平', '周明远')
  await press(other, '提交')
  await other.sees('人员调整更新成功')
  const director = await signedIn('worker3')
  await addToStart(director)
  await press(director, '增补')
  await director.sees('增补成功')
  await press(former, '增补')
  await former.sees('增补成功')
  // One photo is the new director's. The former one's counts among those of the members, though
  // its page was opened while that account still directed the day.
  expect(await countsOf('低压接户线消缺', 'ticket')).toEqual([1])
  expect(await countOfMembers('低压接户线消缺')).toBe(1)
})

type Variables = Record<string, Record<string, unknown> | undefined>
it('of somebody declared a stale page overrules no refusal, and two who save in the same moment lose nothing', async () => {
  await declare({ newcomer: 'DIRECTOR', worker1: 'DIRECTOR', worker2: 'DIRECTOR' })
  const open = async (phone: Phone, state: string) => {
    await fromMenu(phone, '三种人管理', 'pages/quorlin/twovotesall/twovotesall')
    await card(phone, state).first().click()
    await phone.at('pages/quorlin/twovotesall/examine')
  }
  const decide = (phone: Phone, name: string, button: string) =>
    card(phone, name).getByRole('button', { name: button }).click()
  // Doesn't wait for the outcome, which is 审核成功 for the first phone and a question for the third.
  const refuse = async (phone: Phone, reason: string) => {
    await decide(phone, '吴新', '驳回')
    await type(phone, '请输入审批意见...', reason)
    await phone.tap('提交')
  }
  const [first, second, third] = [
    await signedIn('leader'),
    await signedIn('leader'),
    await signedIn('leader'),
  ]
  // All three lists date from before the first decision, so two of them are stale afterwards.
  for (const phone of [first, second, third]) await open(phone, '待审核')
  await refuse(first, '证书过期')
  await first.sees('审核成功')
  await refuse(third, '没有培训')
  await third.sees('是否改为“驳回：没有培训”？')
  await press(third, '不更改')
  await card(third, '吴新', '已驳回', '证书过期').waitFor()
  await third.page.getByPlaceholder('请输入审批意见...').waitFor({ state: 'hidden' })
  await decide(second, '吴新', '同意')
  await second.sees('审批结果已变更为“驳回：证书过期”，是否改为“同意”？')
  await press(second, '不更改')
  await card(second, '吴新', '已驳回', '证书过期').waitFor()

  /** Each phone has asked before the other one saves. */
  const atOnce = async (act: (phone: Phone, name: string) => Promise<void>, told: string) => {
    // Slow answers make the two saves overlap; the delay is taken away again afterwards, or the
    // rest would run with it.
    await switchSandbox({ slow: 800 })
    const seen = async (phone: Phone, name: string) => {
      await act(phone, name)
      await phone.sees(told)
    }
    await Promise.all([seen(first, '陈立'), seen(second, '郑伟')])
    await switchSandbox({ slow: 0 })
  }
  const variables = async () => {
    const commands = await state<{ defineKey: string; steps: { variables?: Variables }[] }[]>('workflow')
    // Takes the last declaration, and of it the last step that carries variables, since a step can
    // come without.
    const { steps } = commands.findLast(each => each.defineKey === 'PERSON_TCTP_DECLARE')!
    return steps.findLast(step => step.variables)!.variables!
  }
  await atOnce((phone, name) => decide(phone, name, '同意'), '审核成功')
  // 吴新 keeps the refusal, and both approvals made at once are there. If one save replaced the
  // other's, one true would be missing.
  expect(Object.values((await variables()).directorTctpPermitResult!)).toEqual([false, true, true])

  await startAgain(first)
  await open(first, '待审核')
  await first.tap('发起考试')
  await first.tap('提交')
  await first.sees('发起考试成功')
  await startAgain(first)
  await startAgain(second)
  for (const [phone, name] of [
    [first, '陈立'],
    [second, '郑伟'],
  ] as const) {
    await open(phone, '待评聘')
    await decide(phone, name, '评聘')
    await type(phone, '请输入考试成绩', '92')
    await photographPaper(phone)
    await confirm(phone)
    // Confirmed in the form but still to be saved, so both saves can be started together below.
    await phone.sees('未保存')
  }
  await atOnce(phone => inFooter(phone).getByRole('button', { name: '保存' }).click(), '保存成功')
  // One entry from each phone; a save that wrote only its own would leave one.
  expect(Object.values((await variables()).personTctpPermitResult!)).toHaveLength(2)
})

import { beforeEach, expect, it } from 'vitest'
import { glance, photograph, state, switchSandbox, useSandbox, type Phone } from './harness'
import {
  accept,
  card,
  chooseDay,
  loseNetwork,
  noon,
  openRow,
  pick,
  press,
  sendInVain,
  setNoon,
  signedIn,
  startAgain,
  type,
  writeViolation,
} from './steps'
import { openFiled, record } from './visitSteps'

useSandbox()

/** Noon for the phones: two hours before is the same day. */
const [today, tomorrow] = [0, 1].map(days =>
  new Date(noon + days * 86_400_000).toISOString().slice(0, 10),
) as [string, string]
beforeEach(setNoon)

interface Visit {
  id: string
  state: 1 | 2
  supervisionType: string
  supervisionId?: string
  sceneSituation?: string
  other?: string
  attachmentIds?: string[]
  sharedImplicators?: { personName: string }[]
  violationList?: {
    remark: string
    attachmentIds: string[]
    violators: { personName: string }[]
    sharedImplicators: { personName: string; type: string }[]
  }[]
}
interface Plan {
  supervisionType: string
  supervisionDate: string
  planName: string
}
const fieldwork = () => state<{ records: Visit[]; supervisions: Plan[] }>('fieldwork')
const filed = async () => (await fieldwork()).records.filter(each => each.state === 1)

it('visits are planned for a leader, who goes to the first site; its record can be changed and loses nothing', async () => {
  const phone = await signedIn('leader')
  const { page } = phone
  await phone.tap('工作台')
  await phone.tap('督导计划管理')
  const leader = card(phone, '顾长河')
  await leader.filter({ hasText: '已计划督导数2' }).getByRole('button', { name: '计划' }).click()

  await phone.tap('去现场')
  await chooseDay(phone, '计划督导时间', tomorrow)
  await phone.sees('明日')
  const site = page.locator('.pick-row', { hasText: '东线 23 号杆' })
  await site.click()
  await phone.tap('选择')
  await accept(phone, '是否进行督导安排')
  await phone.at('pages/quorlin/leaderSupervision/supervisionPlansManage')
  await phone.tap('下班组')
  await phone.tap('安全监察部')
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).click()
  await accept(phone, '进行督导安排')
  await card(phone, '安全监察部').waitFor()
  expect((await fieldwork()).supervisions.slice(2)).toMatchObject([
    { supervisionType: '02', supervisionDate: `${tomorrow} 00:00:00` },
    { supervisionType: '01', planName: '安全监察部' },
  ])
  await page.goBack()
  await leader.filter({ hasText: '已计划督导数4' }).waitFor()
  await page.goBack()

  await phone.tap('待办')
  await card(phone, '更换跌落式熔断器', today).getByRole('button', { name: '执行' }).click()
  await phone.at(record)
  await type(phone, '请输入领导要求', '加强监护')
  await writeViolation(phone, '漏挂接地线或漏合接地刀闸', '小号侧未挂接地线')
  // The director answers with him, as the server suggests; somebody else shares the fine.
  await phone.sees('周明远')
  await page.getByRole('button', { name: '新增' }).last().click()
  await pick(phone, '请选择人员', '陈立')
  await page.getByRole('button', { name: '保存', exact: true }).dblclick()
  await phone.at(record)
  await phone.sees('陈立')
  expect(await page.getByRole('button', { name: '良好', pressed: true }).count()).toBe(5)
  await page.getByRole('button', { name: '较差' }).first().click()
  await photograph(phone, '督导附件', 1)
  await page.getByRole('button', { name: '提交', exact: true }).dblclick()
  await expect.poll(async () => (await filed()).length).toBe(1)
  const [first] = await filed()
  expect(first).toMatchObject({
    attachmentIds: [expect.any(String)],
    sharedImplicators: [{ personName: '周明远' }, { personName: '陈立' }],
    violationList: [
      { violators: [{ personName: '林小川' }], attachmentIds: [{}, {}].map(() => expect.any(String)) },
    ],
  })
  await phone.at('pages/quorlin/myBusiness_zq_tab')
  await card(phone, '更换跌落式熔断器', today).waitFor({ state: 'detached' })

  await phone.tap('工作台')
  await phone.tap('督导记录管理')
  await phone.tap('已督导')
  await card(phone, '发现违章1').getByRole('button', { name: '编辑' }).click()
  await phone.at(record)
  await phone.sees('小号侧未挂接地线')
  expect(await page.getByRole('button', { name: '较差', pressed: true }).count()).toBe(1)
  await type(phone, '请输入其他描述', '已现场整改')
  await page.getByRole('button', { name: '提交', exact: true }).click()
  await expect.poll(async () => (await filed())[0]!.other).toBe('已现场整改')
  expect(await filed()).toMatchObject([{ ...first, other: '已现场整改' }])

  // What is found later goes to the filed record at once.
  await phone.at('pages/quorlin/onDuty/leaderRecordManager')
  await card(phone, '发现违章1').getByRole('button', { name: '编辑' }).click()
  await phone.at(record)
  await writeViolation(phone, '擅自变更现场安全措施', '接地线移到了 22 号杆')
  await page.getByRole('button', { name: '保存', exact: true }).click()
  await phone.at(record)
  await phone.sees('接地线移到了 22 号杆')
  await page.goBack()
  await card(phone, '发现违章2').waitFor()
})

it('a visit that the server refuses is not told as planned because of an older one that says the same', async () => {
  const phone = await signedIn('leader')
  await phone.tap('工作台')
  await phone.tap('督导计划管理')
  await card(phone, '顾长河').getByRole('button', { name: '计划' }).first().click()
  const plan = async () => {
    await phone.tap('下班组')
    const popup = phone.page.getByRole('dialog')
    await popup.getByText('安全监察部', { exact: true }).click()
    await popup.getByRole('button', { name: '确定' }).click()
    await accept(phone, '进行督导安排')
  }
  await plan()
  await phone.sees('添加成功')
  await phone.page.getByText('添加成功').waitFor({ state: 'detached' })
  const refusal = { path: 'supervisionCommand/create', status: 400, message: '当日已有督导安排' }
  await switchSandbox({ fail: refusal })
  await plan()
  await phone.sees('当日已有督导安排')
  expect(await phone.page.getByText('添加成功').count()).toBe(0)
})

it('a planned visit is recorded without a network, and filed once', async () => {
  const phone = await signedIn('leader')
  await phone.sees('曝光台')
  await loseNetwork(phone)
  await phone.tap('确定')
  await phone.at('pages/quorlin/offLine_myBusiness_zq')
  const visit = card(phone, '更换跌落式熔断器', '督导').last()
  await visit.getByRole('button', { name: '督导' }).click()
  await phone.at(record)
  await phone.sees('顾长河')
  await type(phone, '请输入领导要求', '加强监护')
  await photograph(phone, '督导附件', 1)
  await phone.page.getByRole('button', { name: '离线提交' }).dblclick()
  await phone.sees('离线保存成功')
  await phone.at('pages/quorlin/offLine_myBusiness_zq')
  await phone.offline(false)
  await phone.tap('确定')
  await expect
    .poll(async () => (await filed()).map(each => each.attachmentIds?.length), { timeout: 20_000 })
    .toEqual([1])
})

/** The planned visit, with a violation, a photo and what the leader wants. */
async function writeVisit(phone: Phone, wish: string, remark: string) {
  await phone.tap('待办')
  await card(phone, '更换跌落式熔断器', today).getByRole('button', { name: '执行' }).click()
  await phone.at(record)
  await type(phone, '请输入领导要求', wish)
  await find(phone, '漏挂接地线或漏合接地刀闸', remark)
  await photograph(phone, '督导附件', 1)
}
async function find(phone: Phone, clause: string, remark: string) {
  await writeViolation(phone, clause, remark)
  await press(phone, '保存')
  await phone.at(record)
  await phone.sees(remark)
}
async function openQueued(phone: Phone) {
  await phone.tap('我的')
  await phone.tap('离线数据查看')
  await phone.page.getByRole('tab', { name: '待上传记录' }).click()
}

async function comeBack(phone: Phone) {
  await startAgain(phone)
  await openFiled(phone)
}
const goOnAsked = async (phone: Phone) => {
  await press(phone, '提交')
  await accept(phone, '此前已提交成功，之后修改的内容没有提交')
}
type Step = (phone: Phone) => Promise<void>
it.each<[string, { leave?: Step; goOn: Step; again?: Step }]>([
  ['at once', { goOn: goOnAsked }],
  [
    'from the filed record, where the app was killed',
    { leave: comeBack, goOn: phone => phone.tap('补充到该督导记录'), again: comeBack },
  ],
  [
    'from the queue',
    {
      async leave(phone) {
        await phone.tap('离线提交')
        await phone.at('pages/quorlin/myBusiness_zq_tab')
        await openQueued(phone)
      },
      goOn: goOnAsked,
      async again(phone) {
        await startAgain(phone)
        await openQueued(phone)
      },
    },
  ],
])(
  'what is written after a visit had arrived without an answer follows %s',
  async (_, { leave, goOn, again }) => {
    const phone = await signedIn('leader')
    await writeVisit(phone, '加强监护', '小号侧未挂接地线')
    await sendInVain(phone, /upervisionRecord/, () => press(phone, '提交'))
    await find(phone, '擅自变更现场安全措施', '接地线移到了 22 号杆')
    await photograph(phone, '督导附件', 1)
    await type(phone, '请输入其他描述', '已现场整改')

    await leave?.(phone)
    // The violation arrives too, and again nobody hears of it.
    await sendInVain(phone, /createViolation/, () => goOn(phone), /getViolation|violations\/violationId/)
    await phone.page.waitForTimeout(glance)
    await again?.(phone)
    await goOn(phone)
    await phone.sees('修改的内容已填入督导记录')
    await phone.at(record)
    await phone.sees('接地线移到了 22 号杆')
    await press(phone, '提交')
    await expect.poll(async () => (await filed()).map(({ other }) => other)).toEqual(['已现场整改'])
    const [visit] = await filed()
    expect(visit!.attachmentIds).toHaveLength(2)
    expect(visit!.violationList!.map(each => each.attachmentIds.length)).toEqual([2, 2])
  },
)

it('a violation that was corrected after its visit had arrived is not filed again', async () => {
  const phone = await signedIn('leader')
  await writeVisit(phone, '加强监护', '小号侧未挂接地线')
  await sendInVain(phone, /upervisionRecord/, () => press(phone, '提交'))
  await card(phone, '小号侧未挂接地线').getByRole('button', { name: '删除' }).click()
  await accept(phone, '是否删除该违章')
  await find(phone, '漏挂接地线或漏合接地刀闸', '大号侧未挂接地线')
  await goOnAsked(phone)
  await accept(phone, '该违章此前已提交，不能在此修改')
  await phone.at('pages/quorlin/myBusiness_zq_tab')
  const [visit] = await filed()
  expect(visit!.violationList!.map(each => each.remark)).toEqual(['小号侧未挂接地线'])
})

it.each(['at once', 'from the queue'])(
  'what a second phone has written of a filed visit is added %s, and overwrites nothing unasked',
  async road => {
    const [first, second] = [await signedIn('leader'), await signedIn('leader')]
    await writeVisit(first, '加强监护', '小号侧未挂接地线')
    await writeVisit(second, '立即停工', '大号侧未挂接地线')
    await find(second, '擅自变更现场安全措施', '接地线移到了 22 号杆')
    await type(second, '请输入其他描述', '已现场整改')
    await press(first, '提交')
    await expect.poll(async () => (await filed()).length).toBe(1)

    if (road === 'from the queue') {
      await second.tap('离线提交')
      await second.at('pages/quorlin/myBusiness_zq_tab')
      await openQueued(second)
    }
    await press(second, '提交')
    await accept(second, '该督导已在其他手机上提交')
    // Both have seen the same person at the same fault.
    await second.sees('违章人及违章表现重复')
    await second.tap('删除我填写的')
    await second.tap('用现在的：加强监护')
    await press(second, '提交')
    await expect.poll(async () => (await filed()).map(({ other }) => other)).toEqual(['已现场整改'])
    const [visit] = await filed()
    expect(visit).toMatchObject({
      leaderRequire: '加强监护',
      attachmentIds: [{}, {}].map(() => expect.any(String)),
    })
    expect(visit!.violationList!.map(each => each.remark)).toEqual([
      '小号侧未挂接地线',
      '接地线移到了 22 号杆',
    ])
  },
)

it('after a visit that had arrived without an answer, the one to the next site is a record of its own', async () => {
  const phone = await signedIn('leader')
  await phone.tap('工作台')
  await phone.tap('检查结果录入')
  await phone.at(record)
  const chooseSite = async (site: string) => {
    await openRow(phone, '督导现场')
    await phone.at('pages/quorlin/daily/dailySearchRelationNew')
    await phone.page.locator('.pick-row', { hasText: site }).first().click()
    await press(phone, '确定')
    await phone.at(record)
  }
  await chooseSite('更换跌落式熔断器')
  await type(phone, '请输入领导要求', '加强监护')
  await photograph(phone, '督导附件', 1)
  await sendInVain(phone, /upervisionRecord|query\/recordPage/, () => press(phone, '提交'))
  await chooseSite('低压接户线消缺')
  await photograph(phone, '督导附件', 2)
  await press(phone, '提交')
  await accept(phone, '之后修改的内容没有提交')
  await phone.page.waitForTimeout(glance)
  await press(phone, '提交')
  await expect.poll(async () => (await filed()).map(each => each.attachmentIds?.length)).toEqual([1, 2])
})

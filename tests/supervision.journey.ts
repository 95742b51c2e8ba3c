import { beforeEach, expect, it } from 'vitest'
import { photograph, state, switchSandbox, useSandbox } from './harness'
import {
  accept,
  card,
  chooseDay,
  loseNetwork,
  noon,
  pick,
  setNoon,
  signedIn,
  type,
  writeViolation,
} from './steps'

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

const record = 'pages/quorlin/onDuty/leaderRecordAdd'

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

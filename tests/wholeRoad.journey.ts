/*
 * Takes one day's work from the plan to its completion, with director, auditor and supervisor on
 * phones of their own. They all work on the same sandbox records, found by the text in work, and
 * dayState tells how far the day has come: NOT_STARTED, WORKING, FINISHED, COMPLETED. The order of
 * the steps is fixed, since each stage builds on the one before, and setClock moves the time on
 * between them.
 */
import { expect, it } from 'vitest'
import { photograph, state, useSandbox, type Phone } from './harness'
import { addMember, addViolation, beginPlan, inFooter, pick, setClock, signedIn } from './steps'

useSandbox()

const work = '更换柱上开关'
interface Fieldwork {
  days: { content: string; state: string; acmAttachmentIds?: string[] }[]
  inspections: { state: string; planned: boolean; attachmentIds?: string[]; violations?: object[] }[]
}
const fieldwork = () => state<Fieldwork>('fieldwork')
const dayState = async () => (await fieldwork()).days.find(day => day.content === work)?.state

async function writePlan(phone: Phone) {
  await beginPlan(phone, '10kV 南线 8 号杆', work)
  await pick(phone, '工作性质', '检修施工')
  await pick(phone, '停电类型', '停电作业')
  await addMember(phone)
  await phone.tap('提交')
  await phone.sees('提交成功')
}

async function inspect(phone: Phone) {
  await phone.tap('工作台')
  await phone.tap('作业计划编制')
  await phone.tap('已发布')
  const card = phone.page.locator('article', { hasText: work })
  await card.getByRole('button', { name: '现场检查' }).click()
  await phone.at('pages/quorlin/onDuty/dealDutyPlan')
  await addViolation(phone, '未经工作许可即开始工作', '许可前已登杆')
  await photograph(phone, '现场采集', 1)
  await phone.page.getByRole('button', { name: '提交', exact: true }).click()
  await phone.sees('提交成功')
}

it('planned, approved, started, inspected and finished: the whole road of a day', async () => {
  await setClock()
  const director = await signedIn('director')
  await writePlan(director)

  const auditor = await signedIn('auditor')
  await auditor.tap('待办')
  await auditor.page.locator('article', { hasText: '南线 8 号杆' }).getByText('审核', { exact: true }).click()
  await auditor.tap('同意')
  await auditor.sees('审核成功')
  expect(await dayState()).toBe('NOT_STARTED')

  // The clock is set to 15 before the start and to 40 before the end, which leaves 25 between
  // them, more than the ten minutes asked for below.
  await setClock(15)
  await director.tap('首页')
  await director.page.getByRole('button', { name: '刷新' }).click()
  const card = director.page.locator('article', { hasText: work })
  await card.getByText('开工', { exact: true }).click()
  await photograph(director, '票卡单', 2)
  await photograph(director, '班前会及安全交底', 1)
  await director.tap('提交开工阶段')
  await expect.poll(dayState).toBe('WORKING')

  const supervisor = await signedIn('supervisor')
  await inspect(supervisor)
  // An inspection made from the published plan is recorded as not planned. Filtering on that
  // leaves the planned ones out, and the length of 1 shows that it was filed once.
  const filed = (await fieldwork()).inspections.filter(each => !each.planned)
  expect(filed).toHaveLength(1)
  expect([filed[0]!.attachmentIds?.length, filed[0]!.violations?.length]).toEqual([1, 1])

  // The poll above watches the sandbox, not the phone. The next photo needs the director's screen
  // to have moved on to this stage as well.
  await director.sees('提交作业阶段')
  await photograph(director, '安全措施', 1)
  await director.tap('提交作业阶段')
  await expect.poll(dayState).toBe('FINISHED')

  // Ten minutes must lie between the start and the end.
  await photograph(director, '班后会及工作总结', 1)
  await setClock(40)
  await director.page.getByRole('button', { name: '刷新定位' }).click()
  await director.sees('定位刷新成功')
  await inFooter(director).getByRole('button', { name: '收工' }).click()
  await director.tap('确定')
  await expect.poll(dayState).toBe('COMPLETED')
  // Other work of the day still needs the director's devices.
  await director.sees('是否解绑设备')
  await director.tap('取消')
  await director.at('pages/comm/home')
})

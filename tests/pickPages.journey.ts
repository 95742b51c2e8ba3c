/*
 * Fills in the plan of a project through pages on which its number, departments, companies and
 * dangerous steps are picked, and reads the command that the sandbox received. On the way it
 * confirms without a choice and lets a query fail once, and the form must not go on in either
 * case. The order follows the form, because the plan can be sent only when the risk is known and
 * the photos are there.
 */
import { expect, it } from 'vitest'
import { photograph, state, switchSandbox, useSandbox, type Phone } from './harness'
import { addMember, beginPlan, openRow, pick, setClock, signedIn } from './steps'

useSandbox()

/**
 * Serves rows that open a list with one choice. The project number and the department are picked
 * by hand in the test, as their pages work differently.
 */
const choose = async (phone: Phone, row: string, card: string) => {
  await openRow(phone, row)
  await phone.page.getByRole('radio', { name: card }).click()
  await phone.tap('确定')
}

it('a plan that belongs to a project gets its number, its companies and its dangerous steps, and is sent', async () => {
  await setClock()
  const phone = await signedIn('director')
  const { page } = phone
  await beginPlan(phone, '10kV 北线 5 号杆', '更换导线')
  await pick(phone, '作业类型', '配网工程')
  await pick(phone, '工作性质', '检修施工')
  await pick(phone, '停电类型', '停电作业')
  await pick(phone, '项目类型', '技改')
  await addMember(phone)

  // Nothing is taken before something was chosen.
  await openRow(phone, '工程编号')
  await phone.at('pages/quorlin/daily/dailyAddNewSelProjectNum')
  await page.getByRole('button', { name: '请选择工程编号' }).locator('visible=true').last().click()
  await phone.at('pages/quorlin/daily/dailyAddNewSelProjectNum')
  await page.getByRole('radio', { name: '10kV 线路绝缘化改造' }).first().click()
  await phone.tap('确定')
  await phone.sees('181001240002')
  await openRow(phone, '设备运维部门')
  await page.getByRole('dialog').getByRole('button', { name: '展开云溪供电公司' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '配电运检部', exact: true }).click()
  await choose(phone, '分包单位', '中云电气设备公司')
  await choose(phone, '监理单位', '方圆电力监理公司')

  await page.getByRole('button', { name: '风险工序0条' }).click()
  await phone.tap('添加')
  await page.locator('.pick-row', { hasText: '登杆更换' }).click({ position: { x: 20, y: 20 } })
  // Without the steps nobody knows how dangerous the day is.
  await switchSandbox({ fail: { path: '/quv-pla/proceduresQuery/page', times: 1 } })
  // The query fails once. The first tap reports the failure, the second is held back because the
  // steps are incomplete, and the retry gets them, after which the third tap is accepted.
  await phone.tap('确定')
  await phone.sees('风险工序加载失败')
  await phone.tap('确定')
  await phone.sees('风险工序没有加载完整，请重试')
  await phone.tap('重试')
  await phone.sees('风险工序1条')
  await phone.tap('确定')
  await phone.sees('三级')
  await photograph(phone, '三措一案', 1)
  await photograph(phone, '勘察记录', 1)
  await phone.tap('提交')
  await phone.sees('提交成功')

  const [sent] = (await state<{ command: { content: string } }[]>('workflow')).filter(
    ({ command }) => command.content === '更换导线',
  )
  // The level 3 was never typed in: it comes from the chosen step, both for the day and for the
  // whole plan.
  expect(sent?.command).toMatchObject({
    projectType: '01',
    projectCode: '181001240002',
    subOrganizationId: 'K4',
    supervisionUnitName: '方圆电力监理公司',
    riskLevel: 3,
    dailyRisks: [{ proceduresIds: ['G1'], riskLevel: 3, isHighRisk: true }],
  })
})

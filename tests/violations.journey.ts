/*
 * Follows violations from the report to their end, with several accounts signed in side by side.
 * The long test hands over an inspection, files one violation with two violators, and then takes
 * them different ways: one is cleared by a second appeal, the other goes through rectification to
 * closure. Its steps build on records left by the steps before, so becomes is used to wait for the
 * sandbox before another phone acts on them. The second test takes a finding of headquarters
 * through appeal and rectification on a single phone.
 */
import { expect, it } from 'vitest'
import { glance, photograph, state, useSandbox, type Phone } from './harness'
import {
  card,
  confirm,
  fromMenu,
  openRow,
  openWithoutMenu,
  photographPaper,
  signedIn,
  type,
  writeViolation,
} from './steps'

useSandbox()

interface Inspection {
  violations?: {
    remark?: string
    violators: { personName: string; state: string; appealFrequency: number }[]
  }[]
}
const remark = '23 号杆小号侧未挂接地线'
/**
 * Finds the violation by its remark, not by an id, and then one violator in it, since state and
 * appealFrequency are kept per person. The remark therefore has to be unique among the
 * inspections. Until the report is filed the result is undefined.
 */
const stateOf = async (name: string) => {
  const { inspections } = await state<{ inspections: Inspection[] }>('fieldwork')
  return inspections
    .flatMap(inspection => inspection.violations ?? [])
    .find(violation => violation.remark === remark)
    ?.violators.find(violator => violator.personName === name)
}
/**
 * Returns a promise that has to be awaited; otherwise the next phone would act before the sandbox
 * has caught up. A violator who cannot be found yet counts as not matching, and is looked for
 * again until ten seconds are over.
 */
const becomes = (name: string, found: object) =>
  expect.poll(() => stateOf(name), { timeout: 10_000 }).toMatchObject(found)

const press = async ({ page }: Phone, name: string) => {
  await page.getByRole('button', { name, exact: true }).locator('visible=true').last().click()
  await page.waitForTimeout(glance)
}
const control = async (phone: Phone, tab: string) => {
  await fromMenu(phone, '监督管控', 'pages/quorlin/control/majorControl')
  await phone.page.getByRole('tab', { name: tab }).click()
}

/** At the tasks that have come meanwhile. */
async function lookAgain({ page }: Phone): Promise<void> {
  await page.getByRole('tab', { name: '已办' }).click()
  await page.getByRole('tab', { name: '待办' }).click()
}

/** Fills in the form that is open, with a proof for each group of files, and sends it. */
async function declare(phone: Phone, field: string, text: string): Promise<void> {
  const dialog = phone.page.getByRole('dialog').locator('visible=true')
  await type(phone, field, text)
  const shutters = dialog.getByRole('button', { name: '拍照' })
  await shutters.first().waitFor()
  // The shutters are counted anew each round, and the tile with the same index must appear before
  // the next photo is taken. With two groups, tile 0 is awaited after the first shutter and tile 1
  // after the second, which works as long as every group gets exactly one file.
  for (let at = 0; at < (await shutters.count()); at++) {
    await phone.choose(() => shutters.nth(at).click(), 'proof.jpg', 'image/jpeg', 'proof')
    await dialog.locator('.tile').nth(at).waitFor()
  }
  await dialog.getByRole('button', { name: '确定' }).dblclick()
  await phone.sees('申请成功！')
}

it(
  'a violation is appealed twice and revoked for one violator, rectified and closed for the other',
  { timeout: 180_000 },
  async () => {
    const site = '河口村 1 号台区'
    const reviewer = await signedIn('supervisor')
    await control(reviewer, '检查')
    await card(reviewer, site).getByRole('button', { name: '委托' }).click()
    await reviewer.at('pages/quorlin/control/entrust')
    await reviewer.tap('替换')
    await reviewer.page.waitForTimeout(glance)
    await press(reviewer, '查询')
    await reviewer.page.getByRole('radio', { name: '顾长河' }).click()
    await reviewer.sees('顾长河')
    await press(reviewer, '确定')
    await reviewer.at('pages/quorlin/control/majorControl')
    // The card leaves the reviewer's list once the inspection has been handed over; only then does
    // the leader's phone look for it under the same site.
    await card(reviewer, site).waitFor({ state: 'detached' })
    await reviewer.page.goBack()

    const inspector = await signedIn('leader')
    await control(inspector, '检查')
    await card(inspector, site).getByRole('button', { name: '执行' }).click()
    await inspector.at('pages/quorlin/onDuty/dealDutyPlan')
    await inspector.sees('示例省')
    await writeViolation(inspector, '漏挂接地线或漏合接地刀闸', remark)
    const people = inspector.page.locator('section.card', {
      has: inspector.page.getByRole('heading', { name: '违章人员', exact: true }),
    })
    await people.getByRole('button', { name: '新增' }).click()
    await people.getByText('请选择违章人员').click()
    await inspector.page.getByRole('dialog').getByRole('radio', { name: '陈立' }).click()
    await inspector.page.waitForTimeout(glance)
    await press(inspector, '保存')
    await inspector.at('pages/quorlin/onDuty/dealDutyPlan')
    await photograph(inspector, '现场采集', 1)
    await press(inspector, '提交')
    await becomes('林小川', { state: 'COMMITTED', appealFrequency: 2 })

    // A message leads the violator to his violation.
    const violator = await signedIn('member')
    await violator.tap(remark)
    await violator.at('pages/comm/illegalDetails')
    await press(violator, '申诉')
    await declare(violator, '请输入描述', '当时接地线已装设')
    await violator.page.getByRole('button', { name: '撤回' }).waitFor()
    await becomes('林小川', { state: 'APPEALING' })

    await reviewer.tap('待办')
    await card(reviewer, '违章申诉', '林小川').getByRole('button', { name: '驳回' }).click()
    await type(reviewer, '请输入审批意见...', '照片看不清')
    await press(reviewer, '确认')
    // appealFrequency counts down: it began at 2, and the refused appeal leaves 1, with the state
    // back at COMMITTED so that the violator can appeal once more below.
    await becomes('林小川', { state: 'COMMITTED', appealFrequency: 1 })

    await violator.page.goBack()
    await press(violator, '通知')
    await violator.at('pages/comm/messages')
    await violator.tap(remark)
    await violator.at('pages/comm/illegalDetails')
    await violator.sees('申诉失败')
    await press(violator, '申诉')
    await declare(violator, '请输入描述', '补拍了接地线的编号')
    await violator.sees('申诉提交审核')
    // The reviewer's task list has been open since the first appeal, so the tabs are switched to
    // bring up the new task.
    await lookAgain(reviewer)
    await card(reviewer, '违章申诉', '林小川').getByRole('button', { name: '同意' }).click()
    await press(reviewer, '确认')
    await becomes('林小川', { state: 'REVOKED' })

    const officer = await signedIn('officer')
    await control(officer, '整改')
    await card(officer, '漏挂接地线', '陈立').getByRole('button', { name: '违章整改' }).click()
    await declare(officer, '请输入整改情况', '已补挂并重新交底')
    await lookAgain(reviewer)
    await card(reviewer, '违章整改', '陈立').getByRole('button', { name: '同意' }).click()
    await press(reviewer, '确认')
    await becomes('陈立', { state: 'COMPLETED' })

    await officer.page.getByRole('tab', { name: '申诉' }).click()
    await officer.page.getByRole('tab', { name: '整改' }).click()
    await card(officer, '漏挂接地线', '陈立', '已整改').click()
    await officer.at('pages/comm/illegalDetails')
    await press(officer, '闭环')
    await declare(officer, '请输入描述', '考核和教育都已完成')
    await officer.sees('闭环成功')
    await becomes('陈立', { state: 'CLOSED' })
  },
)

it('a finding of headquarters is appealed and rectified by the safety department of the unit', async () => {
  const phone = await signedIn('supervisor')
  await openWithoutMenu(phone, 'pages/quorlin/illegal/illegalCountry')
  const { page } = phone
  // Hides the imported card helper within this test; here card is a locator, not a function.
  const card = page.locator('article', { hasText: '高处作业' })
  await card.getByRole('button', { name: '申诉' }).click()
  await type(phone, '请输入申诉说明', '当时已挂好安全带')
  await photographPaper(phone)
  await confirm(phone)
  await phone.sees('申请成功')
  await card.getByText('申诉未通过').waitFor()

  await card.getByRole('button', { name: '整改' }).click()
  // Both times are confirmed as the form offers them, without choosing a value.
  for (const row of ['整改开始时间', '整改结束时间']) {
    await openRow(phone, row)
    await confirm(phone)
  }
  await type(phone, '请输入整改情况反馈', '已重新交底')
  await photographPaper(phone)
  await confirm(phone)
  // The button goes when the rectification has been taken; opening the card earlier could show
  // details without the new text.
  await card.getByRole('button', { name: '整改' }).waitFor({ state: 'detached' })
  await card.click()
  await phone.at('pages/quorlin/illegal/leaderViolations')
  await phone.sees('已重新交底')
})

/*
 * These journeys drive the pages as a worker and as a leader, and compare what the pages report
 * with what the sandbox has stored. The first carries one person from his own filings through
 * admission and appointment to being chosen as the head of a plan, so each stage needs what the
 * stage before it has left. The second loses the answer to a filing and sends a corrected one; the
 * third opens and folds a long list. A success message is awaited before the stored papers are
 * read, so that the state is not looked at too early.
 */
import { expect, it } from 'vitest'
import { declare, state, useSandbox } from './harness'
import { completeRecord } from './recordSteps'
import { accept, card, confirm, inFooter, openRow, sendInVain, signedIn, type } from './steps'

useSandbox()

const newcomer = 'P0000000000000000000000000000007'
interface Papers {
  exams: { score: number; qualified: boolean; attachmentIds: string[] }[]
  insurances: { name: string }[]
  tctps: { title: string }[]
}
/**
 * Asks the sandbox anew at each call, so a result held from before shows no later change.
 */
const papers = async () => (await state<Record<string, Papers>>('papers'))[newcomer]!

it(
  'an outside worker completes his record, is admitted, passes the exam and can direct a plan',
  { timeout: 180_000 },
  async () => {
    const worker = await signedIn('newcomer', 'pages/comm/meZQ')
    await completeRecord(worker)
    await worker.tap('提交')
    await worker.sees('保存成功')
    const filed = await papers()
    expect(filed.exams).toMatchObject([{ score: 95, qualified: true }])
    expect(filed.exams[0]!.attachmentIds).toHaveLength(1)
    expect(filed.insurances).toMatchObject([{ name: '安澜财险' }])

    const leader = await signedIn('leader')
    const { page } = leader
    await leader.tap('工作台')
    await leader.tap('人员准入')
    await card(leader, '吴新').first().getByRole('button', { name: '同意' }).click()
    await leader.sees('审核成功')
    await page.goBack()

    // The title given here is the one that the stored papers must carry after the appointment
    // below.
    await declare({ newcomer: 'DIRECTOR' })
    await leader.tap('三种人管理')
    await card(leader, '待审核').first().click()
    await leader.at('pages/quorlin/twovotesall/examine')
    await card(leader, '吴新').first().getByRole('button', { name: '同意' }).click()
    await leader.sees('已审核')
    await leader.tap('发起考试')
    await type(leader, '请输入考试地点', '培训中心')
    await leader.tap('提交')
    await leader.sees('发起考试成功')
    await leader.at('pages/quorlin/twovotesall/twovotesall')

    await card(leader, '待评聘').first().click()
    await leader.at('pages/quorlin/twovotesall/examine')
    await leader.sees('培训中心')
    await card(leader, '吴新').first().getByRole('button', { name: '评聘' }).click()
    await type(leader, '请输入考试成绩', '92')
    const shutter = page.getByRole('dialog').getByRole('button', { name: '拍照' })
    await leader.choose(() => shutter.click(), 'paper.jpg', 'image/jpeg', 'paper')
    await page.getByRole('dialog').locator('.tile').waitFor()
    await confirm(leader)
    // Confirming the dialog leaves the entry marked as unsaved. The button in the footer is what
    // files it, so the papers are read after that.
    await leader.sees('未保存')
    await inFooter(leader).getByRole('button', { name: '评聘' }).click()
    await leader.sees('评聘成功')
    expect((await papers()).tctps).toMatchObject([{ title: 'DIRECTOR' }])

    await leader.at('pages/quorlin/twovotesall/twovotesall')
    await page.goBack()
    await leader.tap('作业计划编制')
    await openRow(leader, '负责人')
    await type(leader, '输入名字或账号搜索', '吴新')
    await leader.tap('查询')
    await page.getByRole('dialog').getByText('吴新', { exact: true }).click()
    await page.getByRole('button', { name: /负责人.*吴新/ }).waitFor()
  },
)

it('an exam score that was corrected after it had arrived without an answer is filed beside the former one', async () => {
  const worker = await signedIn('newcomer', 'pages/comm/meZQ')
  await completeRecord(worker)
  // The record filled in above carries a score of 95. Typing 96 afterwards makes the second
  // sending differ from the one that had arrived.
  await sendInVain(worker, /person_exams/, () => worker.tap('提交'), /persons\/personId/)
  await accept(worker, '安全考试')
  await type(worker, '请输入考试分数', '96')
  await worker.tap('提交')
  await worker.sees('安全考试“安全准入考试”此前已提交成功')
  await worker.tap('另外提交修改后的')
  await worker.sees('保存成功')
  // An array must match in its length too: two exams, but one insurance, so the second sending has
  // not filed the insurance again.
  expect(await papers()).toMatchObject({ exams: [{ score: 95 }, { score: 96 }], insurances: [{}] })
})

it('a long archive folds what is long', async () => {
  const phone = await signedIn('leader')
  const { page } = phone
  await phone.tap('工作台')
  await phone.tap('作业人员查询')
  await page.locator('article', { hasText: '何平' }).click()
  await phone.at('pages/comm/userInfo')
  const exams = page.locator('section.fold', { hasText: '安全考试' })
  const head = exams.getByRole('button', { name: /安全考试.*60/ })
  await head.waitFor()
  // Before the first opening no entry is in the page at all. Later the visible ones are counted,
  // so entries that stay in the page while hidden do no harm.
  expect(await exams.locator('.entry').count()).toBe(0)
  await head.click()
  await expect.poll(() => exams.locator('.entry').locator('visible=true').count()).toBe(60)
  await head.click()
  await expect.poll(() => exams.locator('.entry').locator('visible=true').count()).toBe(0)
})

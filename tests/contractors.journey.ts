/*
 * Follows contractors from their application to the leader's decision, and binds a GPS device to a
 * car. Several phones, each signed in as another account, act in turn on one sandbox: what the
 * clerk saves turns up in the leader's list, and the leader's answer decides what the clerk or a
 * newcomer sees next. The steps therefore depend on their order. Results are read from the screens
 * and, at the end of the longer chains, from the state of the sandbox.
 */
import { expect, it } from 'vitest'
import { state, useSandbox } from './harness'
import {
  chooseDay,
  confirm,
  describeTeam,
  equipTeam,
  inFooter,
  openRow,
  photographPaper,
  pick,
  scan,
  signedIn,
  startAgain,
  type,
} from './steps'
import { addCredential, describeCompany, insure, openForm } from './companySteps'

useSandbox()

interface Company {
  name: string
  classification: string
  credentials: { type: string; attachmentId: string }[]
}
/**
 * Asks the sandbox afresh at each call, which is what lets a poll notice the admission.
 */
const companies = () => state<Company[]>('outsideCompanies')

it('a company registers in spite of a killed app, and is admitted', { timeout: 180_000 }, async () => {
  const clerk = await signedIn('outside')
  await openForm(clerk)
  await describeCompany(clerk, '正和监理公司', '正和')
  await pick(clerk, '厂家类型', '监理')
  await addCredential(clerk, '营业执照')

  // The restart comes between the two papers: 营业执照 is added before it, 法人代表资格证书 after it. The
  // draft has to carry the first one over.
  await startAgain(clerk)
  await openForm(clerk)
  await clerk.sees('已恢复上次未提交的内容')
  await addCredential(clerk, '法人代表资格证书')
  await insure(clerk)
  // The first save is meant to be refused, since no unit has been chosen yet. The same form is
  // saved again once the row names one.
  await clerk.tap('保存')
  await clerk.sees('请选择引入单位')
  await openRow(clerk, '引入单位')
  const units = clerk.page.getByRole('dialog')
  await units.getByRole('button', { name: '示例省电力公司', exact: true }).click()
  await clerk.page.getByRole('button', { name: /引入单位.*示例省/ }).waitFor()
  await clerk.tap('保存')
  await clerk.sees('保存成功')

  const leader = await signedIn('leader')
  await openForm(leader)
  await leader.tap('审核')
  // A locator is looked up anew at each use, so this one serves for the returned application, for
  // the corrected one and for the admitted company.
  const card = leader.page.locator('article', { hasText: '正和监理公司' }).locator('visible=true')
  await card.getByRole('button', { name: '退回' }).click()
  await type(leader, '请输入审批意见', '营业执照看不清')
  await leader.tap('提交')
  // A returned application has to leave the leader's list before the clerk's side goes on.
  await card.waitFor({ state: 'detached' })

  await startAgain(clerk)
  await openForm(clerk)
  await clerk.sees('正和监理公司的申请被退回')
  // It would take the place of what somebody has begun.
  const resume = clerk.page.getByRole('button', { name: '继续修改' })
  await type(clerk, '请输入企业法人', '罗')
  await resume.waitFor({ state: 'hidden' })
  // Once the field is empty again the form counts as untouched and the button comes back; the
  // click below waits for that.
  await type(clerk, '请输入企业法人', '')
  await resume.click()
  await clerk.tap('保存')
  await clerk.sees('保存成功')
  await leader.tap('审核')
  await leader.page.goBack()
  await leader.tap('承包商准入')
  await leader.tap('查询')
  await leader.sees('恒立电力工程公司')
  await leader.tap('审核')
  await card.getByRole('button', { name: '同意' }).click()
  await leader.tap('确认')
  // The tap returns before the sandbox has necessarily recorded the admission, hence the poll. It
  // ends when the last company in the state is the new one.
  await expect.poll(async () => (await companies()).at(-1)!.name).toBe('正和监理公司')
  await leader.tap('查询')
  await card.waitFor()
  const { credentials } = (await companies()).at(-1)!
  // The order is that of entry, so the paper from before the restart stands first and was neither
  // lost nor added again.
  expect(credentials.map(each => each.type)).toEqual(['BUSINESS_LICENSE', 'LEGAL_REPRESENTATIVE_LICENSE'])
  // Two different ids show that each paper kept its own photo and none was used for both.
  expect(new Set(credentials.map(each => each.attachmentId)).size).toBe(2)
})

it("a team's car gets its GPS device by a scan", { timeout: 60_000 }, async () => {
  const phone = await signedIn('director')
  await phone.tap('工作台')
  await phone.tap('车辆登记')
  await phone.tap('查询')
  const card = phone.page.locator('article', { hasText: '云A10001' })
  await card.getByRole('button', { name: '绑定' }).click()
  const button = phone.page.getByRole('dialog').getByRole('button', { name: '扫码' })
  await button.waitFor()
  await phone.page.waitForTimeout(300)
  // The tap is handed over as a function, so that scan itself runs it together with the number to
  // be read.
  await scan(phone, () => button.click(), '860000000000017')
  await phone.tap('确认')
  await phone.sees('绑定成功')
  // Reads the first car of the state, so 云A10001 has to stand first there.
  expect((await state<{ gpsImei: string }[]>('cars'))[0]!.gpsImei).toBe('860000000000017')
})

it('a company registers with the two teams that it brings along', { timeout: 180_000 }, async () => {
  const clerk = await signedIn('outside')
  await openForm(clerk)
  await describeCompany(clerk, '长青劳务公司', '长青')
  await pick(clerk, '厂家类型', '其他')
  await addCredential(clerk, '营业执照')
  await addCredential(clerk, '法人代表资格证书')
  await insure(clerk)
  await clerk.tap('新增培训')
  await type(clerk, '请输入姓名', '罗志')
  await type(clerk, '请输入身份证号', '990101198001010010')
  await type(clerk, '请输入电话号码', '13800000009')
  await type(clerk, '请输入资质证书编号', 'PX1')
  await chooseDay(clerk, '有效期')
  await photographPaper(clerk)
  await confirm(clerk)
  // 姚刚 is a worker of the first team and leads the second, so one application names the same
  // person in two roles.
  for (const [leader, worker] of [
    ['罗强', '姚刚'],
    ['姚刚', '丁磊'],
  ] as const) {
    await clerk.tap('创建队伍')
    await clerk.at('pages/comm/ranksEstablish')
    await describeTeam(clerk, leader)
    await equipTeam(clerk, worker)
    await inFooter(clerk).getByRole('button', { name: '保存' }).click()
    await clerk.at('pages/comm/contractorAdmittance')
  }
  // Nothing is typed after this restart. The save succeeds only if company, papers, insurance,
  // training and both teams come back from what the phone kept.
  await startAgain(clerk)
  await openForm(clerk)
  await clerk.tap('保存')
  await clerk.sees('保存成功')

  const leader = await signedIn('leader')
  await openForm(leader)
  await leader.tap('审核')
  const card = leader.page.locator('article', { hasText: '长青劳务公司' }).locator('visible=true')
  await card.getByRole('button', { name: '同意' }).click()
  await leader.tap('确认')
  // Turns each team of this company into one line such as "罗强 WORKING", so a single comparison
  // covers number, order, leader and pool. Teams of other companies are left out.
  const admitted = async () =>
    (await state<{ companyName: string; leaderName: string; pool: string }[]>('outsideTeams'))
      .filter(({ companyName }) => companyName === '长青劳务公司')
      .map(({ leaderName, pool }) => `${leaderName} ${pool}`)
  await expect.poll(admitted).toEqual(['罗强 WORKING', '姚刚 WORKING'])

  // Somebody asks to join one of them.
  const newcomer = await signedIn('newcomer', 'pages/comm/meZQ')
  await newcomer.tap('个人档案（队伍加入与变更）')
  await newcomer.tap('申请加入队伍')
  await newcomer.at('pages/comm/joinTeam')
  await newcomer.page.locator('article', { hasText: '长青' }).first().click()
  await newcomer.tap('暂无职务（角色）')
  await newcomer.sees('准入审核通过后生效')
  await newcomer.tap('确定')
  await newcomer.sees('操作成功')
})

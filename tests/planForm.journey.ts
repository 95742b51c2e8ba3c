/*
 * Writes, changes, approves and refuses plans through the form, and compares what the user reads
 * with two records of the sandbox: the commands that were sent and the plans that exist. A new
 * plan is at first only a command and becomes a plan when an auditor agrees, so several tests
 * check that it is not there too early. Others cut off an answer and make sure that the same thing
 * is not filed twice.
 */
import { expect, it } from 'vitest'
import { movePeople, photograph, state, switchSandbox, useSandbox } from './harness'
import {
  accept,
  addMember,
  beginPlan,
  pick,
  press,
  sendUnanswered,
  setClock,
  setRisk,
  signedIn,
  type,
} from './steps'

useSandbox()

/**
 * `command` stays open, since its fields depend on the kind of request that `defineKey` names.
 */
interface Command {
  defineKey: string
  processInstanceId: string
  command: Record<string, unknown>
}
/**
 * `riskLevel` is `unknown` because it may come as text or as a number. The tests pass it through
 * `Number`, so that '4' and 4 count as equal.
 */
interface Whole {
  id: string
  content: string
  beginTime: string
  endTime: string
  remark?: string
  riskLevel: unknown
  workers: { personName: string }[]
  dailyRisks?: { riskLevel: number }[]
}
const commandsFor = async (content: string) =>
  (await state<Command[]>('workflow')).filter(({ command }) => command.content === content)
/**
 * Gives undefined as long as no plan has this content, which the tests use to show that approval
 * is still missing.
 */
const planOf = async (content: string) =>
  (await state<{ plans: Whole[] }>('fieldwork')).plans.find(plan => plan.content === content)

const form = 'pages/quorlin/daily/dailyAddNew'

it('a plan is written, sent once, and approved when somebody will be present', async () => {
  await setClock()
  const phone = await signedIn('director')
  await beginPlan(phone, '10kV 东线 23 号杆', '更换绝缘子')
  await pick(phone, '工作性质', '检修施工')
  await pick(phone, '停电类型', '停电作业')
  await phone.tap('提交')
  await phone.sees('请选择工作班成员')
  // The refused form must not have sent anything.
  expect(await commandsFor('更换绝缘子')).toEqual([])
  await addMember(phone)

  // A dangerous day makes the plan dangerous, and dangerous plans need their papers.
  await setRisk(phone, '三级')
  await photograph(phone, '三措一案', 1)
  await photograph(phone, '勘察记录', 1)
  // Two quick clicks, of which only one may send: the list below has to hold one command.
  await phone.page.getByRole('button', { name: '提交' }).dblclick()
  await phone.sees('提交成功')
  const sent = await commandsFor('更换绝缘子')
  expect(sent).toHaveLength(1)
  // The summary is the place followed directly by the content. One photo was added under each of
  // the two headings, hence one id in each list.
  expect(sent[0]).toMatchObject({
    defineKey: 'PLAN_PUBLISH',
    command: {
      riskLevel: 3,
      voltage: '22',
      plaAbstract: '10kV 东线 23 号杆更换绝缘子',
      dailyRisks: [{ riskLevel: 3, isHighRisk: true }],
      tmopId: [expect.any(String)],
      surveyRecordId: [expect.any(String)],
    },
  })
  expect(sent[0]!.processInstanceId).not.toBe('')

  const auditor = await signedIn('auditor')
  await auditor.tap('待办')
  const task = auditor.page.locator('.card', { hasText: '10kV 东线 23 号杆' })
  await task.getByText('审核', { exact: true }).click()
  await auditor.at(form)
  await auditor.sees('作业审核编辑')
  await auditor.tap('同意')
  await auditor.sees('为高风险作业必须安排到岗到位人员')
  // The auditor's consent was turned back for want of somebody on site, so the plan may not exist
  // yet.
  expect(await planOf('更换绝缘子')).toBeUndefined()
  await auditor.tap('添加')
  await auditor.page.getByRole('dialog').getByRole('radio', { name: '程审之' }).click()
  await auditor.tap('同意')
  await auditor.sees('审核成功')
  expect(await planOf('更换绝缘子')).toMatchObject({ riskLevel: 3, workers: [{ personName: '林小川' }] })
})

it('a plan is changed only after all of it was loaded, and loses nothing', async () => {
  const phone = await signedIn('director')
  // Read before anything is changed, as it is the measure for what the saved plan must still
  // contain.
  const before = await planOf('低压接户线消缺')
  await switchSandbox({ fail: { path: '/quv-pla/plans/planId/daily_risk', times: 1 } })
  const card = phone.page.locator('.card', { hasText: '低压接户线消缺' })
  await card.getByText('作业调整').click()
  await phone.sees('作业信息加载失败')
  // Saving now would send the plan without the risks of its days, so there must be no button for
  // it until the retry has loaded them.
  expect(await phone.page.getByRole('button', { name: '提交' }).count()).toBe(0)
  await phone.tap('重试')
  // Open from the beginning, since the plan has a camera.
  await phone.page.getByRole('button', { name: '展开更多', expanded: true }).waitFor()
  await type(phone, '请输入备注', '带好绝缘梯')
  await phone.tap('提交')
  await phone.sees('保存成功')
  await phone.at('pages/comm/home')
  const { beginTime, workers, riskLevel } = before!
  // Only the remark was touched. Start, level and workers have to equal the earlier state, and the
  // day's risk must have survived the failed loading.
  expect(await planOf('低压接户线消缺')).toMatchObject({
    beginTime,
    riskLevel: Number(riskLevel),
    workers: workers.map(({ personName }) => ({ personName })),
    remark: '带好绝缘梯',
    dailyRisks: [{ riskLevel: 4 }],
  })

  // Work that has not begun changes on the home tab too.
  const other = phone.page.locator('.card', { hasText: '更换跌落式熔断器' }).first()
  await other.getByText('作业调整').click()
  await type(phone, '请输入作业内容', '更换避雷器')
  await phone.tap('提交')
  await phone.at('pages/comm/home')
  await phone.sees('更换避雷器')
})

it('a more dangerous plan waits for an auditor, who says why it is refused', async () => {
  const phone = await signedIn('director')
  await phone.page.locator('.card', { hasText: '低压接户线消缺' }).getByText('作业调整').click()
  await setRisk(phone, '二级')
  await phone.tap('提交')
  await phone.sees('保存成功')
  // The form says that it was saved, but the higher level only waits as a request. The plan keeps
  // 4 until an auditor agrees, and also after the refusal below.
  expect(Number((await planOf('低压接户线消缺'))!.riskLevel)).toBe(4)

  const auditor = await signedIn('auditor')
  await auditor.tap('待办')
  const task = auditor.page.locator('.card', { hasText: '云溪镇河口村 1 号台区' })
  await task.click()
  await auditor.at('pages/quorlin/daily/dailyDetails')
  await press(auditor, '审核')
  await auditor.sees('作业信息变更审核')
  await auditor.sees('二级')
  await auditor.tap('拒绝')
  await auditor.tap('确定')
  // A refusal without a reason is turned back, so the reason is typed before the second
  // confirmation.
  await auditor.sees('意见审批不可为空')
  await type(auditor, '请输入审批意见...', '先停电')
  await auditor.tap('确定')
  await auditor.sees('审核成功')
  await auditor.at('pages/quorlin/daily/dailyCheckResultList')
  const [change] = (await state<(Command & { outcome?: string })[]>('workflow')).filter(
    each => each.defineKey === 'PLAN_RISKLEVEL_CHANGES',
  )
  expect(change?.outcome).toBe('拒绝')
  expect(Number((await planOf('低压接户线消缺'))!.riskLevel)).toBe(4)
})

it('a repair needs its place only, and is started at once', async () => {
  const phone = await signedIn('leader')
  // The phone hasn't heard of it yet.
  await movePeople({ leader: 'worker3' })
  await phone.tap('工作台')
  await phone.tap('低压抢修')
  await phone.sees('低压抢修作业新增')
  await phone.tap('图片识别')
  await phone.choose(() => phone.tap('相册'), 'form.jpg', 'image/jpeg', 'a paper form')
  // Polled, because the text read from the picture arrives some time after it was chosen.
  await expect.poll(() => phone.page.getByPlaceholder('请输入作业地点').inputValue()).toContain('河口村')
  await phone.tap('提交')
  await phone.sees('提交成功')
  await phone.at('pages/quorlin/daily/workFlow_zq')
  // Only a picture was given, so the app itself supplies the content, the kind of work and the
  // mode. The plan exists without any approval.
  expect(await planOf('低压故障查找及处理')).toMatchObject({
    location: '云溪镇河口村1号台区',
    workCharacter: '05',
    electricMode: 'LIVE_WORKING',
    groupName: '配电二班',
  })
})

it('a plan whose answer got lost is not filed again after the app was killed, and can still be changed', async () => {
  await setClock()
  const phone = await signedIn('director')
  await beginPlan(phone, '10kV 东线 23 号杆', '更换绝缘子')
  await pick(phone, '工作性质', '检修施工')
  await pick(phone, '停电类型', '停电作业')
  await addMember(phone)
  // Nor can anybody tell whether it has arrived.
  await sendUnanswered(phone, /process_defines\/defineKey\/commands/, () => phone.tap('提交'))
  await phone.tap('工作台')
  await phone.tap('作业计划编制')
  await phone.sees('已恢复上次未提交的内容')
  // What was written since changes the plan that waits for its auditor.
  await type(phone, '请输入作业地点', '10kV 东线 24 号杆')
  // Whoever may no longer work since: it has arrived.
  const standing = /full_worker_persons\/personId/
  // Would stop a plan that is sent for the first time. Here the app must find out that the earlier
  // one has arrived before it lets this answer count.
  const barred = { person: { pool: 'FORBIDDEN' } }
  await phone.page.route(standing, route => route.fulfill({ json: barred }))
  await phone.tap('提交')
  await accept(phone, '此前已提交成功，之后修改的内容没有提交')
  await phone.page.unroute(standing)
  // The first tap only settled what had become of the lost answer. This one sends the changed
  // place.
  await phone.tap('提交')
  await phone.sees('提交成功')
  // Comparing with a list also checks its length: one command, now with pole 24, and none left
  // with 23.
  expect(await commandsFor('更换绝缘子')).toMatchObject([{ command: { location: '10kV 东线 24 号杆' } }])
})

it('a template whose answer got lost is not kept twice after the app was killed', async () => {
  await setClock()
  const phone = await signedIn('director')
  await beginPlan(phone, '10kV 东线 23 号杆', '更换绝缘子')
  await sendUnanswered(phone, /template\/add/, () => phone.tap('保存为模板'), /template/)
  await phone.tap('工作台')
  await phone.tap('作业计划编制')
  await phone.sees('已恢复上次未提交的内容')
  await phone.tap('保存为模板')
  await phone.sees('模板保存成功')
  const all = await state<{ templateData: { content: string } }[]>('templates')
  // The first attempt had been stored although its answer was lost. The second reports success
  // too, but must not add another.
  expect(all.filter(({ templateData }) => templateData.content === '更换绝缘子')).toHaveLength(1)
})

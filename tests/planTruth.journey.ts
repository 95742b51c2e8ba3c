import { expect, it } from 'vitest'
import { glance, photograph, state, useSandbox, type Phone } from './harness'
import { toldTruly } from './once'
import {
  card,
  changePlan,
  chooseInspector,
  inDialog,
  press,
  setClock,
  setRisk,
  signedIn,
  startAgain,
  type,
} from './steps'

useSandbox()

interface Command {
  command: { location: string }
  outcome?: string
}
const form = 'pages/quorlin/daily/dailyAddNew'
const content = '低压接户线消缺'
const plans = async () =>
  (await state<{ plans: { content: string; dailyRisks?: { proceduresIds: string[] }[] }[] }>('fieldwork'))
    .plans

const adjust = async (phone: Phone, work = content) => {
  await phone.page.locator('.card', { hasText: work }).getByText('作业调整').first().click()
  await phone.at(form)
}

async function addTicketPhoto(phone: Phone) {
  await phone.tap('票卡单')
  await phone.at('pages/quorlin/daily/workFlow_pkd')
  await photograph(phone, '票卡单', 1)
}

toldTruly([
  {
    name: 'a dangerous step is added to a plan',
    as: 'director',
    // Its days are as dangerous already as they will be.
    alike: startAgain,
    async open(phone) {
      await adjust(phone, '配电变压器增容改造')
      await phone.page.getByRole('button', { name: /风险工序\d条/ }).click()
      await phone.tap('添加')
      await phone.page
        .locator('.pick-row')
        .locator('visible=true')
        .last()
        .click({ position: { x: 20, y: 20 } })
      await phone.tap('确定')
      await phone.tap('确定')
      await phone.at(form)
    },
    send: phone => phone.tap('提交'),
    path: 'POST /quv-pla/plans/planId',
    says: '保存成功',
    count: async () => (await plans()).flatMap(({ dailyRisks = [] }) => dailyRisks).length,
    keeps: '风险工序3条',
  },
  {
    name: 'photos of a paper ticket, where a colleague has added his',
    as: 'member',
    async alike(phone) {
      const director = await signedIn('director')
      await addTicketPhoto(director)
      await director.tap('提交')
      await director.sees('提交成功')
      await startAgain(phone)
    },
    open: addTicketPhoto,
    send: phone => phone.tap('提交'),
    path: 'ticket/file/planId/_push',
    says: '提交成功',
    count: async () =>
      (await state<{ days: { workers: object[] }[] }>('fieldwork')).days
        .flatMap(({ workers }) => workers as { ticketAttachmentIds?: string[] }[])
        .flatMap(({ ticketAttachmentIds = [] }) => ticketAttachmentIds).length,
    keeps: '2 个',
  },
])

async function openAudit(): Promise<Phone> {
  const auditor = await signedIn('auditor')
  await auditor.tap('待办')
  const task = auditor.page.locator('.card', { hasText: '审核' }).locator('visible=true')
  await task.getByText('审核', { exact: true }).first().click()
  await auditor.at(form)
  return auditor
}

it('an auditor sees what a colleague has changed before he approves it', async () => {
  await setClock(0, { reset: true })
  const [first, second] = [await openAudit(), await openAudit()]
  await type(first, '请输入作业内容', '带电更换熔断器')
  await press(first, '保存')
  await first.sees('保存成功')
  await type(second, '请输入作业地点', '云溪镇东村')
  await press(second, '同意')
  await second.sees('作业内容、作业名称已有变更，请核对后再次点击同意')
  const valueOf = (field: string) => second.page.getByPlaceholder(field).inputValue()
  expect([await valueOf('请输入作业内容'), await valueOf('请输入作业地点')]).toEqual([
    '带电更换熔断器',
    '云溪镇东村',
  ])
  // What he has saved himself is no news.
  await press(second, '保存')
  await second.sees('保存成功')
  await press(second, '同意')
  await second.sees('审核成功')
})

it('an auditor who comes second reads who has decided, and keeps what he wrote', async () => {
  await setClock(0, { reset: true })
  const [first, second] = [await openAudit(), await openAudit()]
  await type(second, '请输入作业地点', '云溪镇东村')
  await press(first, '同意')
  await first.sees('审核成功')
  await press(second, '同意')
  await second.sees('已由他人处理')
  await press(second, '驳回')
  await type(second, '请输入审批意见...', '先停电')
  await second.tap('确定')
  await second.sees('已由他人处理')
  expect(await second.page.getByText('审核成功').count()).toBe(0)
  expect(await second.page.getByPlaceholder('请输入作业地点').inputValue()).toBe('云溪镇东村')
  expect((await state<Command[]>('workflow')).filter(each => each.command.location === '云溪镇东村')).toEqual(
    [],
  )
})

it('two people change one plan at work, and neither undoes what the other wrote', async () => {
  const open = async () => {
    const phone = await signedIn('director')
    await adjust(phone)
    await phone.page.getByRole('button', { name: '展开更多', expanded: true }).waitFor()
    return phone
  }
  const [first, second] = [await open(), await open()]
  await type(second, '请输入备注', '带好绝缘梯')
  await second.tap('提交')
  await second.sees('保存成功')
  await type(first, '请输入作业地点', '云溪镇东村')
  await first.tap('提交')
  await first.sees('保存成功')
  expect((await plans()).find(each => each.content === content)).toMatchObject({
    location: '云溪镇东村',
    remark: '带好绝缘梯',
  })
})

it('who finds a day less dangerous than somebody else has just said reads both levels', async () => {
  const phones = [await signedIn('director'), await signedIn('director')]
  for (const [at, phone] of phones.entries()) {
    await adjust(phone, '更换跌落式熔断器')
    await setRisk(phone, ['三级', '四级'][at]!)
  }
  await phones[0]!.tap('提交')
  await phones[0]!.sees('保存成功')
  await phones[1]!.tap('提交')
  await phones[1]!.sees('每日风险已有变更，请选择')
  await phones[1]!.tap('用现在的：三级')
  await phones[1]!.sees('保存成功')
})

it('two phones give a plan more people and days of rest, and undo nothing of each other', async () => {
  const phones = [await signedIn('director'), await signedIn('director')]
  const rests = '更换跌落式熔断器，装设接地线两组'
  for (const phone of phones) {
    await changePlan(phone, rests, '间断/恢复作业')
    await inDialog(phone).getByPlaceholder('请输入间断原因').fill('下雨')
  }
  for (const [at, phone] of phones.entries()) {
    await inDialog(phone).locator('.days button').nth(at).click()
    await press(phone, '确定')
    await phone.sees('操作成功')
    await startAgain(phone)
  }
  for (const phone of phones) {
    await card(phone, content).getByRole('button', { name: '人员变更' }).click()
    await phone.tap('选择成员')
    await phone.page.waitForTimeout(glance)
  }
  for (const [at, phone] of phones.entries()) {
    await inDialog(phone).getByText(['郑伟', '周明远'][at]!).click()
    await inDialog(phone).getByRole('button', { name: '确定' }).click()
    await phone.page.waitForTimeout(glance)
    // What was chosen outlives the app.
    await startAgain(phone)
    await card(phone, content).getByRole('button', { name: '人员变更' }).click()
    await press(phone, '提交')
    await phone.sees('人员调整更新成功')
  }
  const { days } = await state<{
    days: { content: string; state: string; workers: { personName: string }[] }[]
  }>('fieldwork')
  expect(days.filter(day => day.content === rests && day.state === 'PAUSED')).toHaveLength(2)
  const { workers } = days.find(day => day.content === content)!
  expect(workers.map(({ personName }) => personName)).toEqual(['林小川', '陈立', '郑伟', '周明远'])
})

it('two planners send somebody each to one day, and both are to come', async () => {
  const choose = async (name: string) => {
    const phone = await signedIn('supervisor')
    await chooseInspector(phone, '河口村 1 号台区', name)
    return phone
  }
  for (const phone of [await choose('程审之'), await choose('顾长河')]) {
    await press(phone, '确定')
    await phone.sees('操作成功')
  }
  const { inspections } = await state<{ inspections: { inspectors: { personName: string }[] }[] }>(
    'fieldwork',
  )
  const teams = inspections.map(({ inspectors }) => inspectors.map(({ personName }) => personName))
  expect(teams).toContainEqual(expect.arrayContaining(['程审之', '顾长河']))
})

import { beforeAll, beforeEach, expect, it } from 'vitest'
import { loadSettings } from '../keys'
import { findRoute, type Json } from '../server/routes'
import { createWorld, type World } from '../world'
import { fieldworkOf } from '../world/fieldwork'
import { commandsOf, type Row } from '../world/workflow'

const now = new Date(2026, 11, 22, 9).getTime()
let world: World

beforeAll(async () => {
  loadSettings()
  await Promise.all([import('./workflow'), import('./plans'), import('./todo'), import('./fieldwork')])
})
beforeEach(() => void (world = createWorld(now)))

const who = (account: string) => world.people.find(person => person.account === account)!
const ask = <T = Json>(account: string, path: string, query: Record<string, string>, body?: Json) => {
  const method = body ? 'POST' : 'GET'
  const call = { method, path, query, body: body ?? {}, headers: {}, person: who(account), world, now }
  return findRoute(method, path)!.answer(call) as T
}

const processes = '/quv-pla/commons/process_defines/defineKey'
/** The plan of level 3 that the world begins with: tomorrow and the day after. */
const form = (changes: Json = {}): Json => ({
  ...structuredClone(commandsOf(world).find(({ command }) => command.riskLevel === 3)!.command),
  ...changes,
})
function apply(changes?: Json): string {
  const defineKey = 'PLAN_PUBLISH'
  const { id: commandId } = ask<{ id: string }>('director', processes, { defineKey }, form(changes))
  ask('director', `${processes}/commands/commandId/_state/_committed`, { defineKey, commandId }, {})
  return commandId
}
const decide = (account: string, id: string, operation: number, msg = '') => {
  const taskIdList = [
    commandsOf(world)
      .find(command => command.id === id)!
      .steps.at(-1)!.taskId,
  ]
  return ask(
    account,
    '/common-activiti/activiti/task/operationTask',
    {},
    { taskIdList, operation, condition: { msg } },
  )
}
const todo = (account: string, list: string) =>
  ask<Row[]>(account, `/quv-app/2.0/todo/${list}/${who(account).userId}`, { size: '99' })
const inspectors = () =>
  ['2026-12-23', '2026-12-24'].map(inspectDate => ({
    personId: who('supervisor').id,
    name: '沈安',
    inspectDate,
  }))
const planWith = (content: string) => fieldworkOf(world).plans.find(plan => plan.content === content)
const daysOf = (id = '') => fieldworkOf(world).days.filter(day => day.parentId === id)

it('an approved plan becomes days that can be started and tasks for those who must be present', () => {
  const id = apply({ content: '换杆' })
  expect(todo('auditor', 'agent').map(task => task.id)).toContain(id)
  expect(() => decide('leader', id, 1)).toThrow('您不能处理该任务')
  expect(() => decide('auditor', id, 1)).toThrow('2026-12-23为高风险作业必须安排到岗到位人员')
  expect(planWith('换杆')).toBeUndefined()

  const commandId = { defineKey: 'PLAN_PUBLISH', commandId: id }
  expect(() => ask('worker5', `${processes}/commands/commandId`, commandId, {})).toThrow('您不能修改该申请')
  ask(
    'auditor',
    `${processes}/commands/commandId`,
    commandId,
    form({ content: '换杆', inspectors: inspectors() }),
  )
  decide('auditor', id, 1)
  const days = daysOf(planWith('换杆')?.id)
  expect(days).toMatchObject(
    ['20261223', '20261224'].map(period => ({ period, state: 'NOT_STARTED', dataIntegrity: true })),
  )
  const assigned = fieldworkOf(world).inspections.filter(each => days.some(day => day.id === each.planId))
  expect(assigned.map(each => [each.date, each.inspectors[0]?.personId])).toEqual(
    inspectors().map(each => [each.inspectDate, each.personId]),
  )
  expect(() => decide('auditor', id, 8)).toThrow('该任务已处理')
  expect(todo('auditor', 'finished').map(task => task.id)).toContain(id)
})

it('a rejected plan goes back to its author', () => {
  const id = apply({ content: '换杆' })
  decide('auditor', id, 8, '缺少围栏')
  expect(planWith('换杆')).toBeUndefined()
  expect(todo('director', 'rejected').map(task => task.id)).toContain(id)
  expect(todo('auditor', 'agent').map(task => task.id)).not.toContain(id)
})

it('a low-voltage repair waits for nobody', () => {
  apply({ content: '抢修', rushRepair: true, workCharacter: '05' })
  expect(daysOf(planWith('抢修')?.id)).toHaveLength(2)
})

it.each([
  [{ workers: [] }, '工作班成员不能为空'],
  [{ endTime: '2026-12-01 08:00:00' }, '结束时间必须晚于开始时间'],
  [{ directorId: 'nobody' }, '工作负责人不存在'],
  [{ tmopId: [] }, '三级及以上风险作业必须上传三措一案和勘察记录'],
])('refuses a plan with %o', (changes, message) => {
  expect(() => apply(changes)).toThrow(message)
})

it('only a change that makes a plan more dangerous waits for an auditor', () => {
  const plan = planWith('低压接户线消缺')!
  const change = (riskLevel: number, remark: string) =>
    ask(
      'director',
      '/quv-pla/plans/planId',
      { planId: plan.id },
      form({
        beginTime: plan.beginTime,
        endTime: plan.endTime,
        riskLevel,
        remark,
        dailyRisks: [{ effectiveTime: '2026-12-22 00:00:00', riskLevel }],
      }),
    )
  change(5, 'easier')
  expect(plan).toMatchObject({ riskLevel: 5, remark: 'easier' })
  change(2, 'harder')
  expect(plan.riskLevel).toBe(5)
  expect(() => change(5, 'again')).toThrow('该作业的变更正在审核')

  const waiting = commandsOf(world).find(each => each.command.planId === plan.id)!
  waiting.command.inspectors = [{ ...inspectors()[0], inspectDate: '2026-12-22' }]
  decide('auditor', waiting.id, 1)
  expect(plan).toMatchObject({ riskLevel: 2, remark: 'harder' })
  const [day] = daysOf(plan.id)
  expect(
    fieldworkOf(world)
      .inspections.filter(each => each.planId === day!.id)
      .at(-1),
  ).toMatchObject({
    date: '2026-12-22',
    inspectors: [{ personId: who('supervisor').id }],
  })
})

it('a refused action leaves every day of the plan as it was', () => {
  const plan = planWith('更换跌落式熔断器，装设接地线两组')!
  const states = () => daysOf(plan.id).map(day => day.state)
  const act = (account: string, action: string, body: Json) =>
    ask(account, `/quv-pla/plans/planId/${action}`, { planId: plan.id }, body)
  const pause = (...pausedData: string[]) => act('director', 'state/_pause', { pausedData })

  expect(() => act('worker5', 'state/_revoke', { reason: '下雨' })).toThrow('只有负责人或编制人')
  expect(() => pause('2026-12-23', '2026-12-24')).toThrow('最后一天不能间断')
  expect(states()).toEqual(['COMPLETED', 'NOT_STARTED', 'NOT_STARTED', 'NOT_STARTED'])
  pause('2026-12-23')
  expect(states()).toEqual(['COMPLETED', 'NOT_STARTED', 'PAUSED', 'NOT_STARTED'])
  pause()
  daysOf(plan.id)[2]!.state = 'WORKING'
  expect(() => act('director', 'state/_revoke', { reason: '下雨' })).toThrow('作业正在进行')
  expect(states()).toEqual(['COMPLETED', 'NOT_STARTED', 'WORKING', 'NOT_STARTED'])
  daysOf(plan.id)[2]!.state = 'COMPLETED'
  act('director', 'state/_revoke', { reason: '下雨' })
  expect(states()).toEqual(['COMPLETED', 'REVOKED', 'COMPLETED', 'REVOKED'])
  expect(() => pause()).toThrow('该作业已结束')
})

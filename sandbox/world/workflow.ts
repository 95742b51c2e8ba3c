import { formatDate } from '../../src/common/public/dates'
import type { World } from '.'
import type { Person } from './people'

export type Row = Record<string, unknown>

export interface Step {
  taskId: string
  activityId: string
  activityName: string
  /** Ids of who may decide. */
  deciders: string[]
  startTime: string
  endTime?: string
  operation?: string
  msg?: string
}

/** What somebody applied for, and how far it has come. */
export interface Command {
  id: string
  defineKey: string
  command: Row
  /** Texts that go with the codes and ids. */
  viewMap: Row
  createTime: string
  startedBy: string
  /** Empty until it is committed. */
  processInstanceId: string
  endTime?: string
  outcome?: '同意' | '拒绝' | '撤销'
  steps: Step[]
}

export const commandsOf = (world: World): Command[] => world.part('workflow', () => [] as Command[])

export const timeOf = (now: number): string => formatDate(new Date(now), 'yyyy-MM-dd HH:mm:ss')

export const byAccount = (world: World, account: string): Person =>
  world.people.find(person => person.account === account)!

let numbers = 0
export const newId = (kind: string): string => `${kind}${String(++numbers).padStart(32 - kind.length, '0')}`

export function draft(
  world: World,
  defineKey: string,
  command: Row,
  viewMap: Row,
  startedBy: string,
  now: number,
): Command {
  const made: Command = {
    id: newId('C'),
    defineKey,
    command,
    viewMap,
    createTime: timeOf(now),
    startedBy,
    processInstanceId: '',
    steps: [],
  }
  commandsOf(world).push(made)
  return made
}

/** By either of the ids that a person has. */
export const personBy = (world: World, id: string): Person | undefined =>
  world.people.find(person => person.id === id || person.userId === id)

/** Hands a command to those who decide. */
export function commit(
  command: Command,
  deciders: Person[],
  now: number,
  activityName = '作业计划审核',
): void {
  command.processInstanceId = newId('I')
  command.steps = [
    {
      taskId: newId('K'),
      activityId: 'userTask1',
      activityName: '提交申请',
      deciders: [command.startedBy],
      startTime: timeOf(now),
      endTime: timeOf(now),
      operation: '提交',
    },
    {
      taskId: newId('K'),
      activityId: 'userTask2',
      activityName,
      deciders: deciders.map(each => each.id),
      startTime: timeOf(now),
    },
  ]
}

export const openStep = (command: Command): Step | undefined => command.steps.find(step => !step.endTime)

export function end(command: Command, operation: Command['outcome'], now: number, msg = ''): void {
  const step = openStep(command)
  if (step) Object.assign(step, { endTime: timeOf(now), operation, msg })
  Object.assign(command, { endTime: timeOf(now), outcome: operation })
}

import { formatDate } from '../../src/common/public/dates'
import type { World } from '.'
import type { Person } from './people'

export type Row = Record<string, unknown>

interface Step {
  taskId: string
  activityId: string
  activityName: string
  /** Ids of who may decide. */
  deciders: string[]
  startTime: string
  endTime?: string
  operation?: string
  msg?: string
  /** What those who handle it have written down. */
  variables?: Row
}
/** A step that somebody decides about. */
export type Stage = Pick<Step, 'activityId' | 'activityName'>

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

const begin = (stage: Stage, deciders: string[], now: number): Step => ({
  taskId: newId('K'),
  ...stage,
  deciders,
  startTime: timeOf(now),
})

/** Hands a command to those who decide. */
export function commit(
  command: Command,
  deciders: Person[],
  now: number,
  first: Stage = { activityId: 'userTask2', activityName: '审核' },
): void {
  command.processInstanceId = newId('I')
  const applied = begin({ activityId: 'apply', activityName: '提交申请' }, [command.startedBy], now)
  command.steps = [
    { ...applied, endTime: timeOf(now), operation: '提交' },
    begin(
      first,
      deciders.map(each => each.id),
      now,
    ),
  ]
}

/** The open step is approved, and the next one waits for the same people. */
export function passOn(command: Command, next: Stage, now: number, msg = ''): void {
  const step = openStep(command)!
  Object.assign(step, { endTime: timeOf(now), operation: '同意', msg })
  command.steps.push(begin(next, step.deciders, now))
}

export const openStep = (command: Command): Step | undefined => command.steps.find(step => !step.endTime)

export function end(command: Command, operation: Command['outcome'], now: number, msg = ''): void {
  const step = openStep(command)
  if (step) Object.assign(step, { endTime: timeOf(now), operation, msg })
  Object.assign(command, { endTime: timeOf(now), outcome: operation })
}

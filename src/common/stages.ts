import { codeText, same, type CodeLike } from './code'
import { dealZqTime, formatDate, getIntervalDay } from './public/dates'
import { today } from '@/platform/clock'
import type { DailyPlan } from './records'

export type StageIndex = 0 | 1 | 2

export interface StageGroup {
  group: '0' | '1' | '2'
  title: string
  /** Upload kind. */
  kind: string
  /** Where the file ids of the director stand, on the server and in a submission. */
  list: string
  /** The same for a member of the team, when it differs. */
  memberList?: string
  must?: boolean
}

interface Stage {
  title: string
  director: '/state/_start' | '/state/_finish' | '/state/_complete'
  member: '/workers/_start' | '/workers/_finish' | '/workers/_complete'
  state: 'WORKING' | 'FINISHED' | 'COMPLETED'
  /** When the stage was done; empty before. */
  time: 'startTime' | 'finishTime' | 'completeTime'
  groups: StageGroup[]
}

const tones: Readonly<Record<string, 'busy' | 'warn' | 'good'>> = {
  WORKING: 'busy',
  FINISHED: 'busy',
  PAUSED: 'warn',
  SUSPEND: 'warn',
  COMPLETED: 'good',
}
/** How the state of a plan, or of one of its days, looks everywhere. */
export const toneOfWork = (state: CodeLike) => tones[codeText(state)]

/** The three stages of a day in the field, and the photos that prove them. */
export const stages: [Stage, Stage, Stage] = [
  {
    title: '开工',
    director: '/state/_start',
    member: '/workers/_start',
    state: 'WORKING',
    time: 'startTime',
    groups: [
      { group: '0', title: '票卡单', kind: 'PLAN_DAILY_TICKET', list: 'ticketAttachmentIds' },
      { group: '1', title: '班前会及安全交底', kind: 'PLAN_DAILY_PCM', list: 'pcmAttachmentIds' },
      { group: '2', title: '技改大修现场', kind: 'PLAN_DALY_REPAIR_WORKING', list: 'technicalWorkingIds' },
    ],
  },
  {
    title: '作业',
    director: '/state/_finish',
    member: '/workers/_finish',
    state: 'FINISHED',
    time: 'finishTime',
    groups: [
      { group: '0', title: '地线挂设', kind: 'PLAN_DAILY_GWH', list: 'gwhAttachmentIds' },
      {
        group: '1',
        title: '安全措施',
        kind: 'PLAN_DAILY_SM',
        list: 'smAttachmentIds',
        memberList: 'attachmentIds',
      },
    ],
  },
  {
    title: '收工',
    director: '/state/_complete',
    member: '/workers/_complete',
    state: 'COMPLETED',
    time: 'completeTime',
    groups: [
      { group: '0', title: '地线回收', kind: 'PLAN_DAILY_GWR', list: 'gwrAttachmentIds' },
      { group: '1', title: '班后会及工作总结', kind: 'PLAN_DAILY_ACM', list: 'acmAttachmentIds' },
      {
        group: '2',
        title: '技改大修现场',
        kind: 'PLAN_DALY_REPAIR_COMPLETED',
        list: 'technicalCompletedIds',
      },
    ],
  },
]

export const groupOf = (stage: Stage, group: CodeLike): StageGroup =>
  stage.groups.find(each => same(each.group, group)) ?? stage.groups.at(-1)!

/** File ids by the list that they belong to; every list of the stage is there. */
export function idsByList(
  stage: Stage,
  items: { fileId?: string; picture_group?: CodeLike }[],
  asMember: boolean,
): Record<string, string[]> {
  const listOf = (group: StageGroup) => (asMember && group.memberList) || group.list
  const names = stage.groups.flatMap(({ list, memberList = list }) => [list, memberList])
  const lists: Record<string, string[]> = Object.fromEntries(names.map(name => [name, []]))
  for (const item of items)
    if (item.fileId) lists[listOf(groupOf(stage, item.picture_group))]!.push(item.fileId)
  return lists
}

/** The lists of a server leave out what is empty: laid over an earlier record, they would bring back its photos. */
export const withoutPhotos = (day: DailyPlan): DailyPlan => ({
  ...day,
  ...Object.fromEntries(stages.flatMap(({ groups }) => groups.map(({ list }) => [list, undefined]))),
})

const reachedByState: Record<string, number> = { WORKING: 1, FINISHED: 2, COMPLETED: 3 }
const filesIn = (record: Record<string, unknown>, list: string): string[] => {
  const ids = record[list]
  return Array.isArray(ids) ? (ids as string[]) : []
}
const hasFiles = (day: DailyPlan, index: StageIndex) =>
  stages[index].groups.some(({ list }) => filesIn(day, list).length > 0)

/** How many stages lie behind the day. A suspended one tells by the photos that it has. */
export function stagesDone(day: DailyPlan): number {
  if (day.state === 'SUSPEND') return hasFiles(day, 1) ? 2 : hasFiles(day, 0) ? 1 : 0
  return reachedByState[day.state ?? ''] ?? 0
}

/** Nothing begins on another day. What was begun yesterday can still be ended: some work ends after midnight. */
export function isOver({ period, state }: DailyPlan, date = formatDate(today())): boolean {
  if (period === dealZqTime(date)) return false
  const isBegun = ['WORKING', 'FINISHED', 'SUSPEND'].includes(state ?? '')
  return !isBegun || period !== dealZqTime(getIntervalDay(-1, date))
}

export const holdsAll = (record: Record<string, unknown>, lists: Record<string, string[]>): boolean =>
  Object.entries(lists).every(([list, ids]) => ids.every(id => filesIn(record, list).includes(id)))

/** Whether a stage has arrived with its photos. The time of a stage does not tell: it may outlive a withdrawal. */
export const holdsStage = (day: DailyPlan, index: StageIndex, lists: Record<string, string[]>): boolean =>
  stagesDone(day) > index && holdsAll(day, lists)

/** Whether these are all photos that a record has in these lists: what was taken out is gone from it. */
export const holdsOnly = (record: Record<string, unknown>, lists: Record<string, string[]>): boolean =>
  Object.entries(lists).every(([list, ids]) => {
    const there = filesIn(record, list)
    return there.length === ids.length && ids.every(id => there.includes(id))
  })

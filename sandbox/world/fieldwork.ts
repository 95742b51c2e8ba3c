import { getDateWithPeriod } from '../../src/common/public/dates'
import type { DailyState } from '../../src/common/records'
import { refuse } from '../server/routes'
import type { World } from '.'
import { makeFieldwork } from './seedFieldwork'
import type { Row } from './workflow'

/** A work plan of several days; its days are records of their own. */
export interface WholePlan extends Row {
  id: string
  periodType: 'WHOLE'
  state: string
  directorId: string
  beginTime: string
  endTime: string
  workers: { personId: string; personName: string }[]
}
export interface Day extends Row {
  id: string
  parentId: string
  periodType: 'DAILY'
  state: DailyState
  /** "yyyyMMdd" */
  period: string
  directorId: string
  dataIntegrity: boolean
  /** Each member's own files. */
  workers: (Row & { personId: string; personName: string })[]
}
export interface Inspection extends Row {
  id: string
  state: 'NOT_STARTED' | 'COMPLETED'
  planId?: string
  /** "yyyy-MM-dd" */
  date: string
  inspectors: { personId: string; personName: string }[]
}
export interface SupervisionPlan extends Row {
  id: string
  leaderCadreId: string
  supervisionType: '01' | '02'
  supervisionDate: string
}
export interface SupervisionRecord extends Row {
  id: string
  supervisionId?: string
  /** 2 waits, 1 is filed. */
  state: 1 | 2
}

export interface Fieldwork {
  plans: WholePlan[]
  days: Day[]
  inspections: Inspection[]
  supervisions: SupervisionPlan[]
  records: SupervisionRecord[]
}

export const fieldworkOf = (world: World): Fieldwork => world.part('fieldwork', () => makeFieldwork(world))

/** The whole plan behind an id of itself or of one of its days. */
export function wholeOf(world: World, id = ''): WholePlan {
  const { plans, days } = fieldworkOf(world)
  const wholeId = days.find(day => day.id === id)?.parentId ?? id
  return plans.find(plan => plan.id === wholeId) ?? refuse(404, '作业计划不存在')
}

export const daysOf = (world: World, whole: WholePlan): Day[] =>
  fieldworkOf(world)
    .days.filter(day => day.parentId === whole.id)
    .sort((a, b) => a.period.localeCompare(b.period))

/** Nothing more can happen to a plan that was finished or cancelled. */
export const isOver = ({ state }: WholePlan): boolean => ['COMPLETED', 'REVOKED'].includes(state)

/** The record without the members that the server gives as lists of their own: its team, and the risk of its days. */
export const withoutWorkers = <T extends { workers: unknown; dailyRisk?: unknown }>({
  workers: _,
  dailyRisk: __,
  ...record
}: T) => record

export const dateOf = ({ period }: Day): string => getDateWithPeriod(period)

/** Everybody on site, the director among them, and how the company calls a team of that size. */
export const teamOf = ({ directorId, workers }: WholePlan | Day): number =>
  new Set([directorId, ...workers.map(({ personId }) => personId)]).size
export const sizeOf = (plan: WholePlan | Day): string =>
  teamOf(plan) >= 10 ? 'WCT10' : teamOf(plan) >= 3 ? 'WCT3' : 'WCT1'

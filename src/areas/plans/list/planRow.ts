import type { DeviceRow } from '@/areas/devices/wearables'
import { getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import type { PlanCamera } from '@/common/businessServiceZQ/equipment'
import { getNewBtnTitle, wholeIdOf } from '@/common/businessServiceZQ/plans'
import { setCurrentRisk, type PlanQueryItem } from '@/common/businessServiceZQ/queries'
import { same } from '@/common/code'
import { dealZqTime, formatDate, getAfterDate, getIntervalDay } from '@/common/public/dates'
import { uniqueArrByKey } from '@/common/public/lists'
import { riskLevelText } from '@/common/public/text'
import type { DailyPlan, Plan } from '@/common/records'
import { personInfo } from '@/common/session'
import { isOver } from '@/common/stages'
import type { DayStep } from '@/components/steps/DaySteps.vue'
import { today } from '@/platform/clock'

/** From which day a list looks at its plans. */
export interface PlanView {
  /** "yyyyMMdd" */
  day: string
  /** Cancelled days are shown like any other. */
  withCancelled?: boolean
}

/** A plan of several days, seen from one of them. */
export interface PlanRow extends DeviceRow {
  /** Of the whole plan. */
  id: string
  /** As the server found it: the whole plan, or the day that was asked for. */
  plan: DeviceRow['plan']
  /** The day that the card speaks of, and whether it is the one that was asked for. */
  day?: DailyPlan
  isSelected: boolean
  isToday: boolean
  isTomorrow: boolean
  isDirector: boolean
  btnTitle: string
  risk: string
  dayRisk: string
  /** Of the day, or of the plan when it has no such day. */
  state: string
  planState: string
  workers: string
  ticketNos: string
  cameras: PlanCamera[]
  steps: DayStep[]
  active: number
}

const stepTypes: Record<string, number> = { NOT_STARTED: 0, COMPLETED: 2, PAUSED: 3, REVOKED: 3 }
const monthDay = (period: string) => `${period.slice(4, 6)}-${period.slice(6, 8)}`

/** The days that there are, then those to come that the server has not made yet: a week more at most. */
function daySteps(
  plan: Plan,
  days: DailyPlan[],
  withCancelled: boolean,
): { steps: DayStep[]; active: number } {
  const now = dealZqTime(formatDate(today()))
  const made = days
    .filter(day => withCancelled || day.state !== 'REVOKED')
    .map(day => ({ period: day.period ?? '', type: stepTypes[day.state ?? ''] ?? 1 }))
  const known = new Set(days.map(day => day.period))
  const last = dealZqTime((plan.endTime ?? '').slice(0, 10))
  const begin = (plan.beginTime ?? '').slice(0, 10)
  const first = begin > formatDate(today()) ? begin : undefined
  const toCome = Array.from({ length: 8 }, (_, offset) => dealZqTime(getIntervalDay(offset, first)))
    .filter(period => period <= last && !known.has(period))
    .map(period => ({ period, type: 0 }))
  const all = uniqueArrByKey([...made, ...toCome], 'period').sort((a, b) => a.period.localeCompare(b.period))
  return {
    steps: all.map(({ period, type }) => ({ title: monthDay(period), type })),
    active: all.filter(({ period }) => period < now).length,
  }
}

const stateOf = ({ state }: Plan): string =>
  getZQGloPlaDicTitle('WholePlanState', state) || getZQGloPlaDicTitle('DailyAllPlanState', state)

export function planRow(item: PlanQueryItem, { day: selected, withCancelled = false }: PlanView): PlanRow {
  const { plan, dailyPlans = [], workers = [], dailyRisks } = item
  const ofDay = dailyPlans.filter(day => day.period === selected)
  const chosen = withCancelled ? ofDay.at(-1) : (ofDay.find(day => day.state !== 'REVOKED') ?? ofDay[0])
  const day = chosen ?? dailyPlans.at(-1)
  const isToday = !!chosen && selected === dealZqTime(formatDate(today()))
  const team = [...workers.map(worker => worker.personId), plan.directorId]
  return {
    id: wholeIdOf(plan),
    plan,
    day,
    isSelected: !!chosen,
    isToday,
    isTomorrow: !!chosen && selected === dealZqTime(getAfterDate(1)),
    isDirector: same(plan.directorId, personInfo()?.id),
    btnTitle: chosen && !isOver(chosen) ? getNewBtnTitle(chosen.state, team, chosen.dataSource) : '查看',
    risk: riskLevelText(plan.riskLevel),
    dayRisk: (chosen && setCurrentRisk(dailyRisks, chosen.period).currentRiskLevel) ?? '',
    state: chosen ? getZQGloPlaDicTitle('DailyAllPlanState', chosen.state) : stateOf(plan),
    planState: stateOf(plan),
    workers: workers.map(worker => worker.personName).join('、') || '无',
    ticketNos: ((item.ticketNos as string[] | undefined) ?? []).join('、') || '无',
    cameras: (item.cameras as PlanCamera[] | undefined) ?? [],
    ...daySteps(plan, dailyPlans, withCancelled),
  }
}

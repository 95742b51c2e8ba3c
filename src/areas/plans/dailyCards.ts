/*
 * Builds the cards for the person's own daily plans of today and tomorrow, from what the phone
 * keeps or from the server. Both ways end in cardsOf, which drops paused and revoked plans and
 * adds the derived texts. Offline, loadDailyCards answers with keptCards; online it posts a query
 * and passes each plan through withQueue before the cards are made.
 */
import { getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import { getBtnTitle } from '@/common/businessServiceZQ/plans'
import type { Code } from '@/common/code'
import { post, type Options } from '@/common/httpServiceZQ'
import { getNetStateIsOffline_sync } from '@/common/locationSaveHelper/network'
import { keptDays, withQueue } from '@/common/businessServiceZQ/queuedDay'
import { dealZqTime, formatDate, getAfterDate } from '@/common/public/dates'
import { riskLevelText } from '@/common/public/text'
import type { DailyPlan } from '@/common/records'
import { done, listOf, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { today } from '@/platform/clock'

/** A day of the person's own work, as the home tab shows it. */
export interface DailyCard extends DailyPlan {
  parentState?: string
  dayRiskLevel?: Code
  proceduresRiskLevel?: Code
  wholeRiskLevel: string
  currentRiskLevel: string
  proceduresRisk: string
  dataSourceText: string
  /** 0 today, 1 tomorrow */
  dayIndex: 0 | 1
  btnTitle: string
}

/**
 * The derived fields follow the spread, so they replace those a plan already carries. Every period
 * other than today's gives dayIndex 1, so only plans of today and tomorrow belong in here.
 */
const cardOf = (plan: DailyPlan & Partial<DailyCard>): DailyCard => ({
  ...plan,
  wholeRiskLevel: riskLevelText(plan.riskLevel),
  currentRiskLevel: riskLevelText(plan.dayRiskLevel),
  proceduresRisk: getZQGloPlaDicTitle('ProceduresRiskLevel', plan.proceduresRiskLevel),
  dataSourceText: getZQGloPlaDicTitle('PlanDataSource', plan.dataSource),
  dayIndex: plan.period === dealZqTime(formatDate(today())) ? 0 : 1,
  btnTitle: getBtnTitle(plan.state, plan.dataSource),
})

const cardsOf = (plans: DailyPlan[]) =>
  plans.filter(({ state }) => state !== 'PAUSED' && state !== 'REVOKED').map(cardOf)

/** The person's work of today and tomorrow, as the phone keeps it. */
export function keptCards(): DailyCard[] {
  // Periods are compared in the form dealZqTime gives, so both days have to go through it first.
  const days = [formatDate(today()), getAfterDate(1)].map(dealZqTime)
  return cardsOf(keptDays().filter(plan => days.includes(plan.period ?? '')))
}

export async function loadDailyCards(options?: Options): Promise<Result<DailyCard[]>> {
  if (getNetStateIsOffline_sync()) return done(keptCards())
  const path = '/quv-pla/persons/plans'
  // The query takes the plain dates, without dealZqTime.
  const asked = { dateList: [formatDate(today()), getAfterDate(1)], personId: personInfo()?.id }
  const reply = listOf(await post<DailyPlan[] | null>(path, asked, options))
  // A failed reply is handed on as it is; the kept cards stand in only when the phone is offline.
  return reply.success ? done(cardsOf(reply.data.map(withQueue))) : reply
}

/** Work under way leaves a track. */
export const isTracked = (plan: DailyPlan): boolean =>
  !['NOT_STARTED', 'PAUSED', 'REVOKED', 'COMPLETED'].includes(plan.state ?? '')

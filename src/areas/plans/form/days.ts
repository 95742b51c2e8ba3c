import type { DailyRisk as StoredDay } from '@/common/businessServiceZQ/queries'
import { addDays, formatDate, parseDate } from '@/common/public/dates'
import type { DailyRisk, Inspector } from './record'

const isHighRisk = (level: number): boolean => level <= 3

/** A plan is as dangerous as its most dangerous day; 1 is the highest level. */
export const levelOf = (days: DailyRisk[]): number | undefined =>
  days.length ? Math.min(...days.map(day => Number(day.riskLevel))) : undefined

const dayOf = (date: Date, level: number): DailyRisk => ({
  effectiveTime: formatDate(date),
  effectiveTimes: formatDate(date),
  effectiveTimeStr: formatDate(date, 'yyyy年MM月dd日'),
  riskLevel: level,
  proceduresIds: [],
  isHighRisk: isHighRisk(level),
})

/** One entry for each date from begin to end; dates that are known keep what was set for them. */
export function dayList(begin: string, end: string, known: DailyRisk[], level: number): DailyRisk[] {
  const days: DailyRisk[] = []
  const last = end.slice(0, 10)
  for (let date = parseDate(begin.slice(0, 10)); formatDate(date) <= last; date = addDays(date, 1)) {
    const fresh = dayOf(date, level)
    const former = known.find(day => day.effectiveTime === fresh.effectiveTime)
    days.push(former ? { ...fresh, ...former } : fresh)
  }
  return days
}

/** Days as the servers send them; a day without a level has that of the plan. */
export const storedDays = (days: Partial<StoredDay>[], planLevel = 5): DailyRisk[] =>
  days
    .map(day => {
      const riskLevel = Number(day.riskLevel) || planLevel
      return {
        ...day,
        effectiveTime: String(day.effectiveTime ?? '').slice(0, 10),
        riskLevel,
        proceduresIds: day.proceduresIds ?? [],
        isHighRisk: isHighRisk(riskLevel) || !!day.isHighRisk,
      }
    })
    .sort((a, b) => a.effectiveTime.localeCompare(b.effectiveTime))

export const withLevel = (day: DailyRisk, riskLevel: number): DailyRisk => ({
  ...day,
  riskLevel,
  isHighRisk: isHighRisk(riskLevel),
})

interface InspectorDay {
  inspectDate: string
  inspectors: Inspector[]
}

/** Who must be present, for each day of the plan and any other day that somebody was named for. */
export function inspectorDays(days: DailyRisk[], inspectors: Inspector[]): InspectorDay[] {
  const dates = new Set([...days.map(day => day.effectiveTime), ...inspectors.map(each => each.inspectDate)])
  return [...dates].sort().map(inspectDate => ({
    inspectDate,
    inspectors: inspectors.filter(each => each.inspectDate === inspectDate),
  }))
}

/** The first day still to come that is dangerous and has nobody who must be present. */
export const unattendedDay = (days: DailyRisk[], inspectors: Inspector[], today: string) =>
  days.find(
    day =>
      day.effectiveTime >= today &&
      isHighRisk(day.riskLevel) &&
      !inspectors.some(each => each.inspectDate === day.effectiveTime),
  )

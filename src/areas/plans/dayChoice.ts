/*
 * Describes how daily plans are shown and filtered when one of them is to be chosen: the head and
 * fields of a row, the filter fields, the values they start with and the query made from them. The
 * keys of the filter fields are the names under which firstConditions presets values and dayQuery
 * reads them.
 */
import { getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import { dealZqTime, formatDate, getBeforeDate, timeSpan } from '@/common/public/dates'
import type { DailyPlan } from '@/common/records'
import { personInfo } from '@/common/session'
import type { CardHead, Field } from '@/components/card/fields'
import { codes, filterFields, toQuery, type FilterField, type FilterValues } from '@/components/filter/fields'
import { today } from '@/platform/clock'

/** A day of a plan, as one is chosen that was inspected or visited. */
export interface DayRow {
  plan: DailyPlan
  todayState?: string
}

export const dayHead: CardHead<DayRow> = {
  title: ({ plan }) => plan.content,
  where: ({ plan }) => [plan.location],
  risk: ({ plan }) => plan.riskLevel,
  state: ({ plan }) => ({ text: getZQGloPlaDicTitle('DailyAllPlanState', plan.state) }),
}
export const dayFields: Field<DayRow>[] = [
  { label: '时间', value: ({ plan }) => timeSpan(plan) },
  { label: '班组', key: 'plan.groupName' },
  {
    label: '负责人',
    people: ({ plan: { directorId, directorName } }) => [{ id: directorId, name: directorName }],
  },
]

/**
 * The index of a name is its number of days back, so the order of the names matters. On 2026-12-22
 * the second entry has the value 2026-12-21 and reads 昨天(12-21), as slice(5) cuts off the year.
 * The array is new on each call, so dayConditions may reverse it in place.
 */
const recentDays = () =>
  ['今天', '昨天', '前天'].map((name, days) => {
    const value = getBeforeDate(days)
    return { name: `${name}(${value.slice(5)})`, value }
  })
const scopes = [
  { name: '本单位(部门)', value: '1' },
  { name: '跨单位(部门)', value: '2' },
]
export const dayScope: FilterField = {
  kind: 'choice',
  label: '范围',
  key: 'groupMode',
  always: true,
  choices: () => scopes,
}
/** A visit is recorded within three days, an inspection can belong to any day. */
export const dayConditions = (isRecent: boolean): FilterField[] => [
  isRecent
    ? { kind: 'choice', label: '日期', key: 'period', choices: () => recentDays().reverse() }
    : { kind: 'date', label: '日期', key: 'period' },
  { kind: 'text', label: '工作负责人', key: 'directorName' },
  { kind: 'text', label: '作业地点', key: 'location' },
  { kind: 'text', label: '作业内容', key: 'content' },
  filterFields.riskLevels,
  filterFields.specialities,
  codes('执行状态', 'states', 'DailyAllPlanState'),
  dayScope,
]
/**
 * A function, so that the date is the one of the call and not of the moment the module was loaded.
 */
export const firstConditions = (): FilterValues => ({ period: formatDate(today()), groupMode: '1' })

/**
 * Values from toQuery come last and win over the two members above them.
 */
export const dayQuery = (values: FilterValues): Record<string, unknown> => ({
  periodType: 'DAILY',
  groupId: personInfo()?.unitId,
  ...toQuery(values, { period: day => ({ period: dealZqTime(day) }) }),
})

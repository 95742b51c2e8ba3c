/*
 * Offers the sites at which work is planned on a given day, so that a leader can choose one to
 * visit. `getSites` fetches the plans, reduces each to the part for that day and adds the day
 * itself; the fields and conditions below show and filter the result.
 */
import { findPlans } from '@/areas/plans/findPlans'
import { dayHead, dayScope, type DayRow } from '@/areas/plans/dayChoice'
import { dealZqTime, timeSpan } from '@/common/public/dates'
import type { DailyPlan } from '@/common/records'
import { done, type Result } from '@/common/result'
import type { Field } from '@/components/card/fields'
import { codes, filterFields, toQuery, type FilterField, type FilterValues } from '@/components/filter/fields'
import { eachRow, type Next, type Rows } from '@/composables/usePagedList'

/** A site to visit, and on which day. */
export interface Site extends DayRow {
  supervisionDate: string
}

export async function getSites(day: string, next: Next, values: FilterValues): Promise<Result<Rows<Site>>> {
  // The same value narrows the request and picks the matching daily plan out of a 'WHOLE' one.
  // Where none matches, the whole plan itself is offered.
  const period = dealZqTime(day)
  const reply = await findPlans(next, {
    ...toQuery(values, { groupName: false }),
    periodType: 'DAILY',
    period,
  })
  if (!reply.success) return reply
  // A visit belongs to a day, also where the server names the plan of several days.
  const rows = eachRow(reply.data.rows, ({ plan, dailyPlans }) => ({
    plan:
      (plan.periodType === 'WHOLE' && dailyPlans?.find(each => each.period === period)) ||
      (plan as DailyPlan),
    supervisionDate: day,
  }))
  // Only the rows are replaced; everything else in the page's data is kept. An unreadable row
  // stays in its place as undefined.
  return done({ ...reply.data, rows })
}

export const siteHead = dayHead
export const siteFields: Field<Site>[] = [
  { label: '时间', value: ({ plan }) => timeSpan(plan) },
  { label: '专业', key: 'plan.speciality', dict: 'Speciality' },
  { label: '作业类型', key: 'plan.workType', dict: 'WorkType' },
  { label: '工作性质', key: 'plan.workCharacter', dict: 'WorkCharacter' },
]
export const siteConditions: FilterField[] = [
  filterFields.organisation,
  dayScope,
  filterFields.riskLevels,
  filterFields.specialities,
  codes('作业类型', 'workType', 'WorkType'),
  codes('工作性质', 'workCharacter', 'WorkCharacter', false),
  codes('状态', 'states', 'DailyAllPlanState'),
  { kind: 'text', label: '作业内容', key: 'content' },
]

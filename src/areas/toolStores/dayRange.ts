import { getIntervalDay } from '@/common/public/dates'
import type { FilterField } from '@/components/filter/fields'

/** Two days, of which the first lies before the last. The last is offered once there is a first: until then it is today. */
export const dayRange = (from = 'startTime', until = 'endTime'): FilterField[] => [
  {
    kind: 'date',
    label: '开始时间',
    key: from,
    before: '从',
    limits: values => ({ until: getIntervalDay(-1, values[until]) }),
    linked: { keys: [], change: values => (values[from] ? {} : { [until]: '' }) },
  },
  {
    kind: 'date',
    label: '结束时间',
    key: until,
    before: '到',
    when: values => !!values[from],
    limits: values => ({ from: getIntervalDay(1, values[from]) }),
  },
]

/** Both days, or neither. */
export const daysIn = (
  values: Record<string, string | undefined>,
  from = 'startTime',
  until = 'endTime',
): Record<string, string> =>
  values[from] ? { [from]: values[from], [until]: values[until] || getIntervalDay(0) } : {}

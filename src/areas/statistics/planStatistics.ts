import { dayConditions } from '@/areas/plans/list/dayConditions'
import { get } from '@/common/httpServiceZQ'
import { formatDate, getIntervalDay } from '@/common/public/dates'
import type { StatisticsRow } from '@/common/public/pivots'
import {
  filterFields,
  fixed,
  moreConditions,
  pairs,
  type FilterField,
  type FilterValues,
} from '@/components/filter/fields'
import { today } from '@/platform/clock'
import type { Unit } from './ModelCounts.vue'

// What the statistics of work plans have in common.

/** The day that the home tab counts: 0 today, 1 yesterday, 2 tomorrow. */
const days: Record<string, { word: string; shift: number }> = {
  0: { word: '今日', shift: 0 },
  1: { word: '昨日', shift: -1 },
  2: { word: '明日', shift: 1 },
}
export const countedDay = (index = '0'): { word: string; date: () => string } => {
  const { word, shift } = days[index] ?? days[0]!
  return { word, date: () => getIntervalDay(shift) }
}

/** Every state in which a plan takes place. */
export const takingPlace = 'SUSPEND~NOT_STARTED~WORKING~FINISHED~COMPLETED'

/** The rows of a model of the statistics service, and their totals. `above` asks for what lies below an organisation. */
export const getGroupRows = (name: string, query: Record<string, unknown>, above?: { id: string }) =>
  get<{ rows?: StatisticsRow[]; summaryRow?: StatisticsRow } | undefined>(
    '/quv-sl/sl/name/group_model/data',
    { name, ...query, $ROOT_GROUP_ID: above?.id },
  )

/** The conditions of a list of daily plans. Who comes from the ground wires can choose among them, too. */
export const dailyPlanConditions = ({ groundwireMode }: FilterValues = {}): FilterField[] => [
  ...dayConditions,
  ...(groundwireMode ? [filterFields.groundwire] : []),
  filterFields.unit,
  filterFields.ownTeam,
  filterFields.mine,
  filterFields.director,
  filterFields.location,
  filterFields.content,
  { kind: 'date', label: '时间', key: 'beginDate' },
  moreConditions(filterFields.produceDevice, filterFields.dataSources, filterFields.deviceSet),
]

// --- conditions of the service itself --------------------------------------------------------------------------------

/** Codes are joined by "," in a filter, and by "~" in what the service is asked. */
export const inModel = (codes: string | undefined): string | undefined => codes?.replaceAll(',', '~')

export const oneDay = (day = formatDate(today())): FilterValues => ({ beginDate: day, endDate: day })
export const period: FilterField[] = [
  { ...filterFields.beginDate, before: '从' },
  { ...filterFields.endDate, before: '到' },
]
/** The days of a filter; one that has no end or no beginning means a single day. */
export const daysIn = ({ beginDate, endDate }: FilterValues): string | undefined =>
  beginDate || endDate ? `${beginDate || endDate!}~${endDate || beginDate!}` : undefined

export const yesOrNo = (label: string, key: string): FilterField =>
  fixed(label, key, pairs('是=true 否=false'))

/** An organisation, as the service's own lists take it. */
export const rootOf = ({ groupId, groupName }: Unit): FilterValues => ({
  ROOT_GROUP_ID: groupId,
  ROOT_GROUP_NAME: groupName,
})

/** As the company tells shares: two decimals, but all of them, or none of none, is a plain 100. */
export const share = (part = 0, whole = 0): string =>
  part === whole ? '100%' : `${((part / whole) * 100).toFixed(2)}%`

import { dayConditions } from '@/areas/plans/list/dayConditions'
import { get } from '@/common/httpServiceZQ'
import { getIntervalDay } from '@/common/public/dates'
import type { StatisticsRow } from '@/common/public/pivots'
import { filterFields, moreConditions, type FilterField } from '@/components/filter/fields'

// What the statistics of work plans have in common.

/** The day that the home tab counts: 0 today, 1 yesterday, 2 tomorrow. */
const days: Record<string, { word: string; shift: number }> = {
  0: { word: '今日', shift: 0 },
  1: { word: '昨日', shift: -1 },
  2: { word: '明日', shift: 1 },
}
export const countedDay = (index = '0'): { word: string; date: string } => {
  const { word, shift } = days[index] ?? days[0]!
  return { word, date: getIntervalDay(shift) }
}

/** Every state in which a plan takes place. */
export const takingPlace = 'SUSPEND~NOT_STARTED~WORKING~FINISHED~COMPLETED'

/** The rows of a model of the statistics service, and their totals. `above` asks for what lies below an organisation. */
export const getGroupRows = (name: string, query: Record<string, unknown>, above?: { id: string }) =>
  get<{ rows?: StatisticsRow[]; summaryRow?: StatisticsRow } | undefined>(
    '/quv-sl/sl/name/group_model/data',
    { name, ...query, $ROOT_GROUP_ID: above?.id },
  )

/** The conditions of a list of daily plans. */
export const dailyPlanConditions: FilterField[] = [
  ...dayConditions,
  filterFields.unit,
  filterFields.ownTeam,
  filterFields.mine,
  filterFields.director,
  filterFields.location,
  filterFields.content,
  { kind: 'date', label: '时间', key: 'beginDate' },
  moreConditions(
    filterFields.produceDevice,
    filterFields.dataSources,
    filterFields.deviceSet,
    filterFields.highRisk,
  ),
]

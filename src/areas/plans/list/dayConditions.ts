/*
 * Holds the filter conditions shared by lists of daily plans, and the rules by which their values
 * enter a query.
 */
import { dealZqTime, getAfterDate } from '@/common/public/dates'
import { filterFields, type FilterField, type QueryRule } from '@/components/filter/fields'

/** What every list of daily plans can be narrowed to first. */
export const dayConditions: FilterField[] = [
  filterFields.singleDay,
  filterFields.specialities,
  filterFields.riskLevels,
  filterFields.planState,
  filterFields.camera,
  filterFields.powerCut,
  filterFields.voltage,
  filterFields.teamCount,
  filterFields.organisation,
]

/** How they travel. */
export const dayRules: Record<string, QueryRule> = {
  // Tomorrow is worked out at each call, not on loading. On 2026-12-22, choosing 2026-12-23 gives
  // period 20261223 with tomQuery "tomPlan"; other days leave tomQuery undefined.
  beginDate: day => ({
    period: dealZqTime(day),
    tomQuery: day === getAfterDate(1) ? 'tomPlan' : undefined,
  }),
  planState: 'states',
  power_Cut: 'electricMode',
  voltage_Level: 'voltages',
  teamCount: 'workerCountTypes',
  deviceSetMode: 'queryName',
  directorName: false,
  groupName: false,
}

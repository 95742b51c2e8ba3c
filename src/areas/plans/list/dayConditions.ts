import { filterFields, type FilterField } from '@/components/filter/fields'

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

import type { World } from '.'
import type { Json } from '../server/routes'
import { personDictionaries, planDictionaries } from './dictionaries'
import type { Day } from './fieldwork'

const entriesOf = (table: string) => planDictionaries[table] ?? personDictionaries[table]
export const wordOf = (table: string, value: unknown): string =>
  entriesOf(table)?.find(entry => entry.value === String(value))?.name ?? String(value ?? '')

export const teamSize = (day: Day): string => {
  const count = day.workers.length + 1
  return count >= 10 ? 'WCT10' : count >= 3 ? 'WCT3' : 'WCT1'
}
const sizes: Record<string, string> = { WCT10: '10人及以上', WCT3: '3-9人', WCT1: '1-2人' }

/** The code and the word of each field by which days are counted. */
const fields: Record<string, (day: Day) => [code: unknown, word: string]> = {
  RISK_LEVEL: ({ riskLevel }) => [riskLevel, wordOf('RiskLevel', riskLevel)],
  SPECIALITY: ({ speciality }) => [speciality, wordOf('Speciality', speciality)],
  VOLTAGE: ({ voltage }) => [voltage, wordOf('Voltage', voltage)],
  ELECTRIC_MODE: ({ electricMode }) => [electricMode, wordOf('WorkElectricMode', electricMode)],
  STATE: ({ state }) => [state, wordOf('DailyAllPlanState', state)],
  WORKER_COUNT_TYPE: day => [teamSize(day), sizes[teamSize(day)]!],
}

/** One row for each organisation below another, and for each combination of the other fields. */
export function rowsBelow(world: World, days: Day[], above: string, groups: string): Json[] {
  const names = groups.split(',').filter(name => fields[name])
  return world.organisations
    .filter(({ parentId }) => parentId === above)
    .flatMap(({ id, name, path }) => {
      const rows = new Map<string, Json & { COUNT: number }>()
      for (const day of days.filter(({ groupPath }) => String(groupPath ?? '').startsWith(path))) {
        const found = names.map(field => [field, ...fields[field]!(day)] as const)
        const key = JSON.stringify(found)
        const row = rows.get(key) ?? {
          ROOT_GROUP_ID: name,
          ...Object.fromEntries(found.map(([field, , word]) => [field, word])),
          '@keys': { ROOT_GROUP_ID: id, ...Object.fromEntries(found.map(([field, code]) => [field, code])) },
          '@hasChildren': world.organisations.some(({ parentId }) => parentId === id),
          COUNT: 0,
          WORKER_COUNT: 0,
        }
        rows.set(key, {
          ...row,
          COUNT: row.COUNT + 1,
          WORKER_COUNT: Number(row.WORKER_COUNT) + day.workers.length + 1,
        })
      }
      return [...rows.values()]
    })
}

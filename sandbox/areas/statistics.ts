import { addDays, formatDate } from '../../src/common/public/dates'
import { refuse, route, type Call, type Json } from '../server/routes'
import { strict } from '../server/strict'

/** What the statistics service counts under one name. The area whose pages show the figures brings it. */
interface Model<R> {
  records: (call: Call) => R[]
  /** The organisations above a record, as a path of ids. */
  place: (record: R) => string
  /** By what records are counted and chosen: each with its code and the word for it. */
  fields: Record<string, (record: R) => [code: unknown, word: string]>
  /** The condition that names days, and a record's day as "yyyyMMdd". */
  time: [condition: string, day: (record: R) => string]
  measures: Record<string, (records: R[]) => number | string>
}
const models = new Map<string, Model<unknown>>()

export function addModel<R>(name: string, model: Model<R>): void {
  if (models.has(name)) throw new Error(`the statistics of ${name} are there already`)
  models.set(name, model as Model<unknown>)
}

const words: Record<string, number> = { '@yesterday': -1, '@today': 0, '@tomorrow': 1 }

/** First and last day of "2026-01-05~2026-01-06", or of a word for a day. */
function daysIn(asked: string, now: number): [first: string, last: string] {
  const shift = words[asked]
  const text = shift === undefined ? asked : formatDate(addDays(new Date(now), shift))
  const [first = '', last = first] = text.split('~').map(day => day.trim().replaceAll('-', '').slice(0, 8))
  return [first, last]
}

function groupBy<R>(records: R[], keyOf: (record: R) => string): R[][] {
  const groups = new Map<string, R[]>()
  for (const record of records) groups.set(keyOf(record), [...(groups.get(keyOf(record)) ?? []), record])
  return [...groups.values()]
}

route('GET', '/quv-sl/sl/name/group_model/data', call => {
  const { world, query, now } = call
  const { name = '', ROOT_GROUP_ID: root = '', $ROOT_GROUP_ID: above = root, ...conditions } = query
  const model = models.get(name) ?? refuse(404, `统计服务没有 ${name}`)
  const { fields, place, time } = model
  const names = (query['@groups'] ?? '').split(',').filter(Boolean)
  const known = [
    '@client',
    '@groups',
    '@aggregations',
    '@keyword',
    'ROOT_GROUP_ID',
    time[0],
    ...Object.keys(fields),
  ]
  const unknown = [...Object.keys(conditions), ...names].find(each => !known.includes(each))
  if (unknown && strict) refuse(400, `${name} 没有 ${unknown}`)

  const [first, last] = daysIn(query[time[0]] ?? '', now)
  const found = model
    .records(call)
    .filter(
      record =>
        place(record).includes(root) &&
        (!first || (first <= time[1](record) && time[1](record) <= last)) &&
        Object.entries(fields).every(
          ([field, codeOf]) => !query[field] || query[field].split('~').includes(String(codeOf(record)[0])),
        ),
    )
  const measure = (records: unknown[]): Json =>
    Object.fromEntries(Object.entries(model.measures).map(([title, count]) => [title, count(records)]))

  const below = world.organisations.filter(({ parentId }) => parentId === above)
  const unitOf = (record: unknown) => below.find(({ path }) => `${place(record)}/`.startsWith(`${path}/`))
  const valuesOf = (record: unknown) =>
    names.map(field => {
      if (field !== 'ROOT_GROUP_ID') return fields[field]?.(record) ?? ['', '']
      const unit = unitOf(record)
      return [unit?.id, unit?.name]
    })
  const asRecord = (values: unknown[]) => Object.fromEntries(names.map((field, at) => [field, values[at]]))
  const placed = names.includes('ROOT_GROUP_ID') ? found.filter(unitOf) : found
  return {
    rows: groupBy(placed, record => JSON.stringify(valuesOf(record))).map(records => {
      const values = valuesOf(records[0])
      const id = unitOf(records[0])?.id
      return {
        ...asRecord(values.map(([, word]) => word)),
        '@keys': asRecord(values.map(([code]) => code)),
        '@hasChildren': world.organisations.some(({ parentId }) => parentId === id),
        ...measure(records),
      }
    }),
    eachTables: names.map((field, at) => ({
      name: field,
      rows: groupBy(placed, record => String(valuesOf(record)[at]![0])).map(records => ({
        '@key': valuesOf(records[0])[at]![0],
        ...measure(records),
      })),
    })),
    summaryRow: measure(found),
  }
})

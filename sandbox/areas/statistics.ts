import { addDays, formatDate } from '../../src/common/public/dates'
import { refuse, route, type Call, type Json } from '../server/routes'
import { strict } from '../server/strict'
import { wordOf } from '../world/dictionaries'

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

// --- records one by one ----------------------------------------------------------------------------------------------

/** What the statistics service lists under a name, with its columns and the conditions that it offers. */
interface Table {
  /** Their labels; a column without one is hidden. */
  columns: Record<string, string>
  filters?: Record<string, [label: string, kind: 'date' | 'datetime' | [code: string, word: string][]]>
  /** Codes by column. */
  rows: (call: Call) => Json[]
  /** Columns that come in words, with their dictionaries. */
  words?: Record<string, string>
}
const tables = new Map<string, Table>()

export function addTable(name: string, table: Table): void {
  if (tables.has(name)) throw new Error(`the records of ${name} are there already`)
  tables.set(name, table)
}
const tableOf = ({ query }: Call): Table =>
  tables.get(query.name ?? '') ?? refuse(404, `统计服务没有 ${query.name}`)

route('GET', '/quv-sl/sl/name/query_model/data', call => {
  const { columns, rows, words = {} } = tableOf(call)
  const { name: _, ...asked } = call.query
  const conditions = Object.entries(asked).filter(([name]) => name in columns)
  const order = (asked['@orders'] ?? '').replace('!', '')
  const found = rows(call)
    .filter(row =>
      conditions.every(([name, value]) => value.split('~').some(each => String(row[name]).startsWith(each))),
    )
    .sort((a, b) => String(b[order]).localeCompare(String(a[order])))
  const start = Number(asked['@offset'] ?? 0)
  const shown = found.slice(start, start + Number(asked['@limit'] ?? 20))
  return {
    total: found.length,
    columns: Object.entries(columns).map(([name, label]) => ({ name, label, hidden: label ? 0 : 1 })),
    rows: shown.map(row => ({
      ...row,
      ...Object.fromEntries(Object.entries(words).map(([name, dict]) => [name, wordOf(dict, row[name])])),
    })),
  }
})
route('GET', '/quv-sl/sl/name/meta', call => ({
  filterModel: {
    filters: Object.entries(tableOf(call).filters ?? {}).map(([name, [label, kind]]) => ({
      name,
      label,
      component:
        typeof kind === 'string'
          ? { type: kind }
          : { type: 'choice', params: { items: kind.map(([code, word]) => ({ code, label: word })) } },
    })),
  },
}))

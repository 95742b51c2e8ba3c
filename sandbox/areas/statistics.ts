import { addDays, formatDate, getDateWithPeriod, parseDate } from '../../src/common/public/dates'
import { groupBy } from '../../src/common/public/lists'
import { refuse, route, type Call, type Json } from '../server/routes'
import { strict } from '../server/strict'
import { wordsOf } from '../world/dictionaries'

// The statistics service counts records and lists them. Both go by one description, and by one filter.

type Words = Record<string, string>
/** What is known of a record: its label, hidden without one; its code; and a dictionary or words for it. */
export type Field<R> = [
  label: string,
  code: (record: R) => unknown,
  told?: 'date' | 'datetime' | 'text' | (string & {}) | Words,
]
type Sum<R> = (record: R, call: Call) => number

export interface Model<R> {
  records: (call: Call) => R[]
  /** The organisations above a record, as a path of ids. */
  place?: (record: R) => string
  fields: Record<string, Field<R>>
  /** Conditions that are no field. */
  conditions?: Record<string, (record: R, asked: string, call: Call) => boolean>
  sums?: Record<string, Sum<R>>
  /** One sum by another: as a share, or for each. */
  rates?: Record<string, [part: string, whole: string, each?: 'each']>
  /** The fields that a list of them can be narrowed by; with a dictionary where the list itself tells codes. */
  filters?: (string | [name: string, dictionary: string])[]
}
/** Records that are rows already, by the labels of their columns. */
export const columnsOf = (labels: Record<string, string>): Record<string, Field<Json>> =>
  Object.fromEntries(Object.entries(labels).map(([name, label]) => [name, [label, row => row[name], 'text']]))
const models = new Map<string, Model<unknown>>()

export function addModel<R>(name: string, model: Model<R>): void {
  if (models.has(name)) throw new Error(`the statistics of ${name} are there already`)
  models.set(name, model as Model<unknown>)
}
const modelOf = ({ query }: Call) => models.get(query.name ?? '') ?? refuse(404, `统计服务没有 ${query.name}`)

// --- the filter ------------------------------------------------------------------------------------------------------

const dayLength = 86_400_000
const timeOf = (text: string): number =>
  text.startsWith('T@')
    ? Number(text.slice(2))
    : parseDate(/^\d{8}$/.test(text) ? getDateWithPeriod(text) : text).getTime()

/** Words for days, counted from today. */
function daysOf(word: string, now: number): string | undefined {
  const today = new Date(now)
  const monday = -((today.getDay() + 6) % 7)
  const length = new Date(today.getFullYear(), today.getMonth() + 1, 0).getDate()
  const found = {
    '@yesterday': [-1, -1],
    '@today': [0, 0],
    '@tomorrow': [1, 1],
    '@currentWeek': [monday, monday + 6],
    '@currentMonth': [1 - today.getDate(), length - today.getDate()],
  }[word]
  return found?.map(shift => formatDate(addDays(today, shift))).join('~')
}

/** First and last moment of "2026-01-05~2026-01-06", of times, or of a word for days. */
function momentsIn(asked: string, now: number): [first: number, last: number] {
  const [first = '', last = first] = (daysOf(asked, now) ?? asked).split('~').map(text => text.trim())
  const isDay = !/:|T@/.test(last)
  return [first ? timeOf(first) : 0, last ? timeOf(last) + (isDay ? dayLength - 1 : 0) : Infinity]
}
/** Whether something from the first to the last moment falls into the asked days. */
export function isWithin(asked: string, now: number, first: unknown, last = first): boolean {
  const [begin, end] = momentsIn(asked, now)
  return !!first && timeOf(String(first)) <= end && timeOf(String(last)) >= begin
}

const codesOf = (code: unknown) => [code].flat().map(String)
function fits<R>([, codeOf, told]: Field<R>, record: R, asked: string, { now }: Call): boolean {
  const code = codeOf(record)
  if (told === 'date' || told === 'datetime') return isWithin(asked, now, code)
  if (told === 'text') return asked.split('~').some(each => String(code ?? '').includes(each))
  return asked.split('~').some(each => codesOf(code).includes(each))
}

/** What the service is asked for besides conditions. */
const known = ['name', 'ROOT_GROUP_ID', '$ROOT_GROUP_ID', 'ROOT_GROUP_NAME']

/** The records that a question means. A sign before a name asks for what a figure or a group is made of. */
function recordsFor(call: Call, model: Model<unknown>): unknown[] {
  const { fields, conditions = {}, sums = {}, rates = {}, place } = model
  const tests = Object.entries(call.query).flatMap(([name, asked]): ((record: unknown) => boolean)[] => {
    if (!asked || known.includes(name) || name.startsWith('@')) return []
    const own = conditions[name]
    if (own) return [record => own(record, asked, call)]
    const sum = sums[asked.replace('!', '')]
    const isFigure = name.startsWith('$') && (name.slice(1) in sums || name.slice(1) in rates)
    if (isFigure && sum) return [record => sum(record, call) > 0 !== asked.startsWith('!')]
    const field = fields[name.replace('$', '')]
    if (field) return [record => fits(field, record, asked, call)]
    if (strict && place) refuse(400, `${call.query.name} 没有 ${name}`)
    return []
  })
  const roots = [call.query.ROOT_GROUP_ID, call.query.$ROOT_GROUP_ID].filter(Boolean) as string[]
  const keyword = call.query['@keyword'] ?? ''
  return model
    .records(call)
    .filter(
      record =>
        (!place || roots.every(id => place(record).split('/').includes(id))) &&
        tests.every(test => test(record)) &&
        (!keyword || Object.values(fields).some(field => String(wordIn(field, record)).includes(keyword))),
    )
}

function wordIn<R>([, codeOf, told]: Field<R>, record: R): unknown {
  const code = codeOf(record)
  if (!told || ['date', 'datetime', 'text'].includes(told as string)) return code
  const words = typeof told === 'string' ? wordsOf(told) : (told as Words)
  return codesOf(code ?? '')
    .map(each => words[each] ?? each)
    .join()
}

// --- figures ---------------------------------------------------------------------------------------------------------

function measure(call: Call, { sums = {}, rates = {} }: Model<unknown>, records: unknown[]): Json {
  const totals = Object.fromEntries(
    Object.entries(sums).map(([name, sum]) => [
      name,
      records.reduce<number>((total, record) => total + sum(record, call), 0),
    ]),
  )
  const told = Object.entries(rates).map(([name, [part, whole, each]]) => {
    const share = totals[part]! / totals[whole]!
    return [name, Number.isNaN(share) ? 'NaN' : each ? String(share) : `${(share * 100).toFixed(2)}%`]
  })
  return { ...totals, ...Object.fromEntries(told) }
}

route('GET', '/quv-sl/sl/name/group_model/data', call => {
  const { world, query } = call
  const { ROOT_GROUP_ID: root = '', $ROOT_GROUP_ID: above = root } = query
  const model = modelOf(call)
  const { fields, place = () => '' } = model
  const names = (query['@groups'] ?? '').split(',').filter(Boolean)
  const unknown = names.find(name => name !== 'ROOT_GROUP_ID' && !(name in fields))
  if (unknown && strict) refuse(400, `${query.name} 没有 ${unknown}`)

  const found = recordsFor(call, model)
  const below = world.organisations.filter(({ parentId }) => parentId === above)
  // What belongs to the unit itself stands beside the units below it.
  const own = strict ? world.organisations.find(({ id }) => id === above) : undefined
  const unitOf = (record: unknown) =>
    below.find(({ path }) => `${place(record)}/`.startsWith(`${path}/`)) ??
    (own && place(record) === own.path ? own : undefined)
  const valuesOf = (record: unknown) =>
    names.map(name => {
      const unit = unitOf(record)
      if (name === 'ROOT_GROUP_ID') return [unit?.id, unit?.name]
      const field = fields[name]
      return field ? [field[1](record), wordIn(field, record)] : ['', '']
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
        ...(names.length === 1 && { '@key': values[0]![0] }),
        '@hasChildren': world.organisations.some(({ parentId }) => parentId === id),
        ...measure(call, model, records),
      }
    }),
    eachTables: names.map((name, at) => ({
      name,
      rows: groupBy(placed, record => String(valuesOf(record)[at]![0])).map(records => ({
        '@key': valuesOf(records[0])[at]![0],
        ...measure(call, model, records),
      })),
    })),
    summaryRow: measure(call, model, found),
  }
})

// --- records one by one ----------------------------------------------------------------------------------------------

const order = (a: unknown, b: unknown) => Number(a) - Number(b) || String(a).localeCompare(String(b))

route('GET', '/quv-sl/sl/name/query_model/data', call => {
  const { query } = call
  const model = modelOf(call)
  const fields = Object.entries(model.fields)
  const [, isFalling = '', by = ''] = /^(!?)(.*)$/.exec(query['@orders'] ?? '') ?? []
  const sorted = model.fields[by]?.[1]
  const found = recordsFor(call, model)
  if (sorted) found.sort((a, b) => order(sorted(a), sorted(b)) * (isFalling ? -1 : 1))
  const start = Number(query['@offset'] ?? 0)
  return {
    total: found.length,
    columns: fields.map(([name, [label]]) => ({ name, label, hidden: label ? 0 : 1 })),
    rows: found.slice(start, start + Number(query['@limit'] ?? 20)).map(record => ({
      ...Object.fromEntries(fields.map(([name, field]) => [name, wordIn(field, record)])),
      '@cells': Object.fromEntries(fields.map(([name, [, codeOf]]) => [name, { value: codeOf(record) }])),
    })),
  }
})

route('GET', '/quv-sl/sl/name/meta', call => {
  const { fields, filters = [] } = modelOf(call)
  const componentOf = (told: Field<unknown>[2]) => {
    if (told === 'date' || told === 'datetime') return { type: told }
    const words = typeof told === 'string' ? wordsOf(told) : (told ?? {})
    const items = Object.entries(words).map(([code, label]) => ({ code, label }))
    return { type: 'choice', params: { items } }
  }
  return {
    filterModel: {
      filters: filters.map(given => {
        const [name, dictionary] = [given].flat() as [string, string?]
        const [label, , told] = fields[name]!
        return { name, label, component: componentOf(dictionary ?? told) }
      }),
    },
  }
})

import type { CodeLike } from '@/common/code'
import { toolServer } from '@/common/into/api'
import { timeText, type TimeValue } from '@/common/public/dates'
import { done, type Result } from '@/common/result'
import { tableSize, type TableColumn, type TablePage } from '@/components/card/PagedTable.vue'

interface Listed<R> {
  data?: R[] | Listed<R> | null
  total?: CodeLike
  /** The same, on one list. */
  totle?: CodeLike
  extraData?: Record<string, CodeLike> | null
}
type Body<R> = R[] | Listed<R> | null | undefined

/** The rows stand alone, in `data`, or there in another `data`. */
export function tableOf<R>(body: Body<R>): TablePage<R> {
  if (Array.isArray(body)) return { rows: body }
  const { data, total, totle, extraData } = body ?? {}
  if (data && !Array.isArray(data)) return tableOf(data)
  return { rows: data ?? [], total: Number(total ?? totle) || undefined, sums: extraData ?? undefined }
}

export async function getTable<R>(path: string, page = 1, query: object = {}): Promise<Result<TablePage<R>>> {
  const asked = { ...query, pageIndex: page - 1, pageSize: tableSize }
  const reply = await toolServer.get<Body<R>>(`/into/api/mobile/${path}`, asked)
  return reply.success ? done(tableOf(reply.data)) : reply
}

/** One page of rows that came all at once. */
export const pageOf = <R>(rows: R[], page: number): TablePage<R> => ({
  rows: rows.slice((page - 1) * tableSize, page * tableSize),
  total: rows.length,
})

/** For tables with sums above them, which count every page: all rows are asked for, one page of them is shown. */
export const summed =
  <R extends object>(path: string, members: string[]) =>
  async (page: number, query: object): Promise<Result<TablePage<R>>> => {
    const all: R[] = []
    let last = ''
    for (let next = 1; ; next++) {
      const reply = await getTable<R>(path, next, query)
      if (!reply.success) return reply
      const { rows, total = Infinity } = reply.data
      // A list that knows no pages gives the same rows again.
      const text = JSON.stringify(rows)
      if (text === last) break
      last = text
      all.push(...rows)
      if (rows.length !== tableSize || all.length >= total) break
    }
    const sum = (member: string) =>
      all.reduce((sum, row) => sum + (Number((row as Record<string, CodeLike>)[member]) || 0), 0)
    return done({
      ...pageOf(all, page),
      sums: Object.fromEntries(members.map(member => [member, sum(member)])),
    })
  }

// --- columns -------------------------------------------------------------------------------------------------------

const figures = ['planCount', 'planMount', 'planUnMount', 'scrapCount', 'sumStatus', 'total', 'rate']
const days = [
  ...['checkDate', 'useDate', 'outTime', 'inTime', 'happenTime', 'allocateDate', 'sureDate'],
  ...['submitTime', 'experimentTime'],
]

interface Tested {
  lastTime?: TimeValue
  nextTime?: TimeValue
}
/** Some lists have the two the wrong way round: the earlier one is the last test. */
export function testDays({ lastTime, nextTime }: Tested): [last: string, next: string] {
  const [last, next] = [timeText(lastTime), timeText(nextTime)]
  return last && next && next < last ? [next, last] : [last, next]
}

/** The server looks for the day of an allotment as text, and knows it in this form alone: "2023-03-5 ". */
export const sentDay = (value: TimeValue): string => timeText(value).replace(/-0?(\d+)$/, '-$1 ')

const values: Record<string, (row: object) => CodeLike> = {
  lastTime: row => testDays(row)[0],
  nextTime: row => testDays(row)[1],
  HAPPENDATE: row => timeText((row as { HAPPENDATE?: TimeValue }).HAPPENDATE, 'yyyy-MM-dd HH:mm'),
  ...Object.fromEntries(days.map(key => [key, row => timeText((row as Record<string, TimeValue>)[key])])),
}

/** "ID号=fcId 器具类型=fcType", and what a tap on some of them opens. */
export const columnsOf = <R extends object>(
  text: string,
  opens: Record<string, (row: R) => unknown> = {},
): TableColumn<R>[] =>
  text.split(' ').map(pair => {
    const [title = '', key = ''] = pair.split('=')
    return { title, key, value: values[key], figure: figures.includes(key), open: opens[key] }
  })

import { shallowReactive } from 'vue'
import { codeText } from '@/common/code'
import { gotNoAnswer, readable, together, type Result } from '@/common/result'

export interface Next {
  /** Counted from 1. */
  page: number
  size: number
  /** Rows that were fetched before. */
  offset: number
  /** Nobody looks at the list now: no toast tells of a failure. */
  quiet?: boolean
}

export interface Rows<R> {
  rows: R[]
  /** How the server says where the list ends; without any of them a short page is the last one. */
  total?: number
  pages?: number
  last?: boolean
  /** There are more, which nobody can load. */
  isPart?: boolean
}

/** The rows of a list that is asked for once, with so many records at most. */
export const firstRows = <R>(rows: R[], most?: number, total?: number): Rows<R> => ({
  rows,
  last: true,
  isPart: total === undefined ? rows.length === most : total > rows.length,
})

interface Options<R, C extends object> {
  size?: number
  /** What is sought. It is read at each search: what is typed after it waits for the next one. */
  conditions?: () => C
  load: (next: Next, sought: C) => Promise<Result<Rows<R>>>
  /** Rows that the list shows; it loads on until a page of them stands. */
  keep?: (row: R) => boolean
  /** What tells a row from others, where anything does. */
  keyOf?: (row: R) => string | number | undefined
}

type ListState = 'idle' | 'loading' | 'more' | 'end' | 'failed'

/** What a loader makes of each record. One that can't be read leaves a gap, which the list counts and passes over. */
export const eachRow = <T, R>(records: T[], make: (record: T) => R): R[] =>
  records.map(record => {
    try {
      return make(record)
    } catch (error) {
      console.error(error)
      return undefined as R
    }
  })

/** Pages that are asked for together: a browser has few connections, and a decision needs one, too. */
const atOnce = 3

const isThere = (row: unknown) => row !== undefined && row !== null

/**
 * A list that grows page by page. While somebody reads, others add records and finish them, and the rest moves between the
 * server's pages. Where some have left, the last pages come again with the next one, and only new rows are added.
 */
export function usePagedList<R, C extends object = object>({
  size = 20,
  conditions = () => ({}) as C,
  load,
  keep = () => true,
  keyOf,
}: Options<R, C>) {
  const list = shallowReactive({
    rows: [] as R[],
    state: 'idle' as ListState,
    total: undefined as number | undefined,
    /** Records that can't be shown. */
    gaps: 0,
    /** It ends before the last record. */
    isPart: false,
    keyOf,
    get isEmpty(): boolean {
      return this.state === 'end' && this.rows.length + this.gaps === 0
    },
  })
  let sought: C | undefined
  /** Pages behind what is shown: a reload brings as many. */
  let depth = 0
  /** Those that needn't come again, from the first one on. Without any the list is read anew. */
  let pages: R[][] = []
  /** Records taken out since: as many others have moved up into these pages. */
  let left = 0
  /** What was taken out: a late answer may still bring it. */
  const gone = new Set<unknown>()
  let run = 0

  /** What tells a row from others: its key, or the row itself. */
  const idOf = (row: R): unknown =>
    eachRow([row], each => codeText(isThere(each) ? keyOf?.(each) : ''))[0] || row
  const isSame = (page: R[], other: R[] = []) =>
    page.length === other.length && page.every((row, at) => idOf(row) === idOf(other[at]!))

  /** What a page adds to these rows. Two of its own records may share a key: both stand. */
  function newIn(page: R[], rows: R[]): R[] {
    const known = new Set(rows.map(idOf))
    return page.filter(isThere).filter(row => keep(row) && !known.has(idOf(row)))
  }

  function ends({ rows, last, pages: count, total }: Rows<R>, before: R[][]): boolean {
    if (last !== undefined) return last
    if (count !== undefined) return before.length + 1 >= count
    if (total !== undefined) return before.flat().length + rows.length >= total || !rows.length
    // A service that knows no pages gives the whole list at once, or the same page for ever.
    return rows.length !== size || isSame(rows, before.at(-1))
  }

  /** Leaves out the last pages, which are to come again. Rows without keys would be shown twice then. */
  function stepBack(from: R[][], count: number): R[][] {
    const hasKeys = list.rows.every(row => idOf(row) !== row)
    return from.slice(0, hasKeys ? Math.max(0, from.length - count) : from.length)
  }

  async function fetch(anew: boolean): Promise<void> {
    const own = ++run
    const asked = (sought ??= { ...conditions() })
    const aim = anew ? depth : pages.length + 1
    pages = anew ? [] : stepBack(pages, Math.ceil(left / size))
    left = 0
    if (anew) gone.clear()
    list.state = 'loading'

    // Others finish records, too. Where no total tells it, the last page always comes again.
    let again = !anew && list.total === undefined ? 1 : 0
    let came = stepBack(pages, again)
    let rows = anew ? [] : list.rows
    const enough = rows.length + Math.min(size, 10)

    async function ask(_: unknown, at: number) {
      const next = { page: came.length + at + 1, size, offset: came.flat().length + at * size }
      const reply = await readable(() => load(next, asked))
      // One lost answer would be in vain for all that came before.
      return anew && next.page > 1 && gotNoAnswer(reply) ? readable(() => load(next, asked)) : reply
    }

    while (list.state === 'loading') {
      // Some loaders learn from the first page what the others are.
      const count = anew && !came.length ? 1 : Math.min(atOnce, Math.max(1, aim - came.length))
      const replies = await together<Rows<R>[]>(...Array.from({ length: count }, ask))
      // Overtaken by a reload.
      if (own !== run) return
      if (!replies.success) {
        list.state = 'failed'
        return
      }
      const { total, isPart = false } = replies.data[0]!
      const moved = Math.ceil((Number(list.total) - Number(total)) / size)
      if (!anew && came.length && moved > again) {
        came = stepBack(came, moved - again)
        again = moved
        continue
      }
      again = 0
      Object.assign(list, { total, isPart })

      let last = false
      for (const page of replies.data) {
        last = ends(page, came)
        came.push(page.rows)
        rows = [...rows, ...newIn(page.rows, rows)]
        if (last) break
      }
      // What is shown stays until a reload has brought as much.
      if (!last && came.length < aim) continue
      list.rows = rows = rows.filter(row => !gone.has(idOf(row)))
      list.gaps = came.flat().filter(row => !isThere(row)).length
      // If records were taken out meanwhile, these pages come again: what moved up may be missing.
      if (!left) pages = [...came]
      depth = Math.max(depth, came.length)
      if (last) list.state = left ? 'more' : 'end'
      else if (rows.length + left >= enough) list.state = 'more'
    }
  }

  return Object.assign(list, {
    /**
     * Brings as many pages as were there, also while another one is on its way: the user keeps his place. What is shown
     * stays until all have come.
     */
    reload: () => fetch(true),
    /** The same from the top, with one page. */
    refresh: () => {
      depth = 0
      return fetch(true)
    },
    /** For other conditions: what was found before does not answer them. */
    restart: () => {
      sought = undefined
      list.rows = []
      depth = 0
      return fetch(true)
    },
    /** The next page, or what failed. */
    more: async () => {
      if (list.state === 'more' || list.state === 'failed') await fetch(!pages.length)
    },
    /** For a record that has left the server's list. The next page brings those that have moved up. */
    drop: (row: R) => {
      gone.add(idOf(row))
      left++
      if (list.total) list.total--
      list.rows = list.rows.filter(each => !gone.has(idOf(each)))
    },
  })
}

export type PagedListOf<R> = ReturnType<typeof usePagedList<R>>

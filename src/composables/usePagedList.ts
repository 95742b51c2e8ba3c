import { shallowReactive } from 'vue'
import { codeText } from '@/common/code'
import { readable, together, type Result } from '@/common/result'

export interface Next {
  /** Counted from 1. */
  page: number
  size: number
  /** Rows that were fetched before. */
  offset: number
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
  /** What tells a row from others. Where that is its index, it has no key. */
  keyOf?: (row: R, index: number) => string | number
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
 * A list that grows page by page. It holds the rows it shows, and beside them the pages as they came: these tell where to go
 * on, and how many to read anew. While somebody reads, others add records and finish them, and the rest moves between the
 * pages. So a page can come again, of which only new rows are added.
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
  let pages: R[][] = []
  /** How many of them came while nothing was taken out. */
  let sure = 0
  /** The rows are to be read anew, which hasn't worked yet. */
  let isOld = false
  /** Rows that were taken out: an answer that was on its way may still bring them. */
  const gone = new Set<unknown>()
  /** How many of them the pages have still counted. */
  let dropped = 0
  let run = 0

  /** What tells a row from others: its key, or the row itself where that changes with its place. */
  const idOf = (row: R): unknown => {
    const [key, other] = eachRow([-1, -2], index => codeText(keyOf?.(row, index)))
    return key && key === other ? key : row
  }
  const isSame = (page: R[], other: R[] = []) =>
    page.length === other.length && page.every((row, at) => idOf(row) === idOf(other[at]!))

  function ends({ rows, last, pages: count, total }: Rows<R>, came: R[][]): boolean {
    if (last !== undefined) return last
    if (count !== undefined) return came.length >= count
    if (total !== undefined) return came.flat().length >= total || !rows.length
    // A service that knows no pages gives the whole list at once, or the same page for ever.
    return rows.length !== size || isSame(rows, came.at(-2))
  }

  /** Pages that needn't come again. Where records have left, others have moved up; without a total there may be more. */
  function settled(left: number): R[][] {
    const hasKeys = list.rows.every(row => idOf(row) !== row)
    const moved = Math.ceil(left / size) + Number(list.total === undefined)
    return hasKeys ? pages.slice(0, Math.max(0, sure - moved)) : [...pages]
  }

  async function fetch(anew: boolean, left = dropped): Promise<void> {
    const own = ++run
    const known = dropped
    if (anew) gone.clear()
    const asked = (sought ??= { ...conditions() })
    isOld = anew
    list.state = 'loading'
    const came = anew ? [] : settled(left)
    const before = came.length
    let rows = anew ? [] : list.rows
    const enough = rows.length + Math.min(size, 10)
    const depth = anew ? pages.length : pages.length + 1

    async function ask(at: number) {
      const next = { page: at + 1, size, offset: came.flat().length + (at - came.length) * size }
      const reply = await readable(() => load(next, asked))
      // One lost answer would be in vain for all that came before.
      return reply.success || !anew || !at || at >= depth ? reply : readable(() => load(next, asked))
    }
    let latest: Rows<R> | undefined
    function take(state: ListState) {
      pages = came
      sure = dropped > known ? before : came.length
      isOld = false
      dropped -= known
      rows = rows.filter(row => !gone.has(idOf(row)))
      const gaps = came.flat().filter(row => !isThere(row)).length
      Object.assign(list, { rows, gaps, state, total: latest?.total, isPart: !!latest?.isPart })
    }

    for (;;) {
      // Some loaders learn from the first page what the others are.
      const count = anew && !came.length ? 1 : Math.min(atOnce, Math.max(1, depth - came.length))
      const several = Array.from({ length: count }, (_, at) => ask(came.length + at))
      const replies = await together<Rows<R>[]>(...several)
      // Overtaken by a reload.
      if (own !== run) return
      if (!replies.success) {
        // What came before the failure stays, unless more was there.
        if (came.length && came.length >= depth) take('failed')
        else list.state = 'failed'
        return
      }
      const fewer = Number(list.total) - Number(replies.data[0]!.total)
      if (!anew && fewer > left) return fetch(false, fewer)

      let last = false
      for (const page of replies.data) {
        came.push(page.rows)
        const there = new Set(rows.map(idOf))
        rows = [...rows, ...page.rows.filter(isThere).filter(row => keep(row) && !there.has(idOf(row)))]
        latest = page
        last = ends(page, came)
        if (last) break
      }
      // What moved up while the last page was on its way is still to come.
      if (last) return take(dropped > known ? 'more' : 'end')
      if (came.length >= depth && rows.length >= enough) return take('more')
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
      pages = []
      return fetch(true)
    },
    /** For other conditions: what was found before does not answer them. */
    restart: () => {
      sought = undefined
      list.rows = []
      pages = []
      return fetch(true)
    },
    /** The next page, or what failed. */
    more: async () => {
      if (list.state === 'more' || list.state === 'failed') await fetch(isOld)
    },
    /** For a record that has left the server's list. The next page brings those that have moved up. */
    drop: (row: R) => {
      gone.add(idOf(row))
      dropped++
      list.rows = list.rows.filter(each => !gone.has(idOf(each)))
    },
  })
}

export type PagedListOf<R> = ReturnType<typeof usePagedList<R>>

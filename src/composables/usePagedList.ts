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

const isThere = (row: unknown) => row !== undefined && row !== null

/** A list that grows page by page. */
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
  let page = 0
  let fetched = 0
  let run = 0
  /** Records behind what is shown: a reload brings as many. */
  let depth = 0
  /** The page that came last, and the keys of its records. */
  let latest: Next | undefined
  let latestKeys = ''

  const ends = (came: Rows<R>) => {
    if (came.last !== undefined) return came.last
    if (came.pages !== undefined) return page >= came.pages
    if (came.total !== undefined) return fetched >= came.total || came.rows.length === 0
    // A service that knows no pages gives the whole list at once.
    return came.rows.length !== size
  }

  /** Empty where a key changes with the row's place. */
  const keysOf = (rows: R[]) =>
    eachRow(rows, row => {
      const key = keyOf?.(row, -1)
      return key === keyOf?.(row, -2) ? codeText(key) : ''
    })
  /** While somebody reads, new records push rows onto the next page, where they come a second time. */
  function joined(rows: R[], came: R[], isAgain = false): R[] {
    const known = new Set(keysOf(rows))
    const keys = keysOf(came)
    const isNew = (_: R, at: number) => (keys[at] ? !known.has(keys[at]) : !isAgain)
    return [...rows, ...came.filter(isNew)]
  }

  /**
   * The next page. Where records have left the list, others have moved up to the page before it: that one comes again
   * then, and always where no total tells.
   */
  async function turn(next: Next, ask: (next: Next) => Promise<Result<Rows<R>>>, isLater: boolean) {
    const former = latest && keysOf(list.rows).some(Boolean) ? latest : undefined
    if (former && isLater && list.total === undefined) return together(ask(next), ask(former))
    const reply = await ask(next)
    const hasShrunk = reply.success && Number(reply.data.total) < Number(list.total)
    return together(Promise.resolve(reply), ...(former && hasShrunk ? [ask(former)] : []))
  }

  async function fetch(anew: boolean): Promise<void> {
    const own = ++run
    const asked = (sought ??= { ...conditions() })
    if (anew) {
      page = fetched = 0
      latest = undefined
      latestKeys = ''
    }
    list.state = 'loading'
    let rows = anew ? [] : list.rows
    const enough = rows.length + Math.min(size, 10)
    let gaps = anew ? 0 : list.gaps
    for (let isLater = !anew; ; isLater = false) {
      const next = { page: page + 1, size, offset: fetched }
      const reply = await turn(next, each => readable(() => load(each, asked)), isLater)
      // Overtaken by a reload.
      if (own !== run) return
      if (!reply.success) {
        // A reload that breaks off leaves the user's place as it is, and begins again. Else what came before the failure
        // stays, and the same page is asked for again.
        if (anew && fetched < depth) page = fetched = 0
        else if (!anew || fetched) Object.assign(list, { rows, gaps })
        list.state = 'failed'
        return
      }
      const [came, again] = reply.data
      page++
      fetched += came.rows.length
      latest = next
      const whole = came.rows.filter(isThere)
      gaps += came.rows.length - whole.length
      rows = joined(rows, (again?.rows ?? []).filter(isThere).filter(keep), true)
      rows = joined(rows, whole.filter(keep))
      list.total = came.total
      list.isPart = !!came.isPart
      const keys = keysOf(whole).filter(Boolean).join()
      // A service that knows no pages gives the same one for ever.
      const last = ends(came) || (!!keys && keys === latestKeys)
      latestKeys = keys
      if (last || (fetched >= depth && rows.length >= enough)) {
        depth = fetched
        Object.assign(list, { rows, gaps })
        list.state = last ? 'end' : 'more'
        return
      }
    }
  }

  return Object.assign(list, {
    /**
     * Brings as many records as were there, also while another page is on its way: the user keeps his place. What is
     * shown stays until the answer comes.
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
    /** The next page, or the one that failed. */
    more: async () => {
      if (list.state === 'more') await fetch(false)
      else if (list.state === 'failed') await fetch(fetched === 0)
    },
  })
}

export type PagedListOf<R> = ReturnType<typeof usePagedList<R>>

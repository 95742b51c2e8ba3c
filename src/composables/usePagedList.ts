import { shallowReactive } from 'vue'
import { readable, type Result } from '@/common/result'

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
}

interface Options<R, C extends object> {
  size?: number
  /** What is sought. It is read at each search: what is typed after it waits for the next one. */
  conditions?: () => C
  load: (next: Next, sought: C) => Promise<Result<Rows<R>>>
  /** Rows that the list shows; it loads on until a page of them stands. */
  keep?: (row: R) => boolean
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

/** A list that grows page by page. */
export function usePagedList<R, C extends object = object>({
  size = 20,
  conditions = () => ({}) as C,
  load,
  keep = () => true,
}: Options<R, C>) {
  const list = shallowReactive({
    rows: [] as R[],
    state: 'idle' as ListState,
    total: undefined as number | undefined,
    /** Records that can't be shown. */
    gaps: 0,
    get isEmpty(): boolean {
      return this.state === 'end' && this.rows.length + this.gaps === 0
    },
  })
  let sought: C | undefined
  let page = 0
  let fetched = 0
  let run = 0

  const ends = (came: Rows<R>) => {
    if (came.last !== undefined) return came.last
    if (came.pages !== undefined) return page >= came.pages
    if (came.total !== undefined) return fetched >= came.total || came.rows.length === 0
    // A service that knows no pages gives the whole list at once.
    return came.rows.length !== size
  }

  async function fetch(anew: boolean): Promise<void> {
    const own = ++run
    const asked = (sought ??= { ...conditions() })
    if (anew) page = fetched = 0
    list.state = 'loading'
    const before = anew ? [] : list.rows
    let fresh: R[] = []
    let gaps = anew ? 0 : list.gaps
    for (;;) {
      const reply = await readable(() => load({ page: page + 1, size, offset: fetched }, asked))
      // Overtaken by a reload.
      if (own !== run) return
      if (!reply.success) {
        // What came before the failure stays, and the same page is asked for again.
        if (!anew || fetched) Object.assign(list, { rows: [...before, ...fresh], gaps })
        list.state = 'failed'
        return
      }
      const came = reply.data
      page++
      fetched += came.rows.length
      const whole = came.rows.filter(row => row !== undefined && row !== null)
      gaps += came.rows.length - whole.length
      fresh = [...fresh, ...whole.filter(keep)]
      list.total = came.total
      const last = ends(came)
      if (last || fresh.length >= Math.min(size, 10)) {
        Object.assign(list, { rows: [...before, ...fresh], gaps })
        list.state = last ? 'end' : 'more'
        return
      }
    }
  }

  return Object.assign(list, {
    /** From the first page, also while another one is on its way. What is shown stays until the answer comes. */
    reload: () => fetch(true),
    /** For other conditions: what was found before does not answer them. */
    restart: () => {
      sought = undefined
      list.rows = []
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

import type { Code } from '@/common/code'
import { get, withQuery, type Options } from '@/common/httpServiceZQ'
import { toolServer } from '@/common/into/api'
import { asToolUser } from '@/common/into/userInfo'
import { wmqRequest, type WmqPage } from '@/common/into/wmqApi'
import { done, type Result } from '@/common/result'
import type { Next, Rows } from './usePagedList'

/** A page of a server's list, as `usePagedList` takes it. Empty conditions are left out. */
export async function getRows<R>(
  path: string,
  { page, size, quiet }: Next,
  conditions: Record<string, unknown> = {},
  options: Options = {},
): Promise<Result<Rows<R>>> {
  const asked = { page, size, ...conditions }
  const reply = await get<{ items?: R[]; total?: number } | null>(path, asked, { quiet, ...options })
  return reply.success
    ? done({ rows: reply.data?.items ?? [], total: reply.data?.total ?? undefined })
    : reply
}

export interface ModelColumn {
  name: string
  label: string
  hidden?: Code
}
/** The same from the statistics service, which also lists the records that it counts. Where it tells no total, a short page is the last. */
export async function getModelRows<R>(
  name: string,
  { offset, size }: Next,
  conditions: Record<string, unknown> = {},
): Promise<Result<Rows<R> & { columns: ModelColumn[] }>> {
  const path = withQuery('/quv-sl/sl/name/query_model/data', { name })
  const asked = { '@offset': offset, '@limit': size, ...conditions }
  const reply = await get<{ rows?: R[]; columns?: ModelColumn[]; total?: number } | null>(path, asked)
  if (!reply.success) return reply
  const { rows = [], columns = [], total } = reply.data ?? {}
  return done({ rows, columns, total })
}

/**
 * The same from the tool-management service. Where it tells no pages, a short one is the last. `pageSize: undefined`
 * leaves their size to the service.
 */
export async function getToolRows<R>(
  path: string,
  { page, size }: Next,
  conditions: object = {},
): Promise<Result<Rows<R>>> {
  const reply = await wmqRequest.get<WmqPage<R> | undefined>(path, { page, pageSize: size, ...conditions })
  if (!reply.success) return reply
  const { records = [], pages, total } = reply.data ?? {}
  return done({ rows: records, pages: pages || undefined, total: total || undefined })
}

/** The rows of a list, page by page, as far as it goes; at most those of so many pages. */
export async function getAllRows<R>(
  load: (next: Next) => Promise<Result<Rows<R>>>,
  { size, pages = Infinity }: { size: number; pages?: number },
): Promise<Result<R[]>> {
  const all: R[] = []
  for (let page = 1; page <= pages; page++) {
    const reply = await load({ page, size, offset: all.length })
    if (!reply.success) return reply
    const { rows, total = 0, last = all.length + rows.length >= total } = reply.data
    all.push(...rows)
    if (last || !rows.length) break
  }
  return done(all)
}

interface Listed<R> {
  data?: R[] | null
  total?: number
}
/**
 * The same from the tool server, whose pages count from 0. `{userId}` in its path is the person. Asked without
 * `next` it hears of no pages and gives the whole list.
 */
export async function getStoreRows<R>(
  path: string,
  next?: Next,
  conditions: object = {},
): Promise<Result<Rows<R>>> {
  const paging = next && { pageIndex: next.page - 1, pageSize: next.size }
  const ask = (at: string) => toolServer.get<Listed<R> | null>(at, { ...paging, ...conditions })
  const reply = await (path.includes('{userId}')
    ? asToolUser(userId => ask(path.replace('{userId}', userId)))
    : ask(path))
  if (!reply.success) return reply
  const { data, total } = reply.data ?? {}
  return done({ rows: data ?? [], total: total ?? undefined, ...(!next && { last: true }) })
}
/** The rows of a whole list. */
export async function getStoreList<R>(path: string, conditions: object): Promise<Result<R[]>> {
  const reply = await getStoreRows<R>(path, undefined, conditions)
  return reply.success ? done(reply.data.rows) : reply
}

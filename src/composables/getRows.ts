import { get } from '@/common/httpServiceZQ'
import { wmqRequest, type WmqPage } from '@/common/into/wmqApi'
import { done, type Result } from '@/common/result'
import type { Next, Rows } from './usePagedList'

/** A page of a server's list, as `usePagedList` takes it. Empty conditions are left out. */
export async function getRows<R>(
  path: string,
  { page, size }: Next,
  conditions: Record<string, unknown> = {},
): Promise<Result<Rows<R>>> {
  const reply = await get<{ items?: R[]; total?: number } | null>(path, { page, size, ...conditions })
  return reply.success
    ? done({ rows: reply.data?.items ?? [], total: reply.data?.total ?? undefined })
    : reply
}

/** The same from the tool-management service. Where it tells no pages, a short one is the last. */
export async function getToolRows<R>(
  path: string,
  { page, size }: Next,
  conditions: object = {},
): Promise<Result<Rows<R>>> {
  const reply = await wmqRequest.get<WmqPage<R> | undefined>(path, { ...conditions, page, pageSize: size })
  if (!reply.success) return reply
  const { records = [], pages, total } = reply.data ?? {}
  return done({ rows: records, pages: pages || undefined, total: total || undefined })
}

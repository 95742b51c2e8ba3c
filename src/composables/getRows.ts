import { get } from '@/common/httpServiceZQ'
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

import { toolServer } from '@/common/into/api'
import { done, together, type Result } from '@/common/result'
import { read } from '@/common/storage'
import type { StoreTool } from './rows'

/** The lines of a day's plan: 0 waits for its tool, 1 is out, 2 is back. */
export async function getPlanLines(planId: string, state: 0 | 1 | 2): Promise<Result<StoreTool[]>> {
  if (!planId) return done([])
  const path = `/into/api/work/appliance/queryApplianceList/${state}`
  const reply = await toolServer.post<{ data?: StoreTool[] } | null>(path, { planId })
  return reply.success ? done(reply.data?.data ?? []) : reply
}

/** What was taken for the plan: first what is out. */
export async function getTakenLines(planId: string): Promise<Result<StoreTool[]>> {
  const reply = await together(getPlanLines(planId, 1), getPlanLines(planId, 2))
  return reply.success ? done(reply.data.flat()) : reply
}

/** The plan that a page was opened with, or the one whose code was scanned last. */
export const planOf = ({ item }: Record<string, string | undefined>): string => item || read('expOrder')

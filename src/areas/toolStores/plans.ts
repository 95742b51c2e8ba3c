import { toolServer } from '@/common/into/api'
import { asToolUser } from '@/common/into/userInfo'
import { reached, type Operation } from '@/common/operation'
import { done, together, type Result } from '@/common/result'
import { read } from '@/common/storage'
import type { PageHandle } from '@/platform/pages'
import { actionSheet, busy } from '@/platform/ui'
import type { StoreTool } from './rows'
import { tell } from './useStep'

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

interface PlanIssue {
  plan: string
  lines: { id: string; applianceId: string }[]
}
/** The lines of a plan get their tools, which leave the store: each line just the one that was scanned for it. */
export const issuingPlan: Operation<PlanIssue> = {
  send: ({ lines }) =>
    asToolUser(userId =>
      toolServer.post(
        `/into/api/work/appliance/modifyDetails/${userId}`,
        lines.map(line => ({ ...line, workStatus: 1 })),
      ),
    ),
  ...reached(
    ({ plan }: PlanIssue) => getTakenLines(plan),
    (taken, { lines }) =>
      lines.every(({ id, applianceId }) =>
        taken.some(line => line.id === id && line.applianceId === applianceId),
      ),
  ),
  makes: true,
}

/** The plan that a page was opened with, or the one whose code was scanned last. */
export const planOf = ({ item }: Record<string, string | undefined>): string => item || read('expOrder')

/** Where a day's tools are by now decides which page is the next one for them. */
export async function openPlanTools(page: PageHandle, item: string): Promise<void> {
  const reply = await busy('加载中...', () => together(getPlanLines(item, 0), getPlanLines(item, 1)))
  if (!reply.success) return void tell(['工器具加载失败', reply.message].filter(Boolean).join('：'))
  const [waiting, out] = reply.data
  const steps = [
    ...(waiting.length
      ? [{ text: '领用出库', path: 'pages/into/wareInfo/appliances-delivery' as const }]
      : []),
    ...(out.length ? [{ text: '归还入库', path: 'pages/into/wareInfo/collection_form' as const }] : []),
  ]
  if (!steps.length) return void page.open('pages/into/wareInfo/appliances-detail', { item })
  const chosen =
    steps.length > 1
      ? await actionSheet(
          steps.map(({ text }) => text),
          '工器具',
        )
      : 0
  if (chosen !== undefined) await page.open(steps[chosen]!.path, { item })
}

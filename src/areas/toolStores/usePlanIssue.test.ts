/*
 * Fills a plan by scanning and then refreshes it, before and after somebody takes the glove. The
 * plan has open lines for glove and wire, and a third that brought its own helmet, which is out
 * from the start. `stock` answers the search by id, and `out` makes the lookup come back empty.
 */
import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'
import type { StoreTool } from './rows'

const stock: Record<string, StoreTool> = {}
let scanned: string
const out = ['helmet']
vi.mock('@/common/storage', () => ({ read: () => ({}), peek: () => ({}), change: async () => undefined }))
vi.mock('@/platform/pages', () => import('./quietPhone.mock'))
vi.mock('@/platform/ui', () => import('./quietPhone.mock'))
vi.mock('@/platform/scan', () => ({ scanCode: async () => scanned }))
vi.mock('@/common/into/userInfo', () => ({ asToolUser: (ask: (id: string) => unknown) => ask('me') }))
vi.mock('@/composables/getRows', () => ({
  getStoreRows: async (_path: string, _next: unknown, { id }: { id: string }) => done({ rows: [stock[id]] }),
}))
vi.mock('./lookUp', () => ({
  lookUp: async (id: string) => done({ data: out.includes(id) ? [] : [stock[id]] }),
}))
vi.mock('./plans', () => ({
  getPlanLines: async () =>
    done([
      ...['glove', 'wire'].map(kind => ({ id: `line of ${kind}`, categoryId: kind })),
      { id: 'line of helmet', categoryId: 'helmet', categoryName: 'helmet', applianceId: 'helmet' },
    ]),
}))
const { usePlanIssue } = await import('./usePlanIssue')

it('of the tools that were scanned for a plan, only what somebody else has taken is scanned anew', async () => {
  const issue = usePlanIssue('P-1')
  await vi.waitFor(() => expect(issue.form.phase).toBe('ready'))
  for (scanned of ['glove', 'wire']) {
    // The tool must be in `stock` before the scan searches for it. Its category equals that of one
    // open line, which it then fills.
    stock[scanned] = { id: scanned, categoryId: scanned, categoryName: scanned }
    await issue.scan()
  }
  // It came with its line, which can only be deleted.
  expect(await issue.refresh()).toBe('helmet已不在库房，请删除该项后再次提交')
  out.push('glove')
  expect(await issue.refresh()).toContain('glove')
  // The wire keeps its line. The helmet's counts as missing too, since `missing` asks for a
  // scanned tool and not for an `applianceId`.
  expect(issue.missing.map(({ id }) => id)).toEqual(['line of glove', 'line of helmet'])
})

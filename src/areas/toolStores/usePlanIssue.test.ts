import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'
import type { StoreTool } from './rows'

const stock: Record<string, StoreTool> = {}
let scanned: string
vi.mock('@/common/storage', () => ({ read: () => ({}), peek: () => ({}), change: async () => undefined }))
vi.mock('@/platform/pages', () => import('./quietPhone'))
vi.mock('@/platform/ui', () => import('./quietPhone'))
vi.mock('@/platform/scan', () => ({ scanCode: async () => scanned }))
vi.mock('@/common/into/userInfo', () => ({ asToolUser: (ask: (id: string) => unknown) => ask('me') }))
vi.mock('@/composables/getRows', () => ({
  getStoreRows: async (_path: string, _next: unknown, { id }: { id: string }) => done({ rows: [stock[id]] }),
}))
vi.mock('./plans', () => ({
  getPlanLines: async () =>
    done(['glove', 'wire'].map(kind => ({ id: `line of ${kind}`, categoryId: kind }))),
}))
const { usePlanIssue } = await import('./usePlanIssue')

it('of the tools that were scanned for a plan, only what somebody else has taken is scanned anew', async () => {
  const sheet = usePlanIssue('P-1')
  await vi.waitFor(() => expect(sheet.form.phase).toBe('ready'))
  for (scanned of ['glove', 'wire']) {
    stock[scanned] = { id: scanned, categoryId: scanned, categoryName: scanned, statusName: '可使用' }
    await sheet.scan()
  }
  expect(await sheet.refresh()).toBe('')
  stock.glove = { ...stock.glove!, statusName: '使用中' }
  expect(await sheet.refresh()).toContain('glove')
  expect(sheet.missing.map(({ id }) => id)).toEqual(['line of glove'])
})

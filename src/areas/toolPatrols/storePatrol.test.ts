import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'

let open: { id: string; applianceId: string }[]
const post = vi.fn(async () => done({ success: 1 }))
vi.mock('@/common/into/api', () => ({ toolServer: { get: async () => done(open), post } }))
vi.mock('@/common/into/userInfo', () => ({
  asToolUser: (ask: (userId: string) => unknown) => ask('G-1'),
  getToolServerUser: async () => done({}),
}))
const { report } = await import('./storePatrol')

it('what a colleague has found bad is not overwritten by whoever reports the same store after him', async () => {
  open = [{ id: 'X1', applianceId: 'helmet' }]
  const fit = open.map(tool => ({ tool, finding: { status: 0 as const, reason: '' } }))
  expect(await report('5001', false, fit)).toMatchObject({ success: true })
  open = []
  expect(await report('5001', false, fit)).toMatchObject({ success: false, why: 'refused' })
  expect(post).toHaveBeenCalledTimes(1)
})

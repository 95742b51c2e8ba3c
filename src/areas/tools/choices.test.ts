/*
 * Checks that both ways to get an order's tools follow the pages to the end, against a mocked
 * server that caps the page size.
 */
import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'

const get = vi.fn(async (_: string, { page = 1, pageSize = 10 }) => {
  // Asked for 100 with a cap of 50, it gives 50 a page and reports 4 pages.
  const size = Math.min(pageSize, most)
  const ids = Array.from({ length: 200 }, (_each, at) => ({ applianceId: `T${at}` }))
  return done({ records: ids.slice((page - 1) * size, page * size), pages: Math.ceil(200 / size) })
})
let most = 100
vi.mock('@/common/into/wmqApi', () => ({ wmqRequest: { get } }))
const { getLines: takenOut } = await import('@/areas/toolOrders/requisition')
const { getLines: tested } = await import('@/areas/toolTests/order')

it.each([
  [100, 2],
  // A server may give fewer than it is asked for.
  [50, 4],
])('the 200 tools of an order, %i at once, come in %i requests', async (atOnce, requests) => {
  most = atOnce
  // The 5 must not set the size: that would take 40 requests.
  for (const ask of [() => takenOut('LY1'), () => tested({ expOrder: 'SY1', page: 1, pageSize: 5 })]) {
    get.mockClear()
    const reply = await ask()
    expect(reply.success && reply.data.at(-1)?.applianceId).toBe('T199')
    expect(get).toHaveBeenCalledTimes(requests)
  }
})

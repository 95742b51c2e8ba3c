/*
 * Checks that one unreadable row doesn't spoil the list.
 */
import { expect, it, vi } from 'vitest'
import { getSites } from './siteChoice'

vi.mock('@/areas/plans/findPlans', () => ({
  // The first row has no `plan`, so reading its `periodType` throws.
  findPlans: async () => ({ success: true, data: { rows: [{}, { plan: { id: 'd' } }] } }),
}))

it("offers the other sites beside a record that can't be read", async () => {
  const reply = await getSites('2026-12-22', { page: 1, size: 20, offset: 0 }, {})
  expect(reply).toMatchObject({ data: { rows: [undefined, { plan: { id: 'd' } }] } })
})

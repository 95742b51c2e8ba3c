/*
 * Checks the badge text for a list below the limit and for one that reaches it.
 */
import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'

const server = vi.hoisted(() => ({ items: [] as object[] }))
vi.mock('@/common/httpServiceZQ', () => ({ get: async () => done(server.items) }))
const { badgeText, countWaiting } = await import('./count')

it.each([
  ['some', 98, '97'],
  ['as many as are counted, or more', 99, '99+'],
])('tells %s', async (_, count, told) => {
  // One of them waits elsewhere.
  server.items = Array.from({ length: count }, (_each, at) => ({ $type: at ? 'PLAN' : 'COMPANY_ALTER' }))
  // Of 98 tasks one is hidden, which leaves 97. With 99 the length alone decides before anything
  // is filtered, hence `99+`.
  expect(badgeText((await countWaiting('agent'))!)).toBe(told)
})

/*
 * Checks `validUntil` against a fixed clock: the day before today is marked as over, today itself
 * still holds, and free text or nothing gets no mark.
 */
import { expect, it, vi } from 'vitest'
import { validUntil } from './verdict'

vi.mock('@/platform/clock', () => ({ today: () => new Date(2026, 5, 15, 12) }))

it.each([
  ['2026-06-14', '2026-06-14（已过期）', 'var(--bad)'],
  [new Date(2026, 5, 14).getTime(), '2026-06-14（已过期）', 'var(--bad)'],
  ['2026-06-15', '2026-06-15', undefined],
  ['12个月', '12个月', undefined],
  [undefined, '', undefined],
])('tells whether a test still holds: %s', (until, text, color) => {
  const field = validUntil('有效期限', () => until)
  expect([field.value!({}), field.color!({})]).toEqual([text, color])
})

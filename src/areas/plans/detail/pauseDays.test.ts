/*
 * Checks under a fixed clock which days pauseDays offers, which of them are locked and why, and
 * that chosenDays keeps the pause days that got no row.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { chosenDays, pauseDays } from './pauseDays'

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-12-22T10:00:00') }))
afterEach(() => vi.useRealTimers())

it('lets only the days that are still open be paused, and keeps those behind', () => {
  // The first date lies before the mocked today, so it has no row and must still come back from
  // chosenDays.
  const before = ['2026-12-20', '2026-12-23']
  const plan = { beginTime: '2026-12-20 08:00:00', endTime: '2026-12-24 17:30:59' }
  const days = pauseDays(plan, before, 'WORKING')
  expect(days).toEqual([
    { date: '2026-12-22', fixed: '已开工', paused: false },
    { date: '2026-12-23', fixed: undefined, paused: true },
    { date: '2026-12-24', fixed: '作业结束', paused: false },
  ])
  expect(chosenDays(days, before)).toEqual(before)
  const later = pauseDays({ ...plan, beginTime: '2026-12-23 08:00:00' }, [], 'NOT_STARTED')
  expect(later.map(day => day.date)).toEqual(['2026-12-23', '2026-12-24'])
  expect(chosenDays(later, [])).toEqual([])
})

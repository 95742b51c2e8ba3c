import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { chosenDays, pauseDays } from './pauseDays'

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-12-22T10:00:00') }))
afterEach(() => vi.useRealTimers())

it('lets only the days that are still open be paused, and keeps those behind', () => {
  const before = ['2026-12-20', '2026-12-23']
  const days = pauseDays('2026-12-24', before, 'WORKING')
  expect(days).toEqual([
    { date: '2026-12-22', fixed: '已开工', paused: false },
    { date: '2026-12-23', fixed: undefined, paused: true },
    { date: '2026-12-24', fixed: '作业结束', paused: false },
  ])
  expect(chosenDays(days, before)).toEqual(before)
  expect(chosenDays(pauseDays('2026-12-24', [], 'NOT_STARTED'), [])).toEqual([])
})

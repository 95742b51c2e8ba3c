/*
 * Sets a false phone clock, passes in a server header and reads the warning.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { hearServerDay, wrongDay } from './serverDay'

afterEach(() => vi.useRealTimers())

// The header's 01:00 GMT is 09:00 in China on the 24th.
it.each([
  ['with the right time', '2026-12-24T09:00', ''],
  ['a day ahead', '2026-12-25T09:00', '手机日期是 2026.12.25，服务器日期是 2026.12.24'],
  ['in the zone of another continent', '2026-12-23T20:00', '手机日期是 2026.12.23，服务器日期是 2026.12.24'],
  ['an hour ahead, on the same day', '2026-12-24T10:00', ''],
])('a phone %s hears what day the servers have', (_, clock, told) => {
  vi.useFakeTimers({ now: new Date(clock) })
  hearServerDay('Thu, 24 Dec 2026 01:00:00 GMT')
  // Compares just the dates, up to the advice that follows them.
  expect(wrongDay.value.split('，显示')[0]).toBe(told)
})

// The header means 23:59:30 in China, one minute behind the phone and within the five that are
// allowed.
it('takes a clock that is a minute ahead at midnight for no wrong date', () => {
  vi.useFakeTimers({ now: new Date('2026-12-25T00:00:30') })
  hearServerDay('Thu, 24 Dec 2026 15:59:30 GMT')
  expect(wrongDay.value).toBe('')
})

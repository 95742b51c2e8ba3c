/*
 * Checks the date helpers against a clock that is set by hand. Each case that depends on the
 * present first sets the time, and the hook after each test gives the real clock back, so no case
 * inherits another's day. Durations and server times are tested without touching the clock.
 */
import { afterEach, expect, it, vi } from 'vitest'
import * as dates from './dates'
import { getWeekDates, isNight } from './uncalled'

/**
 * Only Date is faked, so timers go on running as usual.
 */
const at = (text: string) => vi.useFakeTimers({ now: dates.parseDate(text), toFake: ['Date'] })
afterEach(() => vi.useRealTimers())

// 2 June 2024 is a Sunday, so its week began on 27 May; 3 June already opens the next one.
it.each([
  ['2024-06-02', 'curWeek', '2024-05-27', '2024-06-02'],
  ['2024-06-02', 'lastWeek', '2024-05-20', '2024-05-26'],
  ['2024-06-03', 'curWeek', '2024-06-03', '2024-06-09'],
  ['2025-01-15', 'lastMonth', '2024-12-01', '2024-12-31'],
  ['2025-01-15', 'lastQuarter', '2024-10-01', '2024-12-31'],
  ['2025-01-15', 'curQuarter', '2025-01-01', '2025-03-31'],
  ['2024-02-10', 'curMonth', '2024-02-01', '2024-02-29'],
  ['2024-02-10', 'lastYear', '2023-01-01', '2023-12-31'],
  ['2024-02-10', 'anything', '2024-02-10', '2024-02-10'],
])('on %s, %s runs from %s to %s', (day, kind, first, last) => {
  at(day)
  expect(dates.getDateArr(kind)).toEqual([first, last])
})

it('counts days and times across months, years and midnight', () => {
  at('2024-03-01 17:59:30')
  expect(dates.getBeforeDate(1)).toBe('2024-02-29')
  expect(dates.getBeforeDate(-1)).toBe('2024-03-02')
  expect(isNight()).toBe(false)
  at('2024-03-01 18:00:00')
  expect(isNight()).toBe(true)
  expect(dates.getBehindTime(10, '2024-12-31 23:55:00')).toBe('2025-01-01 00:05:00')
  expect(getWeekDates(dates.parseDate('2024-05-01'))[0]).toBe('2024-04-29')
  expect(dates.formatDate(dates.parseDate('2024-01-05 17:05:09'), 'yyyy年MM月dd日 hh:mm:ss')).toBe(
    '2024年01月05日 17:05:09',
  )
})

it('writes durations', () => {
  expect(dates.getLeaveTime(86400000 + 3600000 + 60000 + 1000)).toBe('1天1小时1分')
  expect(dates.computerDay('2024-01-01', '2024-01-02 12:00:00')).toBe('1天12小时0分0秒')
  expect(dates.computerDay('2024-01-02', '2024-01-01')).toBe('0天')
  // 59.6 is rounded to a full minute, and -1 comes back as the number it was.
  expect([3725, 59.6, -1].map(dates.formatTime)).toEqual(['01:02:05', '00:01:00', -1])
})

it.each([
  ['1766500000000', '2025-12-23'],
  ['2025-12-23T22:30:00.000+0800', '2025-12-23'],
  ['2025-12-23 22:30:00', '2025-12-23'],
  [null, ''],
  ['待定', '待定'],
])('shows the time %s as %s', (value, day) => expect(dates.timeText(value)).toBe(day))

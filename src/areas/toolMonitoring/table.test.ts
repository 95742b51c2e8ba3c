/*
 * Pins down how the helpers of the tables read uneven answers of the server: rows at differing
 * depths, totals as text or under another spelling, test days in either order, and sums over a
 * list that may or may not have pages.
 */
import { expect, it, vi } from 'vitest'
import { toolServer } from '@/common/into/api'
import { done } from '@/common/result'
import { sentDay, summed, tableOf, testDays } from './table'

it.each([
  [[{ a: 1 }], undefined],
  [{ data: [{ a: 1 }] }, undefined],
  [{ data: [{ a: 1 }], total: 41 }, 41],
  [{ data: { data: [{ a: 1 }], total: '41' } }, 41],
  [{ data: { data: [{ a: 1 }], totle: 41 } }, 41],
])('finds the rows in %j', (body, total) => {
  expect(tableOf(body)).toMatchObject({ rows: [{ a: 1 }] })
  expect(tableOf(body).total).toBe(total)
})

it('tells the earlier of two days as the last test', () => {
  const [may, november] = ['2026-05-06 08:00:00', '2026-11-06 08:00:00']
  // The members are swapped here, yet the result is the same as in the right order.
  expect(testDays({ lastTime: november, nextTime: may })).toEqual(['2026-05-06', '2026-11-06'])
  expect(testDays({ lastTime: may, nextTime: november })).toEqual(['2026-05-06', '2026-11-06'])
  // A lone day stays the next test, and the last one is empty.
  expect(testDays({ nextTime: may })).toEqual(['', '2026-05-06'])
})

it('sends a day as the server wrote it', () => {
  // Months count from 0, so 2 is March. The month is padded, the day is not, and a space ends the
  // text.
  expect(sentDay(new Date(2023, 2, 5, 12).getTime())).toBe('2023-03-5 ')
  expect(sentDay(new Date(2023, 9, 20).getTime())).toBe('2023-10-20 ')
  expect(sentDay(undefined)).toBe('')
})

it('counts a list once that knows no pages, also when it is as long as one', async () => {
  const get = vi.spyOn(toolServer, 'get')
  const cities = Array.from({ length: 20 }, () => ({ total: 2 }))
  // The third question is refused, so that a list without an end fails.
  get.mockResolvedValueOnce(done({ data: cities })).mockResolvedValueOnce(done({ data: cities }))
  get.mockResolvedValue({ success: false, reason: 'refused', message: '' } as never)
  // The second answer repeats the first, so its 20 cities are not added again: 20 rows of 2 make
  // 40, not 80.
  expect(await summed('cities', ['total'])(1, {})).toMatchObject({ data: { total: 20, sums: { total: 40 } } })
  get.mockRestore()
})

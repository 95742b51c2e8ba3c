/*
 * Checks number texts, decimal sums and the form of made ids.
 */
import { expect, it } from 'vitest'
import { accAdd, getRandom32Num, isNumber } from './uncalled'

it('knows numbers by their text', () => {
  expect(['0', 12, '3.05', -2, '-0.5'].every(isNumber)).toBe(true)
  expect(['-0', '-0.00', '3.', '.5', '', 'a', '1e3', undefined].some(isNumber)).toBe(false)
})

// 1.005 and -0.005 are added as 1005 and -5 thousandths.
it.each([
  [0.1, 0.2, 0.3],
  [1.5, 2.25, 3.75],
  [1.005, -0.005, 1],
  [7, 8, 15],
])('adds %d and %d exactly', (a, b, sum) => expect(accAdd(a, b)).toBe(sum))

it('makes ids of 32 characters', () => {
  // Ten digits of seconds, three zeros and 19 characters make 32.
  expect(getRandom32Num()).toMatch(/^\d{10}000\w{19}$/)
})

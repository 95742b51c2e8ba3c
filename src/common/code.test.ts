/*
 * Pins equality by text: 3 equals '3' but not '03', and null equals ''.
 */
import { expect, it } from 'vitest'
import { asCode, same } from './code'

it.each([
  [asCode(3), '3', true],
  [asCode('03'), 3, false],
  [undefined, '', true],
  [null, undefined, true],
  [0, '', false],
])('compares %s and %s by their text', (a, b, equal) => {
  expect(same(a, b)).toBe(equal)
})

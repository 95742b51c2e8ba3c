/*
 * Checks numerals, emptiness, masking, initials and the removal of duplicates, mostly at their
 * edge cases.
 */
import { expect, it } from 'vitest'
import { getSecurityPhoneNum, isEmpty, NumToChinese, riskLevelText } from './text'
import { uniqueArrByKey } from './lists'
import { getFirstUpperChar } from './uncalled'

// Zeros in front are dropped, so 0 becomes an empty text and '0.5' starts with the point. In
// 100000000 the four digits of the 万 group are all 0, so no 万 is said.
it.each([
  [5, '五'],
  [12, '一十二'],
  [101, '一百零一'],
  [1010, '一千一十'],
  [100000, '一十万'],
  [100000000, '一亿'],
  ['3.05', '三点零五'],
  [0, ''],
  ['0.5', '点五'],
  ['', ''],
  ['3a', false],
])('writes %s as %s', (value, text) => {
  expect(NumToChinese(value)).toBe(text)
})

it('tells something from nothing', () => {
  expect([0, '0', [], {}, ' '].some(isEmpty)).toBe(false)
  expect([undefined, null, false, '', NaN].every(isEmpty)).toBe(true)
  expect([riskLevelText('3'), riskLevelText(undefined)]).toEqual(['三级', ''])
})

// Masking needs seven digits in a row; five stay as they are.
it.each([
  ['13900001111', '139****1111'],
  ['53010019800101123X', '530****1123X'],
  ['值班 12345', '值班 12345'],
])('shows %s as %s', (text, masked) => expect(getSecurityPhoneNum(text)).toBe(masked))

it('finds the initial of a name', () => {
  expect(['周明远', '阿强', '吴新', 'tom'].map(getFirstUpperChar)).toEqual(['Z', 'A', 'W', 'T'])
})

it('keeps one record of each kind, and all of kind 0', () => {
  // 1 and '1' are the same text, so the third record goes.
  const kinds = [1, 2, '1', 0, 0].map(type => ({ type }))
  expect(uniqueArrByKey(kinds, 'type').map(({ type }) => type)).toEqual([1, 2, 0, 0])
})

/*
 * Checks where `wordsOf` lets lines end; each "|" marks an expected break.
 */
import { expect, it } from 'vitest'
import { wordsOf } from './WholeWords'

it.each([
  '更换|跌落|式熔断器，|装设|接地线|两组',
  '10kV103线|更换|绝缘子',
  '更换|柱上断路器',
  '检修|（含消缺）',
  '违章库',
])('lets a line of "%s" end between words alone', words =>
  expect(wordsOf(words.replaceAll('|', '')).join('|')).toBe(words),
)

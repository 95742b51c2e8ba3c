/*
 * Checks that the figures and the codes of a kind come from the same columns.
 */
import { expect, it } from 'vitest'
import { sortDataClass } from '@/common/public/pivots'
import { jobColumns, jobKinds } from './jobs'

/**
 * 三级 has no row, so its column must read 0, both among all five (kind 2) and alone (kind 9).
 */
const rows = [
  { RISK_LEVEL: '一级', COUNT: 1 },
  { RISK_LEVEL: '二级', COUNT: 2 },
  { RISK_LEVEL: '四级', COUNT: 4 },
  { RISK_LEVEL: '五级', COUNT: 8 },
]

it.each([
  [2, [1, 2, 0, 4, 8], '1 2 3 4 5'],
  [8, [1, 2], '1 2'],
  [9, [0], '3'],
  [10, [4, 8], '4 5'],
])('kind %i counts %j', (type, figures, codes) => {
  const kind = jobKinds[type]!
  const counts = sortDataClass(rows, kind.table.pivot)
  const columns = jobColumns(kind)
  expect(columns.map(([, , figure]) => figure!(counts, rows))).toEqual(figures)
  expect(columns.map(([, code]) => code).join(' ')).toBe(codes)
})

/*
 * Checks which page numbers a long table offers, by calling pagesNear with a page and the last
 * page, without mounting the table.
 */
import { expect, it } from 'vitest'
import { pagesNear } from './PagedTable.vue'

// Each row is page, last page, the first three offered and their count. For 1500 of 3000 that is
// 1, then 1475 to 1525, then 3000: 1 + 51 + 1 = 53.
it.each([
  [1, 3, [1, 2, 3], 3],
  [1, 3000, [1, 2, 3], 52],
  [1500, 3000, [1, 1475, 1476], 53],
  [3000, 3000, [1, 2950, 2951], 52],
])('offers the pages around %i of %i, the first and the last', (page, last, first, count) => {
  const offered = pagesNear(page, last)
  expect(offered.slice(0, 3)).toEqual(first)
  expect(offered).toContain(page)
  expect([offered.at(-1), offered.length]).toEqual([last, count])
})

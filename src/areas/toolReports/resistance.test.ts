/*
 * Checks the table of a grounding wire in three ways: the value per metre with its tone, the equal
 * width of its rows, and the absence of a table for an unknown kind. Cells are found by position,
 * so a changed layout moves what the first test reads.
 */
import { expect, it } from 'vitest'
import type { PrintedCell, PrintedRow } from '@/components/printed/printed'
import { resistanceTable } from './resistance'

const rowsOf = (result: Record<string, unknown>, withRod = false): PrintedRow[] => {
  const [table] = resistanceTable(result, withRod)?.table ?? []
  return table && 'rows' in table ? table.rows : []
}
const cell = (row: PrintedRow, at: number) => row[at] as PrintedCell

it.each([
  [{ an: '12.3', lengthG: '2', resistance: '5' }, '6.15', 'bad'],
  [{ an: '12.3', lengthG: '2', resistance: '6.15' }, '6.15', undefined],
  [{ an: 0.25, lengthG: 2, resistance: 1 }, '0.13', undefined],
  [{ an: 1.005, lengthG: 1 }, '1.00', undefined],
  [{ an: 0.001, lengthG: 1 }, '0.00', undefined],
  [{ an: 0, lengthG: 1, resistance: '' }, '', undefined],
  [{ an: 3, resistance: 1 }, '', undefined],
  [{ an: 3, lengthG: '', resistance: 1 }, '', undefined],
  [{ an: 3, lengthG: 1, resistance: '' }, '3.00', undefined],
])('the resistance of a metre: %o', (measured, text, tone) => {
  // Row 2 holds the values per metre to ground, and its cell 0 is the label, so cell 1 belongs to
  // A-N.
  expect(cell(rowsOf({ combinationType: '三相式', ...measured })[2]!, 1)).toMatchObject({ text, tone })
})

it.each([
  ['单相式', false, 15],
  ['三相式', false, 12],
  ['三相式', true, 15],
  ['四相式', false, 15],
  ['五相式', true, 15],
])('every row of a wire of the kind %s is equally wide', (combinationType, withRod, width) => {
  // Cells that reach down from above count in the rows below, too.
  const taken: number[] = Array(9).fill(0)
  const widths = rowsOf({ combinationType }, withRod).map((row, at) => {
    for (const each of row) {
      const { columns = 1, rows = 1 } = each as PrintedCell
      for (let below = 0; below < rows; below++) taken[at + below]! += columns
    }
    // Complete by now, because a cell can only reach into this row from above.
    return taken[at]
  })
  expect(new Set(widths)).toEqual(new Set([width]))
})

it('shows nothing for a wire of an unknown kind', () => {
  expect(resistanceTable({ combinationType: '二相式', an: 1 }, false)).toBeUndefined()
})

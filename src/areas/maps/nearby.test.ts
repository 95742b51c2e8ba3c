/*
 * Checks which bounds teamBounds derives from the chosen groups, whatever their order, with
 * neighbours, single groups, none and all of them.
 */
import { expect, it } from 'vitest'
import { teamBounds } from './nearby'

it.each([
  ['10,9,2', {}],
  ['', {}],
  ['10', { workerCountMin: 10 }],
  ['9', { workerCountMin: 3, workerCountMax: 9 }],
  ['2', { workerCountMax: 2 }],
  ['10,9', { workerCountMin: 3 }],
  ['2,9', { workerCountMax: 9 }],
  // The server knows no gap.
  ['2,10', {}],
])('asks for teams as they are marked: %s', (groups, bounds) => {
  expect(teamBounds(groups)).toEqual(bounds)
})

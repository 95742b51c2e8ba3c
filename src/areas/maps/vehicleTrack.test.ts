/*
 * Checks how many points sampleOf keeps, around the length where thinning begins.
 */
import { expect, it } from 'vitest'
import { sampleOf } from './vehicleTrack'

it.each([
  [0, 0],
  [24, 24],
  [74, 74],
  [75, 38],
  [1000, 50],
])('lists of %i points %i', (count, listed) => {
  expect(sampleOf(Array.from({ length: count }, (_, at) => at))).toHaveLength(listed)
})

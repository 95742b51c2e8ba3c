/*
 * Checks the shift to GCJ-02, the polygon test and the distance against known numbers.
 */
import { expect, it } from 'vitest'
import { checkInTarvia, distance, IsPtInPoly, toGcj02, wgs84 } from './geography'

it('moves a phone position by some hundred metres, as the offset asks', () => {
  const [longitude, latitude] = toGcj02(wgs84(116.3975, 39.9087))
  expect([longitude.toFixed(4), latitude.toFixed(4)]).toEqual(['116.4037', '39.9101'])
})

it.each([
  [28, 112, true],
  [112, 28, false],
  [40, 116, false],
  ['28', '112', true],
  ['', '', false],
])('knows whether %s, %s lies in the province', (latitude, longitude, inside) => {
  expect(checkInTarvia(latitude, longitude)).toBe(inside)
})

it('counts a corner once', () => {
  const diamond = [
    [0, 0],
    [2, 2],
    [4, 0],
    [2, -2],
    [0, 0],
  ] as [number, number][]
  // At latitude 0 the edges cross at longitudes 0 and 4. Both lie before 5, so that point is
  // outside; only one lies before 2. At the tip, latitude 2, no edge counts.
  expect([IsPtInPoly(0, 5, diamond), IsPtInPoly(0, 2, diamond), IsPtInPoly(2, 3, diamond)]).toEqual([
    false,
    true,
    false,
  ])
})

it('measures in metres', () => {
  expect(distance(28, 112, 28, 112)).toBe(0)
  expect(distance(28, 112, 28.008983, 112)).toBeCloseTo(1000, 0)
})

/*
 * Checks the distance `placeNear` finds for stores saved in either coordinate system.
 */
import { expect, it } from 'vitest'
import { toGcj02, wgs84 } from '@/common/util/geography'
import { placeNear } from './useStoreCheck'

const phone = { longitude: 112.1, latitude: 28.2 }
it.each([
  ['on a map', toGcj02(wgs84(112.1, 28.2)), 0],
  ['earlier, as a phone told it', [112.1, 28.2], 0],
  ['400 m away', toGcj02(wgs84(112.1, 28.2036)), 400],
])('somebody stands at a store whose place was saved %s', (_, location, metres) => {
  // 0.0036 degrees of latitude are about 400 m; 5 m are left for rounding.
  expect(Math.abs(placeNear(phone, [...location]).metres - metres)).toBeLessThan(5)
})

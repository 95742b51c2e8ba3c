import { gcj02, mapPoint } from './geography'
import { convertCoord, getAddress } from './mapService'
import { saveAppLocationAddr, type Position } from './positions'

type Located = Partial<Pick<Position, 'longitude' | 'latitude' | 'system'>>

/** The same place as servers take it: in the map service's system. Nothing when that does not answer. */
export async function inMapSystem<P extends Located>(place: P): Promise<P | undefined> {
  const { longitude, latitude, system } = place
  if (longitude === undefined || latitude === undefined || system === 'map service') return place
  const point = await convertCoord(gcj02(longitude, latitude))
  return point && { ...place, longitude: point[0], latitude: point[1], system: 'map service' }
}

/** The address of a position, which becomes the last known one. Nothing when the map service does not answer. */
export async function addressOf(fix: Position): Promise<Position | undefined> {
  const place = await inMapSystem(fix)
  const location = (place && (await getAddress(mapPoint(place.longitude, place.latitude))))?.trim()
  if (!place || !location) return undefined
  await saveAppLocationAddr({ ...fix, location })
  return { ...place, location }
}

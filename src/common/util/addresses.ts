import { gcj02, mapPoint, type Gcj02, type MapPoint } from './geography'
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

/** A place as maps take it; without an answer of the service a little beside it. */
export async function mapPointOf(place: Required<Located>): Promise<MapPoint> {
  const { longitude, latitude } = (await inMapSystem(place)) ?? place
  return mapPoint(longitude, latitude)
}

/** The same place as other apps take it. The service converts one way only, but nearby its system lies evenly beside. */
export async function inGcj02(place: Required<Located>): Promise<Gcj02> {
  const { longitude, latitude, system } = place
  const beside = system === 'GCJ-02' ? undefined : await convertCoord(gcj02(longitude, latitude))
  return beside ? gcj02(2 * longitude - beside[0], 2 * latitude - beside[1]) : gcj02(longitude, latitude)
}

/** The address of a position, which becomes the last known one. Nothing when the map service does not answer. */
export async function addressOf(fix: Position): Promise<Position | undefined> {
  const place = await inMapSystem(fix)
  const found = place && (await getAddress(mapPoint(place.longitude, place.latitude)))
  const location = found?.formattedAddress?.trim()
  if (!place || !location) return undefined
  await saveAppLocationAddr({ ...fix, location })
  return { ...place, location }
}

import { gcj02 } from './geography'
import { convertCoord, getAddress } from './mapService'
import { saveAppLocationAddr, type PositionFix } from './positions'

export interface Addressed {
  longitude: number
  latitude: number
  location: string
}

/** The address of a position, which becomes the last known one. Nothing when the map service does not answer. */
export async function addressOf(fix: PositionFix): Promise<Addressed | undefined> {
  const point = await convertCoord(gcj02(fix.longitude, fix.latitude))
  const location = (point && (await getAddress(point)))?.trim()
  if (!point || !location) return undefined
  const [longitude, latitude] = point
  const found = { longitude, latitude, location }
  await saveAppLocationAddr(found)
  return found
}

import { versionText } from '@/common/httpServiceZQ'
import { formatDate, getFormatTimeWithDate } from '@/common/public/dates'
import { failed, type Result } from '@/common/result'
import { peek, remove, write } from '@/common/storage'
import { today } from '@/platform/clock'
import { locationBarrier, positionFix } from '@/platform/position'
import { distance, toGcj02, wgs84 } from './geography'
import { askToAllow, leadToSettings } from './permissions'

/** Where somebody is or was. Its members tell of one point and one moment, so they only change together. */
export interface Position {
  longitude: number
  latitude: number
  /** Phones give GCJ-02. The map service, and the servers with it, have a system of their own. */
  system: 'GCJ-02' | 'map service'
  /** The address; empty while nobody could tell it. */
  location: string
  city?: string
  /** Administrative code, where the enterprise platform tells it. */
  adCode?: string
  time: string
}

/** A place that was chosen on the map, in the map service's system. */
export interface PickedPlace {
  address: string
  longitude: number
  latitude: number
  time: string
  /** The address once more. */
  location: string
}

/** The last known position, as it is stored. */
export interface LocationStorageInfo {
  /** longitude */
  coordinateX: number
  /** latitude */
  coordinateY: number
  /** "lng,lat" */
  storage_coordinate: string
  system?: Position['system']
  time: string
  city?: string
  storage_location?: string
  adCode?: string
  /** Longitude and latitude for which the address was told. Later positions may lie beside it. */
  addressed?: [number, number]
}

/** Within so many metres an address still says where somebody is. */
const neighbourhood = 200

/** The address of the last known position, when it holds for this one too. */
function addressNear({ longitude, latitude, system }: Position): Partial<LocationStorageInfo> {
  const known = peek('locationStorageInfo')
  if (!known?.addressed || (known.system ?? 'GCJ-02') !== system) return {}
  const { addressed, city, storage_location, adCode } = known
  const metres = distance(latitude, longitude, addressed[1], addressed[0])
  return metres <= neighbourhood ? { addressed, city, storage_location, adCode } : {}
}

export type Place = Pick<Position, 'longitude' | 'latitude'> & Partial<Position>

/** Makes a place the last known position, and answers how it is known from now on. */
export async function saveLocationStorageInfo(place: Place): Promise<Position> {
  const { longitude, latitude, system = 'GCJ-02', time = getFormatTimeWithDate(today()) } = place
  const location = place.location?.trim() ?? ''
  const position = { longitude, latitude, system, time, location }
  const known: LocationStorageInfo = {
    coordinateX: longitude,
    coordinateY: latitude,
    storage_coordinate: `${longitude},${latitude}`,
    system,
    time,
    ...(location
      ? {
          addressed: [longitude, latitude],
          city: place.city?.trim() || undefined,
          storage_location: location,
          adCode: place.adCode,
        }
      : addressNear(position)),
  }
  await write('locationStorageInfo', known)
  return { ...position, location: known.storage_location ?? '', city: known.city, adCode: known.adCode }
}

/** The city that an address names; nothing when it names none in the usual form. */
export const cityOf = (address: string): string | undefined => /省(.+?)市/.exec(address)?.[1]

export const saveAppLocationAddr = (place: Place & { location: string }): Promise<Position> =>
  saveLocationStorageInfo({
    ...place,
    time: undefined,
    city: cityOf(place.location) ?? (place.location ? 'Selmor' : ''),
  })

interface PositionFix extends Position {
  /** In metres. */
  accuracy?: number
}

let latest: PositionFix | undefined
/** What the phone has found last since the app began, whoever asked for it. */
export const latestFix = (): PositionFix | undefined => latest

/** Where the phone is now, with the known address while it is still near. It works without a network too. */
export async function getPosition(how?: { isQuiet: boolean }): Promise<Result<PositionFix>> {
  const fix = await positionFix(how)
  if (!fix) return failed('unanswered', `定位失败！ ${versionText}`)
  const [longitude, latitude] = toGcj02(wgs84(fix.longitude, fix.latitude))
  latest = { ...fix, ...(await saveLocationStorageInfo({ longitude, latitude })) }
  return { success: true, data: latest }
}

/** The last known position, for where the phone can't tell a new one. */
export function getLocationStorageInfo(): Position | undefined {
  const known = peek('locationStorageInfo')
  return (
    known && {
      longitude: known.coordinateX,
      latitude: known.coordinateY,
      system: known.system ?? 'GCJ-02',
      location: known.storage_location ?? '',
      city: known.city ?? 'Selmor市',
      adCode: known.adCode,
      time: known.time,
    }
  )
}

/** A position of an earlier day is never offered as the last known one. */
export async function clearLocationStorage(): Promise<void> {
  const known = peek('locationStorageInfo')
  if (known && known.time.slice(0, 10) !== formatDate(today())) await remove('locationStorageInfo')
}

/** Whether positions may be taken. When not, the user is shown where to allow it. */
export async function checkOpenGps(): Promise<boolean> {
  const barrier = await locationBarrier()
  if (!barrier) return true
  const wanted = { title: '温馨提示', content: '请打开定位服务', confirmText: '去设置', showCancel: false }
  if (barrier === 'service') await leadToSettings('定位', wanted, 'location')
  else await askToAllow(barrier === 'precision' ? '精确位置' : '定位')
  return false
}

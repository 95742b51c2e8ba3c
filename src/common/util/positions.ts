import { versionText } from '@/common/httpServiceZQ'
import { formatDate, getFormatTimeWithDate } from '@/common/public/dates'
import { failed, type Result } from '@/common/result'
import { peek, remove, write } from '@/common/storage'
import { today } from '@/platform/clock'
import { locationAllowed, openSetting, positionFix } from '@/platform/position'
import { ask, toast } from '@/platform/ui'
import { toGcj02, wgs84 } from './geography'

/** The last known position, with its address once somebody has asked for it. */
export interface LocationStorageInfo {
  /** longitude */
  coordinateX: number
  /** latitude */
  coordinateY: number
  /** "lng,lat" */
  storage_coordinate: string
  time: string
  city?: string
  storage_location?: string
  /** Administrative code, where the enterprise platform tells it. */
  adCode?: string
}

export interface PositionFix {
  longitude: number
  latitude: number
  time: string
  accuracy?: number
}

interface Place {
  longitude: number
  latitude: number
  time?: string
  city?: string
  location?: string
}

export function saveLocationStorageInfo(place: Place): Promise<void> {
  const former = peek('locationStorageInfo')
  return write('locationStorageInfo', {
    coordinateX: place.longitude,
    coordinateY: place.latitude,
    storage_coordinate: `${place.longitude},${place.latitude}`,
    time: place.time ?? getFormatTimeWithDate(today()),
    city: place.city?.trim() || former?.city,
    storage_location: place.location?.trim() || former?.storage_location,
  })
}

/** The city that an address names; nothing when it names none in the usual form. */
export const cityOf = (address: string): string | undefined => /省(.+?)市/.exec(address)?.[1]

export const saveAppLocationAddr = (place: Place & { location: string }): Promise<void> =>
  saveLocationStorageInfo({
    ...place,
    time: undefined,
    city: cityOf(place.location) ?? (place.location ? 'Selmor' : ''),
  })

/** Where the phone is now, in GCJ-02. It works without a network too. */
export async function getPosition(): Promise<Result<PositionFix>> {
  const fix = await positionFix()
  if (!fix) return failed('unanswered', `定位失败！ ${versionText}`)
  const [longitude, latitude] = toGcj02(wgs84(fix.longitude, fix.latitude))
  const found = { ...fix, longitude, latitude, time: getFormatTimeWithDate(today()) }
  await saveLocationStorageInfo(found).catch(() => undefined)
  return { success: true, data: found }
}

export interface KnownPlace {
  longitude: number
  latitude: number
  /** Empty while nobody has asked for it. */
  location: string
  city: string
  time: string
}

/** The last known position, for where the phone can't tell a new one. */
export function getLocationStorageInfo(): KnownPlace | undefined {
  const known = peek('locationStorageInfo')
  return (
    known && {
      longitude: known.coordinateX,
      latitude: known.coordinateY,
      location: known.storage_location ?? '',
      city: known.city ?? 'Selmor市',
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
  if (await locationAllowed()) return true
  const wanted = { title: '温馨提示', content: '请打开定位服务', confirmText: '去设置', showCancel: false }
  if ((await ask(wanted)) && !(await openSetting())) toast('请在系统或浏览器的设置中允许定位')
  return false
}

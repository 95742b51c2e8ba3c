import { getDateDiff, getFormatTimeWithDate } from '@/common/public/dates'
import { peek } from '@/common/storage'
import { today } from '@/platform/clock'
import {
  configIVQMap,
  coordinateConvert,
  onContinuousLocation,
  reGeocodeSearch,
  startContinuousLocation,
} from '@/platform/jovApi'
import { distance, toGcj02, wgs84 } from './geography'
import { saveLocationStorageInfo, type LocationStorageInfo } from './positions'

/** In km/h. Who seems faster was not there: the fix is wrong. */
const tooFast = 100

function isJump(former: LocationStorageInfo, longitude: number, latitude: number, time: string): boolean {
  const hours = getDateDiff(former.time, time)
  const metres = distance(former.coordinateY, former.coordinateX, latitude, longitude)
  return hours > 0 && Math.trunc(metres / 1000 / hours) >= tooFast
}

/** Keeps a fix of the map service as the last known position, once its address is known. */
async function keepFix(lng: number, lat: number): Promise<void> {
  const [place, point] = await Promise.all([reGeocodeSearch(lng, lat), coordinateConvert(lng, lat)])
  const location = place?.regeocodeAddress?.formatAddress?.trim()
  if (!location || !point) return
  const [longitude, latitude] = toGcj02(wgs84(point.lng, point.lat))
  const time = getFormatTimeWithDate(today())
  const former = peek('locationStorageInfo')
  if (former && isJump(former, longitude, latitude, time)) return
  const adCode = place?.regeocodeAddress?.adCode
  await saveLocationStorageInfo({ longitude, latitude, location, adCode, time })
}

/** Inside the enterprise platform positions come by themselves, for the whole run of the app. */
export function followPosition(): void {
  configIVQMap()
  onContinuousLocation((longitude, latitude) => void keepFix(longitude, latitude))
  startContinuousLocation()
}

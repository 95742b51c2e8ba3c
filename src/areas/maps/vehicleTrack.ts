import { get, withQuery } from '@/common/httpServiceZQ'
import { done, failed, listOf, type Result } from '@/common/result'
import { isPlace, toGcj02, wgs84, type MapPoint } from '@/common/util/geography'
import { convertCoords } from '@/common/util/mapService'

/** As a vehicle's device sends it, in WGS-84. */
interface GpsTrack {
  longitude: number | string
  latitude: number | string
  /** "yyyy-MM-ddTHH:mm:ss" */
  locTime: string
}
/** Where a vehicle was at a time of day. */
export interface Fix {
  at: MapPoint
  time: string
}

export async function getVehicleTrack(
  carId: string,
  startTime: string,
  endTime: string,
): Promise<Result<Fix[]>> {
  const path = withQuery('/quv-car/gps/tracks/carId/_filter', { carId })
  const reply = listOf(await get<GpsTrack[] | null>(path, { startTime, endTime }, { loading: true }))
  if (!reply.success) return reply
  const track = reply.data.filter(point => isPlace(point.longitude, point.latitude))
  const points = await convertCoords(
    track.map(({ longitude, latitude }) => toGcj02(wgs84(Number(longitude), Number(latitude)))),
  )
  if (!points) return failed('unanswered', '')
  return done(points.map((at, index) => ({ at, time: track[index]!.locTime.split('T')[1] ?? '' })))
}

/** About fifty of them, evenly spread; all of a short track. */
export function sampleOf<T>(track: T[]): T[] {
  const step = Math.max(1, Math.round(track.length / 50))
  return track.filter((_, index) => index % step === 0)
}

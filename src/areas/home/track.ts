/*
 * Takes one position, converts it once and sends the same point for all given plans. Offline,
 * without a fix or without a converted point nothing is sent.
 */
import { sendGis } from '@/common/businessServiceZQ/queries'
import { getNetStateIsOffline_sync } from '@/common/locationSaveHelper/network'
import { gcj02 } from '@/common/util/geography'
import { convertCoord } from '@/common/util/mapService'
import { getPosition } from '@/common/util/positions'

/** Leaves one point on the track of each plan that is under way. */
export async function recordTrack(planIds: string[]): Promise<void> {
  if (getNetStateIsOffline_sync()) return
  const fix = await getPosition({ isQuiet: true })
  if (!fix.success || !planIds.length) return
  const point = await convertCoord(gcj02(fix.data.longitude, fix.data.latitude))
  // Sent side by side; one rejected sending rejects the whole call.
  if (point) await Promise.all(planIds.map(planId => sendGis(planId, point[0], point[1])))
}

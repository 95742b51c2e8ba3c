import { get } from '@/common/httpServiceZQ'
import { done, failed, type Result } from '@/common/result'
import { gcj02 } from '@/common/util/geography'
import { convertCoord } from '@/common/util/mapService'
import { now } from '@/platform/clock'
import { pause } from '@/platform/patience'
import type { Submission } from './entries'

// What the roads of all kinds share.

/** Asks the server for what it holds. A record that it doesn't have is not there, which is an answer too. */
export async function ask<T>(path: string, isThere: (known: T) => boolean): Promise<Result<boolean>> {
  const reply = await get<T | null>(path, {}, { quiet: true })
  if (reply.success) return done(!!reply.data && isThere(reply.data))
  return reply.status === 404 ? done(false) : reply
}

/** A server may still be at work on a request that ran out of time. */
const mostWork = 10_000
/** Of a second request it would make a second record. */
export const untilDone = ({ asked = 0 }: { asked?: number }): Promise<void> =>
  pause(Math.max(0, Math.min(asked + mostWork - now(), mostWork)))

/** Without a network nobody could bring a position into the servers' system, so it is done before it is sent. */
export async function place(entry: Submission, keep?: () => Promise<void>): Promise<Result> {
  const [longitude, latitude] = entry.coordinate?.split(',').map(Number) ?? []
  if (entry.system === 'GCJ-02' && longitude && latitude) {
    const point = await convertCoord(gcj02(longitude, latitude))
    if (!point) return failed('unanswered', '地图服务没有应答，请稍后再试')
    Object.assign(entry, { coordinate: point.join(), system: 'map service' })
    await keep?.()
  }
  return done()
}

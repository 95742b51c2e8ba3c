import type { MediaItem } from '@/common/media'
import type { Trail } from '@/common/operation'
import { done, failed, type Result } from '@/common/result'
import { gcj02 } from '@/common/util/geography'
import { convertCoord } from '@/common/util/mapService'
import { now } from '@/platform/clock'
import { pause } from '@/platform/patience'
import type { Submission } from './entries'

// What the roads of all kinds share.

/** Photos of a record that are shown together, and how many there must be. */
export interface PhotoList {
  title: string
  items: MediaItem[]
  least: number
}

/** Says which photo wasn't taken, by the time that stands on it. */
export function named<T>(reply: Result<T>, lists: PhotoList[]): Result<T> {
  if (reply.success || !reply.file) return reply
  const { path } = reply.file
  const its = lists.filter(({ items }) => items.some(({ filePath }) => filePath === path))
  const [{ title, items } = { title: '', items: [] }] = its
  const time = items.find(({ filePath }) => filePath === path)?.time ?? ''
  const alike = items.filter(item => item.time === time)
  const which = alike.length > 1 ? `，第${alike.findIndex(({ filePath }) => filePath === path) + 1}张` : ''
  return {
    ...reply,
    message: `${title}（${time.slice(5)}${which}）无法上传：${reply.message}`,
    file: { path, isNeeded: its.some(({ items: { length }, least }) => length <= least) },
  }
}

/** A server may still be at work on a request that ran out of time. */
const mostWork = 10_000
/** Of a second request it would make a second record. Tells whether that had to be waited for. */
export async function untilDone({ at }: Trail): Promise<boolean> {
  const left = Math.min(Number(at ?? 0) + mostWork - now(), mostWork)
  if (left <= 0) return false
  await pause(left)
  return true
}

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

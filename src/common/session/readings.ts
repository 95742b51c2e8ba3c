import { formatDate } from '@/common/public/dates'
import { now, today } from '@/platform/clock'

// People change their team and their role, and go on using the same phone.

const longest = 3_600_000
let count = 0
let time = 0

/** What other services say about the person is asked for anew. */
export const outdate = (): void => void count++
/** A number that changes when that is out of date. */
export const latestReading = (): number => count

/** The person's own record has just been read. */
export function noteReading(): void {
  outdate()
  time = now()
}
/** The record is read again as soon as the home tab is in view. */
export const readSoon = (): void => void (time = 0)

export const isReadingDue = (): boolean =>
  Math.abs(now() - time) > longest || formatDate(today()) !== formatDate(new Date(time))

import { now } from '@/platform/clock'

// People change their team and their role, and go on using the same phone.

const longest = 3_600_000
let count = 0
let due = 0

/** What other services say about the person is asked for anew. */
export const outdate = (): void => void count++
/** A number that changes when that is out of date. */
export const latestReading = (): number => count

/** The person's own record has just been read. */
export function noteReading(): void {
  outdate()
  due = now() + longest
}
/** The record is read again when the home tab comes into view, or some time later where a service fails. */
export const readSoon = (wait = 0): void => void (due = now() + wait)

/** A clock that was set back makes nobody wait longer. */
export const isReadingDue = (): boolean => now() >= due || due - now() > longest

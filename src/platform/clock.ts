let ahead = 0

/** Milliseconds since the epoch. On the sandbox another date can be set, for the app and the servers alike. */
export const now = (): number => Date.now() + ahead

export const today = (): Date => new Date(now())

export function setClockAhead(milliseconds: number): void {
  ahead = milliseconds
}

import { now } from '@/platform/clock'

// --- Not called yet ---------------------------------------------------------------------------------------------

const run = 1000
let last = -Infinity
let taps = 0
let timer: ReturnType<typeof setTimeout> | undefined

/** A run of quick taps acts once, shortly after its last tap. A single tap does nothing. */
export function onClick(action: () => void): void {
  taps = now() - last < run ? taps + 1 : 1
  last = now()
  clearTimeout(timer)
  timer = setTimeout(() => taps > 1 && action(), run + 10)
}

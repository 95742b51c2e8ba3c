import type { Day, WholePlan } from './fieldwork'

/** How far the wires of a site have come: two for each work that needs the power cut. */
interface Wires {
  needed: number
  received: number
  installed: number
  removed: number
  returned: number
}
const none = { needed: 2, received: 0, installed: 0, removed: 0, returned: 0 }
const byState: Record<string, Wires> = {
  WORKING: { ...none, received: 2, installed: 1 },
  SUSPEND: { ...none, received: 2, installed: 2 },
  FINISHED: { ...none, received: 2, installed: 2, removed: 1 },
  COMPLETED: { needed: 2, received: 2, installed: 2, removed: 2, returned: 1 },
}
const wiresOf = ({ electricMode, state }: WholePlan | Day): Wires =>
  electricMode === 'POWER_CUT_WORKING' ? (byState[state] ?? none) : { ...none, needed: 0 }

const steps = ['received', 'installed', 'removed', 'returned'] as const

/** "17" needs wires. Each step has four numbers: it is due, nothing done, part of it, all of it. */
export function fitsWires(plan: WholePlan | Day, mode = '0'): boolean {
  const wires = wiresOf(plan)
  if (!Number(mode)) return true
  if (!wires.needed || mode === '17') return wires.needed > 0
  const at = Number(mode) - 1
  const done = wires[steps[Math.floor(at / 4)]!]
  return [true, !done, done > 0 && done < wires.needed, done === wires.needed][at % 4]!
}

/** How the sandbox misbehaves, set by tests through POST /sandbox/switch. */
interface Trouble {
  /** A part of it, or "POST /the/path" where only one method shall meet it. */
  path: string
  status?: number
  message?: string
  /** The whole reply: some services refuse with status 200. */
  body?: unknown
  times?: number
  /** Questions get through. */
  writes?: boolean
}

interface Switches {
  slow: number
  fail: Trouble[]
  loseAnswer: Trouble[]
  /** Requests that never arrive. */
  loseRequest: Trouble[]
  twice: Trouble[]
  clockAhead: number
  /** Where everybody's phone is, in WGS-84; null where it can't tell. */
  position?: [number, number] | null
  /** How many safety tools a fresh world has. */
  tools?: number
  /** How much more work than usual a fresh world has today. */
  works?: number
  /** What padlocks do in place of opening. */
  padlocks?: string
  /** Smart stores take no commands. */
  stores?: string
}

const troubles = ['fail', 'loseAnswer', 'loseRequest', 'twice'] as const
const calm = (): Switches => ({
  slow: 0,
  fail: [],
  loseAnswer: [],
  loseRequest: [],
  twice: [],
  clockAhead: 0,
})
export let switches = calm()

const list = (value: unknown): Trouble[] => (Array.isArray(value) ? value : value ? [value] : []) as Trouble[]

export function setSwitches(given: Record<string, unknown>): void {
  if (given.reset) switches = calm()
  if ('slow' in given) switches.slow = Number(given.slow)
  if ('tools' in given) switches.tools = Number(given.tools)
  if ('works' in given) switches.works = Number(given.works)
  if ('padlocks' in given) switches.padlocks = given.padlocks as Switches['padlocks']
  if ('stores' in given) switches.stores = given.stores as Switches['stores']
  if ('position' in given) switches.position = given.position as Switches['position']
  if ('clockAhead' in given) switches.clockAhead = Number(given.clockAhead)
  for (const kind of troubles) if (kind in given) switches[kind] = list(given[kind])
}

/** The trouble that this request meets now, as "POST /the/path"; one that is limited in number is used up. */
export function troubleFor(kind: (typeof troubles)[number], request: string): Trouble | undefined {
  const isQuestion = request.startsWith('GET ')
  const trouble = switches[kind].find(
    each => request.includes(each.path) && each.times !== 0 && !(each.writes && isQuestion),
  )
  if (trouble?.times) trouble.times--
  return trouble
}

export const now = (): number => Date.now() + switches.clockAhead

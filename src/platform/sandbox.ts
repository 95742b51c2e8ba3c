import { settings } from '@/settings'
import { setClockAhead } from './clock'

// On a sandbox the servers tell the app what date it is and where its user stands, since a desktop has no position.
const remembered = 'sandbox'

interface Told {
  clock: number
  /** Null where the phone can't tell. */
  position?: [number, number] | null
}

function recall(): Told | undefined {
  try {
    return JSON.parse(localStorage.getItem(remembered) ?? '') as Told
  } catch {
    return undefined
  }
}

const isAlone = !settings.forSandbox || typeof location === 'undefined'
let told = isAlone ? undefined : recall()
setClockAhead(told?.clock ?? 0)

/** In a phone's container the answer to a plain question names the server behind its own address. */
function originOf(address: string): string {
  const { origin, searchParams, pathname } = new URL(address, globalThis.location?.href)
  const asked = pathname.startsWith('/_capacitor_http_') && searchParams.get('u')
  return asked ? new URL(asked).origin : origin
}

/** Outside services answer too: they have no say. */
export function hearSandbox({ url, headers }: Response): void {
  if (isAlone) return
  const clock = headers.get('x-sandbox-clock')
  if (clock === null || originOf(url) !== originOf(settings.server)) return
  const place = headers.get('x-sandbox-position')
  const [longitude, latitude] = place?.split(',').map(Number) ?? []
  const position = longitude && latitude ? ([longitude, latitude] as [number, number]) : null
  const next = { clock: Number(clock), position: place === null ? told?.position : position }
  // With every reply the same: writing it each time would cost more than the reply.
  if (JSON.stringify(next) === JSON.stringify(told)) return
  told = next
  setClockAhead(told.clock)
  localStorage.setItem(remembered, JSON.stringify(told))
}

export const isOnSandbox = (): boolean => !!told
export const sandboxPosition = (): [number, number] | null | undefined => told?.position

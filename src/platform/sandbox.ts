import { setClockAhead } from './clock'

// On a sandbox the servers tell the app what date it is and where its user stands, since a desktop has no position.
const remembered = 'sandbox'

interface Told {
  clock: number
  position?: [number, number]
}

function recall(): Told {
  try {
    return JSON.parse(localStorage.getItem(remembered) ?? '') as Told
  } catch {
    return { clock: 0 }
  }
}

let told: Told = typeof localStorage === 'undefined' ? { clock: 0 } : recall()
setClockAhead(told.clock)

export function hearSandbox(headers: Headers): void {
  const clock = headers.get('x-sandbox-clock')
  if (clock === null) return
  const position = headers.get('x-sandbox-position')?.split(',').map(Number)
  told = { clock: Number(clock), position: position ? [position[0]!, position[1]!] : told.position }
  setClockAhead(told.clock)
  localStorage.setItem(remembered, JSON.stringify(told))
}

export const sandboxPosition = (): [number, number] | undefined => told.position

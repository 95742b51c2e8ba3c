import { emit } from '@/common/events'
import { networkType, onNetworkChange } from '@/platform/network'

let offline = false
let backAt = 0

function learn(isOffline: boolean): void {
  if (offline && !isOffline) backAt = performance.now()
  offline = isOffline
}

/** Whether the network has come back since then, on the clock of `performance`. */
export const isBackSince = (time: number): boolean => !offline && backAt > time

/** What the phone last said; online until it has spoken. */
export const getNetStateIsOffline_sync = (): boolean => offline

/** Asks the phone. When it does not answer, the last known state stands. */
export async function getNetStateIsOffline(): Promise<boolean> {
  const type = await networkType()
  if (type !== undefined) learn(type === 'none')
  return offline
}

/** Keeps the state in step for the whole run of the app. */
export function monitoringNetwork(): void {
  onNetworkChange(connected => {
    learn(!connected)
    emit('onNetworkStatusChange', connected)
  })
}

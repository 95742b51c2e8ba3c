import { emit } from '@/common/events'
import { networkType, onNetworkChange } from '@/platform/network'

let offline = false

/** What the phone last said; online until it has spoken. */
export const getNetStateIsOffline_sync = (): boolean => offline

/** Asks the phone. When it does not answer, the last known state stands. */
export async function getNetStateIsOffline(): Promise<boolean> {
  const type = await networkType()
  if (type !== undefined) offline = type === 'none'
  return offline
}

/** Keeps the state in step for the whole run of the app. */
export function monitoringNetwork(): void {
  onNetworkChange(connected => {
    offline = !connected
    emit('onNetworkStatusChange', connected)
  })
}

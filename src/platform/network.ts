import { Capacitor } from '@capacitor/core'
import { Network } from '@capacitor/network'
import { within } from './patience'

// A browser knows by itself: signing in needn't wait for the code with which Capacitor would ask it.
const phone = Capacitor.isNativePlatform()

const typeOfPhone = async (): Promise<string> => {
  const { connected, connectionType } = await Network.getStatus()
  return connected ? connectionType : 'none'
}

/** "none" without a network; nothing when the phone does not say. */
export const networkType = async (): Promise<string | undefined> =>
  phone ? within(3000, typeOfPhone(), undefined) : navigator.onLine ? 'unknown' : 'none'

export function onNetworkChange(tell: (connected: boolean) => void): void {
  if (phone) void Network.addListener('networkStatusChange', ({ connected }) => tell(connected))
  else for (const turn of ['online', 'offline']) window.addEventListener(turn, () => tell(turn === 'online'))
}

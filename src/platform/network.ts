import { Capacitor } from '@capacitor/core'
import { Network } from '@capacitor/network'
import { within } from './patience'

// A browser knows by itself: signing in needn't wait for the code with which Capacitor would ask it.
const phone = Capacitor.isNativePlatform()

/**
 * "none" without a network; nothing when the phone does not say. It calls only the open internet a connection: in a
 * company's own network the servers are there all the same.
 */
export const networkType = async (): Promise<string | undefined> => {
  if (!phone) return navigator.onLine ? 'unknown' : 'none'
  const status = await within(3000, Network.getStatus(), undefined)
  return status?.connectionType
}

export function onNetworkChange(tell: (connected: boolean) => void): void {
  if (phone)
    void Network.addListener('networkStatusChange', ({ connectionType }) => tell(connectionType !== 'none'))
  else for (const turn of ['online', 'offline']) window.addEventListener(turn, () => tell(turn === 'online'))
}

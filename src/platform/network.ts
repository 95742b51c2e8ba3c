import { Network } from '@capacitor/network'
import { within } from './patience'

/** "none" without a network; nothing when the phone does not say. */
export const networkType = (): Promise<string | undefined> =>
  within(
    3000,
    Network.getStatus().then(({ connected, connectionType }) => (connected ? connectionType : 'none')),
    undefined,
  )

export function onNetworkChange(tell: (connected: boolean) => void): void {
  void Network.addListener('networkStatusChange', ({ connected }) => tell(connected))
}

import { getEnvironment, platformName } from '../environment'
import { isOnSandbox } from '../sandbox'
import type { Bluetooth } from './bluetooth'

export type { Advertisement, Bluetooth, Characteristic } from './bluetooth'

/** Devices near a browser on the sandbox are simulated. */
export const isSimulated = (): boolean =>
  getEnvironment() === 'APP' && platformName() === 'web' && isOnSandbox()

/** The phone's Bluetooth; nothing where the app can't use it. */
export async function bluetooth(): Promise<Bluetooth | undefined> {
  if (getEnvironment() === 'WX') return (await import('../jovApi')).platformBluetooth
  if (platformName() === 'android') return (await import('./phone')).phoneBluetooth
  return isSimulated() ? (await import('./simulated')).simulatedBluetooth : undefined
}

import { Capacitor, registerPlugin } from '@capacitor/core'
import { within } from './patience'

interface PackagesPlugin {
  /** Downloads over HTTPS, checks the publisher's signature and installs. Rejects when any of it fails. */
  install: (options: { url: string; kind: 'app' | 'resources' }) => Promise<void>
  addListener: (
    event: 'progress',
    tell: (progress: { part: number }) => void,
  ) => Promise<{ remove: () => Promise<void> }>
}
const Packages = registerPlugin<PackagesPlugin>('Packages')

/** A browser keeps its own copy of the app: it fetches the newer one, which the next start shows. */
const renewCopy = (): Promise<boolean> =>
  within(
    10_000,
    (async () => {
      const worker = await navigator.serviceWorker?.getRegistration()
      await worker?.update()
      return !!worker
    })(),
    false,
  )

/** Installs a package. */
export async function installUpdate(
  url: string,
  kind: 'app' | 'resources',
  onProgress: (part: number) => void = () => undefined,
): Promise<boolean> {
  if (!Capacitor.isNativePlatform()) return kind === 'resources' && renewCopy()
  const listening = await Packages.addListener('progress', ({ part }) => onProgress(part)).catch(
    () => undefined,
  )
  const installed = await Packages.install({ url, kind }).then(
    () => true,
    () => false,
  )
  await listening?.remove()
  return installed
}

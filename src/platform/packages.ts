import { Capacitor, registerPlugin } from '@capacitor/core'

interface PackagesPlugin {
  /** Downloads over HTTPS, checks the publisher's signature and installs. Rejects when any of it fails. */
  install: (options: { url: string; kind: 'app' | 'resources' }) => Promise<void>
  addListener: (
    event: 'progress',
    tell: (progress: { part: number }) => void,
  ) => Promise<{ remove: () => Promise<void> }>
}
const Packages = registerPlugin<PackagesPlugin>('Packages')

/** Installs a package. A browser has nothing to install: its copy renews itself. */
export async function installUpdate(
  url: string,
  kind: 'app' | 'resources',
  onProgress: (part: number) => void = () => undefined,
): Promise<boolean> {
  if (!Capacitor.isNativePlatform()) return false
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

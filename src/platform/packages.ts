import { Capacitor, registerPlugin } from '@capacitor/core'
import { within } from './patience'

type PackageKind = 'app' | 'resources'
/** Bytes; the total is 0 while the server has not told it. */
export interface Progress {
  received: number
  total: number
}

interface PackagesPlugin {
  /** Fetches over HTTPS into the app's own folder. Rejects when that fails or is aborted. */
  download: (options: { url: string }) => Promise<{ path: string }>
  abort: () => Promise<void>
  exists: (options: { path: string }) => Promise<{ value: boolean }>
  /** Checks the publisher's signature before it installs. Rejects with a code when any of it fails. */
  install: (options: { path: string; kind: PackageKind }) => Promise<void>
  addListener: (
    event: 'progress',
    tell: (progress: Progress) => void,
  ) => Promise<{ remove: () => Promise<void> }>
}
const Packages = registerPlugin<PackagesPlugin>('Packages')

/** Not every build has what it takes. */
export const canInstall = (): boolean => Capacitor.isPluginAvailable('Packages')

/** Where the package lies now. Nothing when it could not be fetched; browsers install none. */
export async function downloadPackage(
  url: string,
  onProgress: (progress: Progress) => void,
): Promise<string | undefined> {
  if (!Capacitor.isNativePlatform()) return undefined
  const listening = await Packages.addListener('progress', onProgress).catch(() => undefined)
  const file = await Packages.download({ url }).catch(() => undefined)
  await listening?.remove()
  return file?.path
}

export const abortPackage = (): Promise<void> => within(3000, Packages.abort(), undefined)

export const hasPackage = (path: string): Promise<boolean> =>
  within(
    3000,
    Packages.exists({ path }).then(({ value }) => value),
    false,
  )

/** Nothing when it is installed, else the code of the failure. */
export const installPackage = (path: string, kind: PackageKind): Promise<string | undefined> =>
  Packages.install({ path, kind }).then(
    () => undefined,
    (failure: { code?: string; message?: string }) => failure.code ?? failure.message ?? '-1',
  )

/** A browser keeps its own copy of the app: it fetches the newer one, which the next start shows. */
export const renewCopy = (): Promise<boolean> =>
  within(
    10_000,
    (async () => {
      const worker = await navigator.serviceWorker?.getRegistration()
      await worker?.update()
      return !!worker
    })(),
    false,
  )

export const restartApp = (): void => window.location.reload()

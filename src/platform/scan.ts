import { Capacitor, registerPlugin } from '@capacitor/core'
import { getEnvironment } from './environment'

interface ScannerPlugin {
  scan: () => Promise<{ text?: string }>
}
const Scanner = registerPlugin<ScannerPlugin>('Scanner')

/** Reads the code on a picture; nothing when there is none. */
export async function readCode(picture: Blob): Promise<string | undefined> {
  const [{ readBarcodes, prepareZXingModule }, { default: wasm }] = await Promise.all([
    import('zxing-wasm/reader'),
    import('zxing-wasm/reader/zxing_reader.wasm?url'),
  ])
  prepareZXingModule({ overrides: { locateFile: () => wasm } })
  const [found] = await readBarcodes(picture, { tryHarder: true, maxNumberOfSymbols: 1 })
  return found?.text
}

/** What the camera at the back sees; nothing when there is none or the user refused. */
export async function cameraStream(): Promise<MediaStream | undefined> {
  return navigator.mediaDevices?.getUserMedia({ video: { facingMode: 'environment' } }).catch(() => undefined)
}

let openScanner: (() => Promise<string | undefined>) | undefined
/** The app's own scanner layer, for browsers. */
export const setScanner = (open: () => Promise<string | undefined>): void => void (openScanner = open)

/** Scans a QR or bar code. Nothing when the user left without one. */
export async function scanCode(): Promise<string | undefined> {
  if (getEnvironment() === 'WX') return (await import('./jovApi')).scanQRCode()
  if (!Capacitor.isNativePlatform()) return openScanner?.()
  const answer = await Scanner.scan().catch(() => undefined)
  return answer?.text
}

import { getEnvironment } from './environment'

/** Reads the code on a picture; nothing when there is none. */
export async function readCode(picture: Blob | ImageData): Promise<string | undefined> {
  const [{ readBarcodes, prepareZXingModule }, { default: wasm }] = await Promise.all([
    import('zxing-wasm/reader'),
    import('zxing-wasm/reader/zxing_reader.wasm?url'),
  ])
  prepareZXingModule({ overrides: { locateFile: () => wasm } })
  const [found] = await readBarcodes(picture, { tryHarder: true, maxNumberOfSymbols: 1 })
  return found?.text
}

/** What the camera at the back sees. Rejects when it may not be used, or is in use. */
export async function cameraStream(): Promise<MediaStream | undefined> {
  // Sharp enough for the small codes on tools; phones give the least that is asked for.
  const video = { facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 720 } }
  return navigator.mediaDevices?.getUserMedia({ video })
}

let openScanner: (() => Promise<string | undefined>) | undefined
/** The app's own scanner layer. */
export const setScanner = (open: () => Promise<string | undefined>): void => void (openScanner = open)

/** Scans a QR or bar code. Nothing when the user left without one. */
export async function scanCode(): Promise<string | undefined> {
  return getEnvironment() === 'WX' ? (await import('./jovApi')).scanQRCode() : openScanner?.()
}

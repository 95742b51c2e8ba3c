import { toString } from 'qrcode'

/** A text as a code to be scanned, for an image's address. */
export const qrPicture = async (text: string): Promise<string> =>
  `data:image/svg+xml,${encodeURIComponent(await toString(text, { type: 'svg', margin: 1 }))}`

import { toString } from 'qrcode'

const painted = () => new Promise(done => requestAnimationFrame(() => setTimeout(done)))

/** A text as a code to be scanned, for an image's address. Making one takes longer than a frame: the page comes first. */
export async function qrPicture(text: string): Promise<string> {
  await painted()
  return `data:image/svg+xml,${encodeURIComponent(await toString(text, { type: 'svg', margin: 1 }))}`
}

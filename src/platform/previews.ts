import { jpegOf } from './camera'
import { readFile, showFile } from './files'

/** In pixels: enough for a tile. */
const width = 400
let last: Promise<unknown> = Promise.resolve()

/**
 * An address for a small copy of a kept photo: a wall of photos in their own size would fill a phone's memory. One is made
 * after the other for the same reason, and none that nobody looks for any more: others wait for it. It holds memory until
 * `URL.revokeObjectURL`.
 */
export function showPreview(filePath: string, isWanted = () => true): Promise<string | undefined> {
  const made = last.then(async () =>
    isWanted() ? ((await smallCopy(filePath)) ?? showFile(filePath)) : undefined,
  )
  last = made.catch(() => undefined)
  return made
}

async function smallCopy(filePath: string): Promise<string | undefined> {
  const photo = await readFile(filePath)
  if (!photo) return undefined
  try {
    // Read beside the page, which stays smooth, and its memory is free again at once.
    const small = await createImageBitmap(photo, { resizeWidth: width, resizeQuality: 'medium' })
    const canvas = document.createElement('canvas')
    canvas.width = small.width
    canvas.height = small.height
    canvas.getContext('2d')!.drawImage(small, 0, 0)
    small.close()
    const copy = await jpegOf(canvas, 0.8)
    return copy && URL.createObjectURL(copy)
  } catch {
    return undefined
  }
}

import { jpegOf } from './camera'
import { readFile, showFile } from './files'

const edge = 320
let last: Promise<unknown> = Promise.resolve()

/**
 * An address for a small copy of a kept photo, as tiles show it: a wall of photos in their own size would fill a phone's
 * memory. One is made after the other for the same reason. It holds memory until `URL.revokeObjectURL`.
 */
export function showPreview(filePath: string): Promise<string | undefined> {
  const made = last.then(async () => {
    const photo = await readFile(filePath)
    return photo && ((await smallCopy(photo)) ?? showFile(filePath))
  })
  last = made.catch(() => undefined)
  return made
}

async function smallCopy(photo: Blob): Promise<string | undefined> {
  const source = URL.createObjectURL(photo)
  const picture = new Image()
  picture.src = source
  try {
    await picture.decode()
    const canvas = document.createElement('canvas')
    const scale = Math.min(1, edge / Math.min(picture.naturalWidth, picture.naturalHeight))
    canvas.width = Math.round(picture.naturalWidth * scale)
    canvas.height = Math.round(picture.naturalHeight * scale)
    canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height)
    const copy = await jpegOf(canvas, 0.8)
    return copy && URL.createObjectURL(copy)
  } catch {
    return undefined
  } finally {
    URL.revokeObjectURL(source)
  }
}

import { jpegOf } from './camera'
import { readFile, showFile } from './files'

/** In pixels: enough for a tile. */
const width = 400

interface Wanted {
  filePath: string
  isWanted: () => boolean
  show: (address: string | undefined) => void
}
/** The photos of each list that asked. The newest list is the one that somebody looks at. */
const lists: Wanted[][] = []
let asking: Wanted[] | undefined
let isBusy = false

/**
 * An address for a small copy of a kept photo: a wall of photos in their own size would fill a phone's memory. One is made
 * after the other for the same reason, and none that nobody looks for any more. It holds memory until
 * `URL.revokeObjectURL`.
 */
export function showPreview(filePath: string, isWanted = () => true): Promise<string | undefined> {
  if (!asking) {
    lists.push((asking = []))
    // A list asks for all its photos at once.
    queueMicrotask(() => {
      asking = undefined
      void makeAll()
    })
  }
  const list = asking
  return new Promise(show => void list.push({ filePath, isWanted, show }))
}

async function makeAll(): Promise<void> {
  if (isBusy) return
  isBusy = true
  while (lists.length) {
    const next = lists.at(-1)!.shift()
    if (!next) lists.pop()
    else next.show(next.isWanted() ? await addressOf(next.filePath).catch(() => undefined) : undefined)
  }
  isBusy = false
}

const addressOf = async (filePath: string) => (await smallCopy(filePath)) ?? showFile(filePath)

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

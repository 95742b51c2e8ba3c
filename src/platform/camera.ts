import { Capacitor } from '@capacitor/core'

/** Lets the user take or choose files; on a phone the camera opens. Nothing when they left without one. */
function askForFiles(accept: string, capture: boolean, several = false): Promise<File[]> {
  return new Promise(resolve => {
    const input = document.createElement('input')
    Object.assign(input, { type: 'file', accept, multiple: several, hidden: true })
    if (capture) input.setAttribute('capture', 'environment')
    const answer = (files: File[]) => {
      input.remove()
      resolve(files)
    }
    input.onchange = () => answer([...(input.files ?? [])])
    input.oncancel = () => answer([])
    // While the camera lies over the app, a phone forgets what stands on no page, and the photo with it.
    document.body.append(input)
    input.click()
  })
}

/** The system's own camera. */
export const openCameraApp = (): Promise<File[]> => askForFiles('image/*', true)
export const choosePhotos = (several = false): Promise<File[]> => askForFiles('image/*', false, several)

/** The live picture of a camera, as sharp as it gets. Rejects when it may not be used, or is in use. */
export async function openCamera(
  side: 'environment' | 'user' = 'environment',
): Promise<MediaStream | undefined> {
  const video = { facingMode: side, width: { ideal: 3840 }, height: { ideal: 2160 } }
  return navigator.mediaDevices?.getUserMedia({ video })
}

/** A stopped track lives on for a while, with all that its handler knows: the page and its photos. */
export function closeCamera(stream?: MediaStream): void {
  for (const track of stream?.getTracks() ?? []) {
    track.onended = track.onmute = null
    track.stop()
  }
}

/** So many pixels has the largest canvas of an iPhone. */
const largest = 16_777_216
const isBounded = () => Capacitor.getPlatform() === 'ios' || /iPhone|iPad/.test(navigator.userAgent)

/** For a picture of this size; smaller where there is none so large. */
export function canvasFor(width: number, height: number): HTMLCanvasElement {
  const scale = isBounded() ? Math.min(1, Math.sqrt(largest / (width * height))) : 1
  const canvas = document.createElement('canvas')
  canvas.width = Math.floor(width * scale)
  canvas.height = Math.floor(height * scale)
  return canvas
}

/** What was drawn. The canvas is empty afterwards: phones have little memory for them, and take it back late. */
export const jpegOf = (canvas: HTMLCanvasElement, quality: number): Promise<Blob | undefined> =>
  new Promise(resolve =>
    canvas.toBlob(
      photo => {
        canvas.width = canvas.height = 0
        resolve(photo ?? undefined)
      },
      'image/jpeg',
      quality,
    ),
  )

/** What a live picture shows right now. Upright, its middle fills the photo, as it does the screen. */
export function photoOf(video: HTMLVideoElement, upright = false): Promise<Blob | undefined> {
  const { videoWidth: width, videoHeight: height } = video
  const canvas = upright
    ? canvasFor(Math.min(width, height), Math.max(width, height))
    : canvasFor(width, height)
  const scale = Math.max(canvas.width / width, canvas.height / height)
  const [across, down] = [width * scale, height * scale]
  const [left, top] = [(canvas.width - across) / 2, (canvas.height - down) / 2]
  canvas.getContext('2d')!.drawImage(video, left, top, across, down)
  return jpegOf(canvas, 1)
}

const bound = 512_000

/** What is made of a photo. Nothing when it can't be read. */
async function opened(
  photo: Blob,
  use: (picture: HTMLImageElement) => Blob | Promise<Blob | undefined>,
): Promise<Blob | undefined> {
  const picture = new Image()
  picture.src = URL.createObjectURL(photo)
  try {
    await picture.decode()
    return await use(picture)
  } catch {
    return undefined
  } finally {
    URL.revokeObjectURL(picture.src)
  }
}

/** The photo as a new JPEG, no wider than told. Nothing when it can't be read. */
const redraw = (photo: Blob, quality: number, widest = Infinity): Promise<Blob | undefined> =>
  // These elements know which side of a photo is up, on older phones too.
  opened(photo, picture => {
    const { naturalWidth: width, naturalHeight: height } = picture
    const scale = Math.min(1, widest / width)
    const canvas = canvasFor(Math.round(width * scale), Math.round(height * scale))
    canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height)
    return jpegOf(canvas, quality)
  })

/**
 * A photo above the bound becomes a JPEG of low quality in its own size. Nothing when it can't be read: found out later,
 * that would keep back all that is sent with it.
 */
export const compressImage = async (photo: Blob, factor = 1): Promise<Blob | undefined> =>
  photo.size <= bound * (factor > 0 ? factor : 1) ? opened(photo, () => photo) : redraw(photo, 0.4)

/** A small JPEG, for photos that travel inside a record. */
export const shrinkImage = (photo: Blob, widest: number): Promise<Blob | undefined> =>
  redraw(photo, 0.2, widest)

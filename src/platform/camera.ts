/** Lets the user take or choose files; on a phone the camera opens. Nothing when they left without one. */
function askForFiles(accept: string, capture: boolean, several = false): Promise<File[]> {
  return new Promise(resolve => {
    const input = document.createElement('input')
    Object.assign(input, { type: 'file', accept, multiple: several })
    if (capture) input.setAttribute('capture', 'environment')
    input.onchange = () => resolve([...(input.files ?? [])])
    input.oncancel = () => resolve([])
    input.click()
  })
}

export const takePhoto = (): Promise<File[]> => askForFiles('image/*', true)
export const choosePhotos = (several = false): Promise<File[]> => askForFiles('image/*', false, several)

/** The live picture of a camera, as sharp as it gets. Nothing when there is none or it may not be used. */
export async function openCamera(
  side: 'environment' | 'user' = 'environment',
): Promise<MediaStream | undefined> {
  const video = { facingMode: side, width: { ideal: 3840 }, height: { ideal: 2160 } }
  return navigator.mediaDevices?.getUserMedia({ video }).catch(() => undefined)
}

export const closeCamera = (stream?: MediaStream): void => stream?.getTracks().forEach(track => track.stop())

export const jpegOf = (canvas: HTMLCanvasElement, quality: number): Promise<Blob | undefined> =>
  new Promise(resolve => canvas.toBlob(photo => resolve(photo ?? undefined), 'image/jpeg', quality))

/** What a live picture shows right now. Upright, its middle fills the photo, as it does the screen. */
export function photoOf(video: HTMLVideoElement, upright = false): Promise<Blob | undefined> {
  const { videoWidth: width, videoHeight: height } = video
  const canvas = document.createElement('canvas')
  canvas.width = upright ? Math.min(width, height) : width
  canvas.height = upright ? Math.max(width, height) : height
  const scale = Math.max(canvas.width / width, canvas.height / height)
  const [across, down] = [width * scale, height * scale]
  const [left, top] = [(canvas.width - across) / 2, (canvas.height - down) / 2]
  canvas.getContext('2d')!.drawImage(video, left, top, across, down)
  return jpegOf(canvas, 1)
}

const bound = 512_000

/** The photo as a new JPEG, no wider than told. Nothing when it can't be read. */
async function redraw(photo: Blob, quality: number, widest = Infinity): Promise<Blob | undefined> {
  const picture = new Image()
  picture.src = URL.createObjectURL(photo)
  try {
    await picture.decode()
    const { naturalWidth: width, naturalHeight: height } = picture
    const scale = Math.min(1, widest / width)
    // These elements know which side of a photo is up, on older phones too.
    const canvas = document.createElement('canvas')
    canvas.width = Math.round(width * scale)
    canvas.height = Math.round(height * scale)
    canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height)
    return await jpegOf(canvas, quality)
  } catch {
    return undefined
  } finally {
    URL.revokeObjectURL(picture.src)
  }
}

/** A photo above the bound becomes a JPEG of low quality in its own size. Nothing when it can't be read. */
export const compressImage = async (photo: Blob, factor = 1): Promise<Blob | undefined> =>
  photo.size <= bound * (factor > 0 ? factor : 1) ? photo : redraw(photo, 0.4)

/** A small JPEG, for photos that travel inside a record. */
export const shrinkImage = (photo: Blob, widest: number): Promise<Blob | undefined> =>
  redraw(photo, 0.2, widest)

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
export const takeVideo = (): Promise<File[]> => askForFiles('video/*', true)

const bound = 512_000

/** A photo above the bound becomes a JPEG of low quality in its own size. Nothing when it can't be read. */
export async function compressImage(photo: Blob, factor = 1): Promise<Blob | undefined> {
  if (photo.size <= bound * (factor > 0 ? factor : 1)) return photo
  try {
    const picture = await createImageBitmap(photo)
    const canvas = new OffscreenCanvas(picture.width, picture.height)
    canvas.getContext('2d')!.drawImage(picture, 0, 0)
    picture.close()
    return await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.4 })
  } catch {
    return undefined
  }
}

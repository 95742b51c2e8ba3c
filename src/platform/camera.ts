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

const bound = 512_000

/** A photo above the bound becomes a JPEG of low quality in its own size. Nothing when it can't be read. */
export async function compressImage(photo: Blob, factor = 1): Promise<Blob | undefined> {
  if (photo.size <= bound * (factor > 0 ? factor : 1)) return photo
  const picture = new Image()
  picture.src = URL.createObjectURL(photo)
  try {
    await picture.decode()
    // These elements know which side of a photo is up, on older phones too.
    const canvas = document.createElement('canvas')
    canvas.width = picture.naturalWidth
    canvas.height = picture.naturalHeight
    canvas.getContext('2d')!.drawImage(picture, 0, 0)
    return await new Promise(resolve =>
      canvas.toBlob(small => resolve(small ?? undefined), 'image/jpeg', 0.4),
    )
  } catch {
    return undefined
  } finally {
    URL.revokeObjectURL(picture.src)
  }
}

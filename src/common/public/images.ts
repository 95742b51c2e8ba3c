// --- Not called yet ---------------------------------------------------------------------------------------------

const prefix = 'data:image/jpg;base64,'

/** Whole kilobytes of a picture held as text. */
export function getBase64ImageSize(picture: string): number {
  const { length } = picture.replace(prefix, '')
  return Math.floor(Math.floor(length - length / 4) / 1024)
}

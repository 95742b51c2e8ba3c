import { Capacitor } from '@capacitor/core'
import { Directory, Filesystem } from '@capacitor/filesystem'

// Android's camera writes each photo into the app's outer folder. The container hands it to the page and leaves it there.
const directory = Directory.External
const folder = 'Pictures'
const placeOf = (name: string) => ({ path: `${folder}/${name}`, directory })

/** What is unique in the name of such a photo. The app's own copy has it in its name too. */
export const markOf = (name: string): string | undefined => /^JPEG_\w+/.exec(name)?.[0]

async function filesNow(): Promise<string[]> {
  if (Capacitor.getPlatform() !== 'android') return []
  const { files } = await Filesystem.readdir({ path: folder, directory }).catch(() => ({ files: [] }))
  return files.filter(({ type }) => type === 'file').map(({ name }) => name)
}

/** What lay there when the app started: no page has ever got these photos. */
const left = filesNow()

/** One that had to wait has its owner in its name: nobody else gets it. */
const ownerIn = (name: string) => /@(\w+)/.exec(name)?.[1]
const signOf = (personId: string) => personId.replace(/\W/g, '')

/** Those of this person, who was signed in when the app ended. */
export const photosLeft = async (personId: string): Promise<string[]> =>
  (await left).filter(name => (ownerIn(name) ?? signOf(personId)) === signOf(personId))

/** It stays for a later start of this person. */
export async function leavePhoto(name: string, personId: string): Promise<void> {
  if (ownerIn(name)) return
  const to = `${folder}/${name.replace('.', `@${signOf(personId)}.`)}`
  await Filesystem.rename({ from: `${folder}/${name}`, to, directory, toDirectory: directory }).catch(
    () => undefined,
  )
}

/** One of them; empty when the user had left the camera without a photo. Rejects when it can't be read. */
export async function readPhotoLeft(name: string): Promise<Blob> {
  const { uri } = await Filesystem.getUri(placeOf(name))
  const answer = await fetch(Capacitor.convertFileSrc(uri))
  if (!answer.ok) throw new Error(`${answer.status}`)
  return answer.blob()
}

export const removePhotoLeft = (name: string): Promise<void> =>
  Filesystem.deleteFile(placeOf(name)).catch(() => undefined)

/** Until then a draft has surely been written that names the app's own copy. */
const patience = 2000

/** The app has this photo: the camera's copy goes. One that is empty may belong to a camera that is open by now. */
export function dropCameraCopy(photo: Blob): void {
  if (photo instanceof File && markOf(photo.name))
    setTimeout(() => void removePhotoLeft(photo.name), patience)
}

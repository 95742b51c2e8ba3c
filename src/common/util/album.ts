import { compareNow } from '@/common/public/dates'
import type { MediaItem } from '@/common/media'
import { change, isMentioned, write, read } from '@/common/storage'
import { removeFile } from '@/platform/files'

/** The photos that a user keeps on the phone, newest first. */
export const savePhotoToSSP = (items: MediaItem[]): Promise<void> =>
  change('watermarkOffLineArray', old => [...items.toReversed(), ...old])

/** Takes photos out of the album. A record that waits to be sent may still need the files: the next start removes them. */
export async function deletePhotos(items: MediaItem[]): Promise<void> {
  const gone = new Set(items.map(item => item.filePath))
  await change('unwantedFiles', old => [...old, ...[...gone].filter(filePath => filePath !== undefined)])
  await change('watermarkOffLineArray', old => old.filter(item => !gone.has(item.filePath)))
}

/** At the start, when no form is open. */
export async function clearSspPhoto(): Promise<void> {
  await change('watermarkOffLineArray', old =>
    old.filter(item => !item.deadTime || compareNow(item.deadTime) < 0),
  )
  const unwanted = read('unwantedFiles')
  if (!unwanted.length) return
  await write('unwantedFiles', [])
  const needed = unwanted.filter(isMentioned)
  for (const filePath of unwanted) if (!needed.includes(filePath)) await removeFile(filePath)
  if (needed.length) await change('unwantedFiles', old => [...old, ...needed])
}

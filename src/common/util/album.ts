import type { MediaItem } from '@/common/media'
import { hasEnded, withSureEnd } from '@/common/serverDay'
import { change, isWhole, read, wordsOfAll } from '@/common/storage'
import { listFiles, removeFile } from '@/platform/files'

const albumDays = 14

/** The photos that a user keeps on the phone, newest first. */
export const savePhotoToSSP = (items: MediaItem[]): Promise<void> =>
  change('watermarkOffLineArray', old => [
    ...items.map(item => ({ ...item, heardBefore: read('serverDay') })).reverse(),
    ...old,
  ])

/** Takes photos out of the album. The next start removes the files that no record needs. */
export function deletePhotos(items: MediaItem[]): Promise<void> {
  const gone = new Set(items.map(item => item.filePath))
  return change('watermarkOffLineArray', old => old.filter(item => !gone.has(item.filePath)))
}

/** At the start, when no form is open: what has expired leaves the album, and what nobody needs any more the phone. */
export async function clearSspPhoto(): Promise<void> {
  const files = await listFiles()
  await change('watermarkOffLineArray', old =>
    old.map(item => withSureEnd(item, albumDays)).filter(item => !hasEnded(item)),
  )
  if (!isWhole()) return
  // The history tells what was sent; its photos are with the servers.
  const needed = wordsOfAll('lineOff_uploadHistory')
  for (const file of files) if (!needed.has(file)) await removeFile(file)
}

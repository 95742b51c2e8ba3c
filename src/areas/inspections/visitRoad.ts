import type { Entry } from '@/common/locationSaveHelper/queue'
import type { Uploader } from '@/common/findings'
import type { MediaItem } from '@/common/media'
import { uploadNew } from '@/common/util/uploads'

// What the records of all visits share on their way to the server.

type VisitEntry = Entry<'inspection' | 'supervision'>

export const uploader =
  (kind: string, keep: () => Promise<void>): Uploader =>
  items =>
    uploadNew(items, kind, { quiet: true, kept: keep })

export const dayOf = (time: string | undefined): string => time?.slice(0, 10) ?? ''
export const idsOf = (photos: MediaItem[]): string[] => photos.flatMap(item => item.fileId ?? [])

/** What an entry holds for the phone alone. Of its photos the server gets the ids. */
const ownMembers = [
  'imageList',
  'info',
  'system',
  'queueId',
  'savedAt',
  'asked',
  'edited',
  'failures',
  'refused',
  'sourceIndex',
  'inspectionDataId',
  'wasFiled',
  'former',
]
export const recordOf = (entry: VisitEntry): Record<string, unknown> =>
  Object.fromEntries(Object.entries(entry).filter(([member]) => !ownMembers.includes(member)))

export interface Known {
  attachmentIds?: string[]
}
/** Photos tell best whose record it is: two visits can begin in the same second. */
export function isOurs({ imageList }: VisitEntry, known: Known, isSameTime: boolean): boolean {
  const photos = idsOf(imageList)
  const { attachmentIds = [] } = known
  return photos.length && attachmentIds.length ? attachmentIds.some(id => photos.includes(id)) : isSameTime
}

import { mediaTypes, type MediaItem, type MediaType } from '@/common/media'
import { getAfterDate, formatDate } from '@/common/public/dates'
import { personInfo } from '@/common/session'
import { now, today } from '@/platform/clock'
import { saveFile } from '@/platform/files'

/** Keeps a file for good and stamps it with time, person and place. */
export async function newMediaItem(
  type: MediaType,
  file: Blob,
  extension: string,
  more: Partial<MediaItem> = {},
): Promise<MediaItem> {
  const person = personInfo()
  return {
    type,
    filePath: await saveFile(file, extension),
    personName: person?.name,
    personId: person?.id,
    time: formatDate(today(), 'yyyy-MM-dd HH:mm'),
    imgId: String(now()),
    deadTime: getAfterDate(14),
    ...more,
  }
}

const documents = ['pdf', 'doc', 'docx', 'zip', 'rar']

/** What a stored file is shown as. */
export const typeOfFile = (fileType = '', extension = ''): MediaType => {
  if (fileType.includes('video')) return mediaTypes.video
  if (fileType.includes('audio')) return mediaTypes.recording
  return fileType.includes('pdf') || documents.includes(extension) ? mediaTypes.document : mediaTypes.photo
}

/*
 * Turns photos and other files into stored media items. A photo is compressed, saved under a
 * lasting path and stamped, and only then is the camera's copy given up. Both creating functions
 * report a failure with a toast and return undefined, so callers need to check the result but show
 * no message. A separate function derives the media type of a stored file from its content type
 * and extension.
 */
import { mediaTypes, type MediaItem, type MediaType } from '@/common/media'
import { getAfterDate, formatDate } from '@/common/public/dates'
import { personInfo } from '@/common/session'
import { peek } from '@/common/storage'
import { compressImage } from '@/platform/camera'
import { dropCameraCopy, markOf } from '@/platform/cameraCopies'
import { now, today } from '@/platform/clock'
import { saveFile } from '@/platform/files'
import { toast } from '@/platform/ui'

/** Keeps a file for good and stamps it with time, person and place. Nothing when the phone has no room for it. */
export async function newMediaItem(
  type: MediaType,
  file: Blob,
  extension: string,
  more: Partial<MediaItem> = {},
  mark?: string,
): Promise<MediaItem | undefined> {
  const person = personInfo()
  try {
    // The extra fields are spread last, so a caller can replace any stamp, such as the address.
    return {
      type,
      filePath: await saveFile(file, extension, mark),
      personName: person?.name,
      personId: person?.id,
      time: formatDate(today(), 'yyyy-MM-dd HH:mm'),
      imgId: String(now()),
      deadTime: getAfterDate(14),
      address: peek('locationStorageInfo')?.storage_location ?? '',
      ...more,
    }
  } catch {
    toast('手机存储空间不足，文件未能保存')
    return undefined
  }
}

export async function newPhoto(photo: Blob, more?: Partial<MediaItem>): Promise<MediaItem | undefined> {
  const small = await compressImage(photo)
  if (!small) return void toast('图片压缩失败，请重新尝试！')
  // The mark comes from the name of the original file, as a plain Blob has none.
  const mark = photo instanceof File ? markOf(photo.name) : undefined
  const item = await newMediaItem(more?.type ?? mediaTypes.photo, small, 'jpg', more, mark)
  // Has to follow the saving: if that fails, the camera's copy is still there.
  if (item) dropCameraCopy(photo)
  return item
}

const documents = ['pdf', 'doc', 'docx', 'zip', 'rar']

/** What a stored file is shown as. */
export const typeOfFile = (fileType = '', extension = ''): MediaType => {
  if (fileType.includes('video')) return mediaTypes.video
  if (fileType.includes('audio')) return mediaTypes.recording
  // The extension is compared exactly, so it must be lower case without a dot. Whatever matches
  // nothing, even two empty values, counts as a photo.
  return fileType.includes('pdf') || documents.includes(extension) ? mediaTypes.document : mediaTypes.photo
}

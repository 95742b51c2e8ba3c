import { getFileInfo } from '@/common/businessServiceZQ/queries'
import { mediaTypes, type MediaItem } from '@/common/media'
import { typeOfFile } from './newMedia'

/** A file of the file service as an attachment. One that can't be looked up keeps its id and counts as a photo. */
export async function storedItem(fileId: string): Promise<MediaItem> {
  const file = await getFileInfo(fileId)
  if (!file.success) return { fileId, type: mediaTypes.photo }
  const { fileType, fileUrl } = file.data ?? {}
  const extension = fileUrl?.match(/\.(\w+)$/)?.[1]?.toLowerCase()
  return { fileId, type: typeOfFile(fileType, extension), extension }
}

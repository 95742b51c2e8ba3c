import { getFileInfo } from '@/common/businessServiceZQ/queries'
import { mediaTypes, type MediaItem } from '@/common/media'
import { typeOfFile } from './newMedia'

/** A file of the file service as an attachment. One that can't be looked up keeps its id and counts as a photo. */
export async function storedItem(fileId: string): Promise<MediaItem> {
  const file = await getFileInfo(fileId)
  return { fileId, type: file.success ? typeOfFile(file.data?.fileType) : mediaTypes.photo }
}

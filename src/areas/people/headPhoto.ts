import type { MediaItem } from '@/common/media'
import { done, type Result } from '@/common/result'
import { uploadHeadPhoto } from '@/common/util/uploads'
import { ask } from '@/platform/ui'

/** The service looks whether a photo will do as a head photo. One that was taken keeps its id for the next try. */
export async function uploadHead(photo: MediaItem, kind: string): Promise<Result<string>> {
  if (photo.fileId) return done(photo.fileId)
  const reply = await uploadHeadPhoto(photo.filePath ?? '', kind)
  if (!reply.success) {
    void ask({ title: '提示', content: reply.message, showCancel: false })
    return reply
  }
  photo.fileId = reply.data[0]!.fileId
  return done(photo.fileId)
}

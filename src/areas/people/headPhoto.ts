import { same } from '@/common/code'
import { post, withQuery } from '@/common/httpServiceZQ'
import type { MediaItem } from '@/common/media'
import { valued, type Operation } from '@/common/operation'
import { done, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { uploadHeadPhoto } from '@/common/util/uploads'
import { ask } from '@/platform/ui'
import { getPerson } from './person'

/** The service looks whether a photo will do as a head photo. One that was taken keeps its id for the next try. */
export async function uploadHead(photo: MediaItem, kind: string): Promise<Result<string>> {
  if (photo.fileId) return done(photo.fileId)
  const reply = await uploadHeadPhoto(photo.filePath ?? '', kind)
  if (!reply.success) {
    if (reply.message) void ask({ title: '提示', content: reply.message, showCancel: false })
    return { ...reply, message: '' }
  }
  photo.fileId = reply.data[0]!.fileId
  return done(photo.fileId)
}

/** The signed-in person's new head photo. */
export const showing: Operation<string> = {
  send: photoId =>
    post(withQuery('/quv-otp/out_persons/personId/materials/_batch', { personId: personInfo()?.id }), {
      photoId,
    }),
  before: () => [],
  traces: async photoId =>
    valued(await getPerson(personInfo()?.id ?? ''), person => same(person.photoId, photoId)),
}

import { amend, waiting, type QueueName } from '@/common/locationSaveHelper/queue'
import { newPhoto } from '@/common/util/newMedia'
import { takePhoto } from '@/common/util/permissions'
import { ask, busy, toast } from '@/platform/ui'

// A record that can't be sent because of one photo: the file service refuses it, or the phone has lost it.

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null

/** The record without this photo, or with others in its place, wherever it stands in it. */
function replaced(value: unknown, path: string, by: object[]): unknown {
  if (Array.isArray(value))
    return value.flatMap((each: unknown) =>
      isObject(each) && each.filePath === path
        ? by.map(photo => ({ ...photo, picture_group: each.picture_group }))
        : [replaced(each, path, by)],
    )
  if (!isObject(value)) return value
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, replaced(member, path, by)]))
}

/** False when the phone has no room for the change. */
async function replaceBadPhoto(queue: QueueName, queueId: string, by: object[] = []): Promise<boolean> {
  const entry = waiting(queue).find(each => each.queueId === queueId)
  if (!entry?.badPhoto) return false
  const next = replaced(entry, entry.badPhoto.path, by) as typeof entry
  try {
    // From now on it goes out by itself, too.
    await amend(queue, queueId, { ...next, badPhoto: undefined, refused: undefined })
    return true
  } catch {
    toast('手机存储空间不足，未能保存')
    return false
  }
}

/** Whether it goes out without the photo that was refused. Where it needs one, the user reads how to take another. */
export async function goesWithout(queue: QueueName, queueId: string, why: string): Promise<boolean> {
  const { badPhoto } = waiting(queue).find(each => each.queueId === queueId) ?? {}
  if (badPhoto?.isNeeded) {
    toast(`请重新拍照：${why}`, { icon: 'fail' })
    return false
  }
  const content = '这张照片无法上传，是否不含该照片提交？'
  return (await ask({ content, about: why, confirmText: '提交' })) && replaceBadPhoto(queue, queueId)
}

/** Another photo in place of the one that can't be sent. True when the record has it. */
export async function retakePhoto(queue: QueueName, queueId: string): Promise<boolean> {
  const [file] = await takePhoto()
  const photo = file && (await busy('正在保存...', () => newPhoto(file)))
  return !!photo && replaceBadPhoto(queue, queueId, [photo])
}

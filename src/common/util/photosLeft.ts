import { mediaTypes } from '@/common/media'
import { personInfo } from '@/common/session'
import { wordsOfAll, write } from '@/common/storage'
import { compressImage } from '@/platform/camera'
import { leavePhoto, markOf, photosLeft, readPhotoLeft, removePhotoLeft } from '@/platform/cameraCopies'
import { now } from '@/platform/clock'
import { ask } from '@/platform/ui'
import { savePhotoToSSP } from './album'
import { newMediaItem } from './newMedia'

/** The container names them by the moment at which the camera was opened. */
const timeOf = (name: string): string | undefined =>
  /^JPEG_(\d{4})(\d\d)(\d\d)_(\d\d)(\d\d)/
    .exec(name)
    ?.slice(1)
    .join('-')
    .replace(/-(\d\d)-(\d\d)$/, ' $1:$2')

/** Whether the album has the photo now. What can't be read or kept is tried again at the next start. */
async function rescue(name: string, personId: string): Promise<boolean> {
  const photo = await readPhotoLeft(name).catch(() => undefined)
  if (!photo) return false
  const small = photo.size ? await compressImage(photo) : undefined
  // Meanwhile somebody else may have signed in.
  if ((photo.size && !small) || personInfo()?.id !== personId) return false
  const time = timeOf(name)
  const more = { unEdit: false, ...(time && { time }) }
  const item = small && (await newMediaItem(mediaTypes.albumPhoto, small, 'jpg', more))
  if (item) await savePhotoToSSP([item])
  if (item || !photo.size) await removePhotoLeft(name)
  return !!item
}

/** Android may end the app while its camera is open. The photo then finds no form that waits for it. */
export async function rescuePhotos(): Promise<void> {
  const personId = personInfo()?.id
  if (!personId) return
  // The app may also have been ended right after a form had kept the photo, or only the album.
  const [known, kept] = [wordsOfAll(), wordsOfAll('watermarkOffLineArray')].map(words => [...words].join(' '))
  let rescued = 0
  let onlyInAlbum = 0
  for (const name of await photosLeft(personId)) {
    const mark = markOf(name)
    if (mark && known!.includes(mark)) {
      await removePhotoLeft(name)
      if (!kept!.includes(mark)) onlyInAlbum++
    } else if (await rescue(name, personId).catch(() => false)) rescued++
    else await leavePhoto(name, personId)
  }
  if (rescued) void write('endedByCamera', now())
  const count = rescued + onlyInAlbum
  if (!count) return
  await ask({
    title: '照片已找回',
    content: `上次拍照时手机关闭了应用，${count}张照片已存入随手拍相册，需要时可从相册添加到表单`,
    confirmText: '知道了',
    showCancel: false,
  })
}

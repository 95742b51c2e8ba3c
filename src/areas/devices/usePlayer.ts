import { shallowRef } from 'vue'
import { remoteSource } from '@/areas/inspections/kinds'
import { askDeviceServer } from '@/common/deviceHttpService'
import { post } from '@/common/httpServiceZQ'
import { mediaTypes } from '@/common/media'
import { formatDate, getFormatTimeWithDate } from '@/common/public/dates'
import { refusalIn } from '@/common/result'
import { personInfo } from '@/common/session'
import { peek } from '@/common/storage'
import { savePhotoToSSP } from '@/common/util/album'
import { newMediaItem } from '@/common/util/newMedia'
import { uploadFrame } from '@/common/util/uploads'
import { today } from '@/platform/clock'
import { fromBase64 } from '@/platform/encoding'
import { saveFile } from '@/platform/files'
import { onShow, type PageHandle } from '@/platform/pages'
import { actionSheet, busy, toast } from '@/platform/ui'
import { captureChoices, checkIsNeedAddHistory, goOnWith, videoInspection } from './remoteInspection'
import type { VideoParams } from './video'
import { getDevice, type SafeDevice } from './wearables'

const minute = 60_000
/** So many pictures, a minute apart, prove that somebody has watched. */
const proof = 3

/** What the player page tells all the time. */
export interface PlayerMessage {
  /** Something while the picture moves. */
  content?: unknown
  /** The picture as a data URL. */
  image?: unknown
}

/** What goes on around a live picture: the device's state, what is filed about the viewing, captured pictures. */
export function usePlayer(page: PageHandle, params: VideoParams) {
  const device = shallowRef<SafeDevice>()
  const person = personInfo()
  let image = ''
  let stop: (() => void) | undefined
  let minutes = 0
  const frames: { filePath: string; fileId?: string }[] = []
  let filing = false

  async function lookAtDevice(): Promise<void> {
    const found = await getDevice(params.uuid)
    if (found.success) device.value = found.data
  }

  /** The file and its ending. */
  function asFile(): [Blob, string] {
    const [, type = '', data = ''] = /^data:(image\/\w+);base64,(.+)$/s.exec(image) ?? []
    return [new Blob([fromBase64(data)], { type }), type.replace('image/', '')]
  }

  async function uploadFrames(): Promise<boolean> {
    const fields = {
      type: 'AI_WRONGFUL_RECORD',
      writer: person?.name ?? '',
      address: peek('locationStorageInfo')?.storage_location ?? '',
      status: '1',
      time: getFormatTimeWithDate(today()),
    }
    for (const frame of frames) {
      if (frame.fileId) continue
      const reply = await uploadFrame(frame.filePath, fields)
      if (!reply.success) return false
      frame.fileId = reply.data[0]!.fileId
    }
    return true
  }

  /** Once for each visit. What fails is tried again a minute later, unless it has arrived all the same. */
  async function fileInspection(): Promise<void> {
    if (filing) return
    filing = true
    if (!(await checkIsNeedAddHistory(params.planId ?? ''))) return
    const isFiled =
      (await uploadFrames()) &&
      refusalIn(
        await post('/quv-pla/inspections', {
          ...videoInspection(params),
          attachmentIds: frames.map(frame => frame.fileId),
          date: formatDate(today()),
          inspectors: [{ personId: person?.id }],
          time: getFormatTimeWithDate(today()),
        }),
      ).success
    if (isFiled) toast('上传检查记录成功', { duration: 3000 })
    filing = isFiled
  }

  async function keepFrame(): Promise<void> {
    if (frames.length < proof && image) frames.push({ filePath: await saveFile(...asFile()) })
    if (frames.length === proof) await fileInspection()
  }

  const isOver = () => params.limit && minutes >= 2
  /** Nobody is taken away from what was opened above. */
  const leaveWhenOver = () => isOver() && page.shown && page.close()
  onShow(leaveWhenOver)

  function tick(): void {
    void lookAtDevice()
    minutes++
    if (params.limit) return void leaveWhenOver()
    const seen = {
      deviceId: params.uuid,
      workId: params.planId,
      userId: person?.id,
      operationDeviceType: 'MOBILE',
    }
    void askDeviceServer(false, '/cap/viewRecord/add', seen, 'POST', { quiet: true })
    if (params.uploadImg) void keepFrame().catch(() => undefined)
  }

  function hear({ content, image: shown }: PlayerMessage): void {
    if (content && !stop) stop = page.every(minute, tick)
    else if (!content && stop) {
      stop()
      stop = undefined
      toast('设备网络不佳')
    }
    if (typeof shown === 'string' && shown.startsWith('data:image/')) image = shown
  }

  /** Keeps the picture in the album, and goes on with it when the viewer wants to. */
  async function capture(): Promise<void> {
    if (!image) return toast('请稍后再试', { duration: 3000 })
    const photo = await busy('正在保存...', async () => {
      const item = await newMediaItem(mediaTypes.albumPhoto, ...asFile(), {
        address: params.address ?? '',
        InspectionSource: remoteSource,
      })
      if (item) await savePhotoToSSP([item])
      return item
    }).catch(() => void toast('截图未能保存，请检查手机存储空间后重试'))
    if (!photo) return
    const choice = await actionSheet(captureChoices, '截图已完成并保存至随手拍相册请选择后续操作')
    if (choice === undefined) return
    const { address = '' } = device.value ?? {}
    await goOnWith(page, choice, params.planId, { ...photo, address, time: getFormatTimeWithDate(today()) })
  }

  void lookAtDevice()
  return { device, hear, capture }
}

import { coordinateOf, type Site } from '@/areas/site/site'
import { addPlanAction } from '@/common/businessServiceZQ/plans'
import { same } from '@/common/code'
import { idsOf } from '@/common/findings'
import { post } from '@/common/httpServiceZQ'
import { enqueue, type QueuedStageCommit } from '@/common/locationSaveHelper/queue'
import type { Request } from '@/common/locationSaveHelper/queue/kinds'
import { place } from '@/common/locationSaveHelper/queue/road'
import { getFormatTimeWithDate } from '@/common/public/dates'
import { done, failed, type Result } from '@/common/result'
import { dropDraft, partOf } from '@/composables/useDraft'
import { sendStep, lastTry, type Arrived } from '@/composables/useSend'
import { today } from '@/platform/clock'
import { ask, toast } from '@/platform/ui'
import { addStored, photosOf, photosThere, stageRequest, stageRoad, uploadPhotos } from './stageRoad'
import type { Day } from './useDay'
import type { StagePhotos } from './useStagePhotos'

const time = () => getFormatTimeWithDate(today())

/** How the open stage gets to the server, now or later. */
export function useStageSending(day: Day, photos: StagePhotos, site: () => Site) {
  const { index, stage, isDone, own, keepUnsent } = photos
  const plan = () => day.state.day!

  /** What went up from here: whoever has taken it out since doesn't want it back. */
  const tried = new Set<string>()

  const record = (): QueuedStageCommit => {
    const { id, directorId, riskLevel, content, location, beginTime, endTime, directorName } = plan()
    const stageTitle = stage.value.title
    return {
      id,
      planId: id,
      location: site().location || '无位置信息',
      coordinate: coordinateOf(site()),
      system: site().system,
      tabCurrentIndex: index.value,
      directorId,
      info: { riskLevel, content, location, beginTime, endTime, directorName, stageTitle },
      imageList: own(),
      shown: [...idsOf(day.itemsOf(index.value).filter(photos.isOwn)), ...tried],
    }
  }

  /** Under this name it is noted what went out. */
  const draft = () => `stage ${plan().id} ${index.value}`

  /** As from the queue, and when it was done and how the place was found. */
  async function send(photosOnly = false): Promise<Result<Partial<Arrived<Request, unknown>>>> {
    const entry = record()
    const uploaded = await uploadPhotos(entry, keepUnsent, true)
    if (!uploaded.success) return uploaded
    for (const id of idsOf(entry.imageList)) tried.add(id)
    const whole = await addStored(entry)
    if (!whole.success) return whole
    // The work may have been handed over since it was shown. A stage is its director's to report, or refused.
    if (photosOnly || isDone.value) entry.directorId = whole.data
    const asDirector = same(entry.directorId, day.me)
    if (isDone.value) {
      const added = await sendStep(
        {
          before: () => [],
          traces: lists => photosThere(entry.id, lists, asDirector),
          send: lists => addPlanAction(entry.id, lists, asDirector),
        },
        partOf(draft(), 'more'),
        async () => done(photosOf(entry)),
      )
      if (!added.success) return added
      day.addPhotos(added.data.what, asDirector)
      toast('增补成功')
      return done({})
    }
    const placed = await place(entry)
    // Photos alone don't say where work begins: they may lie a little beside.
    if (!placed.success && !photosOnly) return { ...placed, message: `${placed.message}或离线提交` }
    const { path, body } = stageRequest(entry, photosOnly)
    const { location, coordinate, ...written } = body
    const isStart = index.value === 0 && asDirector && !photosOnly
    const { startPositionType } = site()
    const last = { location, coordinate, isOffline: '0', ...(isStart && { startPositionType }) }
    const sent = await sendStep(
      {
        before: stageRoad.before,
        traces: stageRoad.traces,
        makes: stageRoad.makes,
        send: what => post(what.path, { ...what.body, ...last, time: time() }),
      },
      draft(),
      async () => done({ path, body: written }),
    )
    if (!sent.success) return sent
    if (sent.data.isOutdated)
      await ask({ content: '此前已提交成功，之后修改的内容没有提交', showCancel: false })
    else {
      if (photosOnly) day.addPhotos(photosOf(entry), asDirector)
      toast(asDirector && !photosOnly ? '提交成功' : '上传成功')
    }
    return sent
  }

  /** Photos that came after it had arrived stay on the phone. */
  async function updateKept(isOutdated = false): Promise<void> {
    const entry = { ...record(), ...(isOutdated && { imageList: [] }), savedAt: time() }
    // A full phone hears of it from the server.
    await stageRoad.updateKept({ ...entry, queueId: '' }).catch(() => undefined)
    day.advance(entry)
  }

  /** On the phone, until there is a network. */
  async function keep(): Promise<Result<Partial<Arrived<Request, unknown>>>> {
    const entry = record()
    try {
      await enqueue('stage', { ...entry, sent: lastTry<Request>(draft()) })
    } catch {
      toast('手机存储空间不足，未能保存')
      return failed('unsent', '')
    }
    await dropDraft(draft())
    day.advance({ ...entry, savedAt: time() })
    return done({})
  }

  return { send, keep, updateKept }
}

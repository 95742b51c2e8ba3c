import { coordinateOf, type Site } from '@/areas/site/site'
import { addPlanAction, planAction, type PlanAction } from '@/common/businessServiceZQ/plans'
import {
  enqueue,
  isFiled,
  settle as settleKept,
  type QueuedStageCommit,
} from '@/common/locationSaveHelper/queue'
import { afterStage } from '@/common/locationSaveHelper/queuedDay'
import { getFormatTimeWithDate } from '@/common/public/dates'
import { done, failed, type Result } from '@/common/result'
import { groupOf, idsByList } from '@/common/stages'
import { inMapSystem } from '@/common/util/addresses'
import { batchUpload } from '@/common/util/uploads'
import { today } from '@/platform/clock'
import { holdToasts, toast } from '@/platform/ui'
import type { Day } from './useDay'
import type { StagePhotos } from './useStagePhotos'

const time = () => getFormatTimeWithDate(today())

/** How the open stage gets to the server, now or later. */
export function useStageSending(day: Day, photos: StagePhotos, site: () => Site) {
  const { index, stage, isDone, own, keepUnsent } = photos
  const plan = () => day.state.day!

  async function upload(): Promise<Result> {
    for (const item of own()) {
      item.uploadType = groupOf(stage.value, item.picture_group).kind
      item.address ||= site().location
    }
    const uploaded = await batchUpload(own())
    if (uploaded.success) await keepUnsent()
    return uploaded
  }

  const record = (): QueuedStageCommit => {
    const { id, directorId, riskLevel, content, location, beginTime, endTime, directorName } = plan()
    return {
      id,
      planId: id,
      location: site().location || '无位置信息',
      coordinate: coordinateOf(site()),
      system: site().system,
      tabCurrentIndex: index.value,
      directorId,
      info: { riskLevel, content, location, beginTime, endTime, directorName },
      imageList: own(),
    }
  }

  /** The director's own submission moves the day on; photos alone leave it where it is. */
  async function send(photosOnly = false): Promise<Result<unknown>> {
    const uploaded = await upload()
    if (!uploaded.success) return uploaded
    const { id } = plan()
    const asDirector = day.isDirector.value
    const lists = idsByList(stage.value, own(), !asDirector)
    if (isDone.value) return addPlanAction(id, lists, asDirector)
    const place = await inMapSystem(site())
    if (!place) {
      toast('地图服务没有应答，请稍后再试或离线提交')
      return failed('unanswered', '')
    }
    const asMember = photosOnly || !asDirector
    const suffix: PlanAction = asMember ? stage.value.member : stage.value.director
    const { result: reply, tell } = await holdToasts(() =>
      planAction(suffix, id, {
        planId: id,
        location: place.location,
        coordinate: coordinateOf(place),
        ...lists,
        time: time(),
        isOffline: '0',
        ...(asMember && { personId: day.me, personType: asDirector ? 0 : 1 }),
        ...(!asMember && index.value === 0 && { startPositionType: place.startPositionType }),
      }),
    )
    // Answers get lost, and networks repeat requests by themselves: what failed may have arrived before.
    const mayBeThere = !reply.success && !asMember && ['refused', 'unanswered'].includes(reply.why)
    const there = mayBeThere ? await isFiled('stage', record()) : undefined
    if (there?.success && there.data) {
      toast('提交成功', { icon: 'success' })
      return done()
    }
    tell()
    return reply
  }

  /** The page knows at once how far the day has come, whatever the network does next. */
  const advance = (entry: QueuedStageCommit) => {
    day.state.day = afterStage(plan(), { ...entry, savedAt: time() })
  }
  async function settle(): Promise<void> {
    const entry = record()
    await settleKept('stage', entry, time())
    advance(entry)
  }

  /** On the phone, until there is a network. */
  async function keep(): Promise<Result> {
    const entry = record()
    try {
      await enqueue('stage', entry)
    } catch {
      toast('手机存储空间不足，未能保存')
      return failed('unsent', '')
    }
    advance(entry)
    return done()
  }

  return { send, keep, settle }
}

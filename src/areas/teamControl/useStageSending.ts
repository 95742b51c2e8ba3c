import { coordinateOf, type Site } from '@/areas/site/site'
import { addPlanAction, planAction } from '@/common/businessServiceZQ/plans'
import { enqueue, isFiled, settle as settleKept } from '@/common/locationSaveHelper/queue'
import { place } from '@/common/locationSaveHelper/queue/road'
import { afterStage } from '@/common/businessServiceZQ/queuedDay'
import { getFormatTimeWithDate } from '@/common/public/dates'
import { done, failed, type Result } from '@/common/result'
import { today } from '@/platform/clock'
import { holdToasts, toast } from '@/platform/ui'
import { actionOf, photosOf, uploadPhotos } from './stageRoad'
import type { QueuedStageCommit } from './stageQueue'
import type { Day } from './useDay'
import type { StagePhotos } from './useStagePhotos'

const time = () => getFormatTimeWithDate(today())

/** How the open stage gets to the server, now or later. */
export function useStageSending(day: Day, photos: StagePhotos, site: () => Site) {
  const { index, stage, isDone, own, keepUnsent } = photos
  const plan = () => day.state.day!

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
    }
  }

  /** As from the queue, and when it was done and how the place was found. */
  async function send(photosOnly = false): Promise<Result<unknown>> {
    const entry = record()
    const uploaded = await uploadPhotos(entry)
    if (!uploaded.success) return uploaded
    await keepUnsent()
    if (isDone.value) return addPlanAction(entry.id, photosOf(entry), day.isDirector.value)
    const placed = await place(entry)
    if (!placed.success) {
      toast(`${placed.message}或离线提交`)
      return placed
    }
    const { action, body } = actionOf(entry, photosOnly)
    const { startPositionType } = site()
    const { result: reply, tell } = await holdToasts(() =>
      planAction(action, entry.id, {
        ...body,
        time: time(),
        isOffline: '0',
        ...(action === '/state/_start' && { startPositionType }),
      }),
    )
    // Answers get lost, and networks repeat requests by themselves: what failed may have arrived before.
    const mayBeThere =
      !reply.success && action === stage.value.director && ['refused', 'unanswered'].includes(reply.why)
    const there = mayBeThere ? await isFiled('stage', entry) : undefined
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

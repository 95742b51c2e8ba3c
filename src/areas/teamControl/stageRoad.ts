import { pathOf } from '@/common/businessServiceZQ/plans'
import { same } from '@/common/code'
import { withQuery } from '@/common/httpServiceZQ/query'
import type { QueuedStageCommit } from './stageQueue'
import type { Request, Road } from '@/common/locationSaveHelper/queue/kinds'
import { ask, place } from '@/common/locationSaveHelper/queue/road'
import { afterStage } from '@/common/businessServiceZQ/queuedDay'
import type { DailyPlan } from '@/common/records'
import { done, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { groupOf, holdsStage, idsByList, stages } from '@/common/stages'
import { change } from '@/common/storage'
import { batchUpload } from '@/common/util/uploads'

/** Whoever does not lead the work sends photos of their own. */
const isMember = ({ directorId }: QueuedStageCommit) => !!directorId && !same(directorId, personInfo()?.id)

/** Its photos by the lists that they belong to. */
export const photosOf = (entry: QueuedStageCommit) =>
  idsByList(stages[entry.tabCurrentIndex], entry.imageList, isMember(entry))

export function uploadPhotos({ tabCurrentIndex, imageList, location }: QueuedStageCommit, quiet = false) {
  for (const item of imageList) {
    item.uploadType = groupOf(stages[tabCurrentIndex], item.picture_group).kind
    item.address ||= location
  }
  return batchUpload(imageList, quiet)
}

/** The director's own submission moves the day on; photos alone leave it where it is. */
export function actionOf(entry: QueuedStageCommit, photosOnly = false) {
  const { planId, tabCurrentIndex, location, coordinate } = entry
  const { member, director } = stages[tabCurrentIndex]
  const asMember = photosOnly || isMember(entry)
  return {
    action: asMember ? member : director,
    body: {
      planId,
      location,
      coordinate,
      isOffline: '1',
      ...(asMember && { personId: personInfo()?.id, personType: isMember(entry) ? 1 : 0 }),
      ...photosOf(entry),
    },
  }
}

export const stageRoad: Road<'stage'> = {
  async prepare(entry, keep): Promise<Result<Request>> {
    const sent = await uploadPhotos(entry, true)
    if (!sent.success) return sent
    await keep()
    const placed = await place(entry, keep)
    if (!placed.success) return placed
    const { action, body } = actionOf(entry)
    return done({ path: pathOf(action, entry.id), body })
  },
  taken(entry) {
    // A member's photos are a list on the server, which the same ids do not lengthen.
    if (isMember(entry)) return Promise.resolve(done(false))
    return ask<DailyPlan>(withQuery('/quv-pla/plans/planId', { planId: entry.id }), day =>
      holdsStage(day, entry.tabCurrentIndex, photosOf(entry)),
    )
  },
  settle: entry =>
    change('lineOff_Plans', old => old.map(day => (day.id === entry.id ? afterStage(day, entry) : day))),
}

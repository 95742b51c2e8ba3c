import { pathOf } from '@/common/businessServiceZQ/plans'
import { getPlanInfo, getPlanState, getPlanWorkers } from '@/common/businessServiceZQ/queries'
import { same } from '@/common/code'
import type { QueuedStageCommit } from '@/common/locationSaveHelper/queue'
import type { Request, Road } from '@/common/locationSaveHelper/queue/kinds'
import { place } from '@/common/locationSaveHelper/queue/road'
import { verdictOn } from '@/common/locationSaveHelper/queue/verdict'
import { afterStage } from '@/common/businessServiceZQ/queuedDay'
import type { Options } from '@/common/httpServiceZQ'
import type { MediaItem } from '@/common/media'
import { valued } from '@/common/operation'
import type { DailyPlan } from '@/common/records'
import { done, together, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { groupOf, holdsStage, idsByList, stages, type StageIndex } from '@/common/stages'
import { change } from '@/common/storage'
import { batchUpload } from '@/common/util/uploads'
import { toast } from '@/platform/ui'
import { draftsOf, keepDrafts, notAmong } from './drafts'
import { storedItems } from './flow'

/** Whoever does not lead the work sends photos of their own. */
const isMember = ({ directorId }: QueuedStageCommit) => !!directorId && !same(directorId, personInfo()?.id)

/** Its photos by the lists that they belong to. */
export const photosOf = (entry: QueuedStageCommit) =>
  idsByList(stages[entry.tabCurrentIndex], entry.imageList, isMember(entry))

const photosIn = (body: Request['body']) =>
  Object.fromEntries(Object.entries(body).filter(([, value]) => Array.isArray(value))) as Record<
    string,
    string[]
  >

/** The photos of a stage as the server has them now, everybody's. */
export async function storedNow(
  day: DailyPlan,
  index: StageIndex,
  options?: Options,
): Promise<Result<MediaItem[]>> {
  const reply = await together(getPlanState(day.id, options), getPlanWorkers(day.id, options))
  if (!reply.success) return reply
  const [plan, workers] = reply.data
  return done(storedItems({ ...day, ...plan }, workers, index))
}

/**
 * The lists go out whole: with what this person has sent since the photos of the stage were shown, from another phone or
 * right before the network was gone. Without an answer nothing goes out: it would take those photos away.
 */
export async function addStored(entry: QueuedStageCommit): Promise<Result> {
  const { id, directorId, tabCurrentIndex, imageList, shown = [] } = entry
  const stored = await storedNow({ id, directorId }, tabCurrentIndex, { quiet: true })
  if (!stored.success) return verdictOn(stored) === 'refused' ? done() : stored
  const me = personInfo()?.id
  const isOwn = ({ personId, fileId }: MediaItem) => same(personId, me) && !shown.includes(fileId!)
  imageList.push(...notAmong(imageList, stored.data.filter(isOwn)))
  return done()
}

export function uploadPhotos({ tabCurrentIndex, imageList, location }: QueuedStageCommit, quiet = false) {
  for (const item of imageList) {
    item.uploadType = groupOf(stages[tabCurrentIndex], item.picture_group).kind
    item.address ||= location
  }
  return batchUpload(imageList, quiet)
}

/** The director's own submission moves the day on; photos alone leave it where it is. */
export function stageRequest(entry: QueuedStageCommit, photosOnly = false): Request {
  const { id, planId, tabCurrentIndex, location, coordinate } = entry
  const { member, director } = stages[tabCurrentIndex]
  const asMember = photosOnly || isMember(entry)
  return {
    path: pathOf(asMember ? member : director, id),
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

/** Which stage a request moves the day on by. */
const stageIn = (path: string) => stages.findIndex(({ director }) => path.includes(director))

/** Whether the day, or somebody's own record in it, holds all of these photos. */
export async function photosThere(
  planId: string,
  lists: Record<string, string[]>,
): Promise<Result<string[]>> {
  const ids = Object.values(lists).flat()
  const quietly = { quiet: true }
  return valued(
    await together(getPlanInfo(planId, quietly), getPlanWorkers(planId, quietly)),
    ([day, workers]) =>
      ids.length > 0 &&
      [day, ...workers].some(record => {
        const known: unknown[] = Object.values(record).flat()
        return ids.every(id => known.includes(id))
      }),
  )
}

const isUploaded = ({ imageList }: QueuedStageCommit) => imageList.every(item => item.fileId)

export const stageRoad: Road<'stage'> = {
  async prepare(entry, keep) {
    const sent = await uploadPhotos(entry, true)
    if (!sent.success) return sent
    await keep?.()
    const whole = await addStored(entry)
    if (!whole.success) return whole
    const placed = await place(entry, keep)
    return placed.success ? done(stageRequest(entry)) : placed
  },
  // With it went what another phone had added.
  isAsSent: async (entry, { body }) =>
    isUploaded(entry) &&
    Object.entries(photosOf(entry)).every(([list, ids]) =>
      ids.every(id => photosIn(body)[list]?.includes(id)),
    ),
  // Photos alone are lists, which can be sent anew.
  makes: ({ path }) => stageIn(path) >= 0,
  // What was uploaded for this stage is nowhere else, and without photos nothing of it could be lost.
  before: () => [],
  async traces({ path, body }) {
    const index = stageIn(path)
    if (index < 0) return photosThere(String(body.planId), photosIn(body))
    return valued(
      await getPlanInfo(String(body.planId), { quiet: true }),
      day => holdsStage(day, index as StageIndex, photosIn(body)) && stages[index]!.state,
    )
  },
  // The stage is over: its page adds the photos that came since.
  async rest(entry, request) {
    const { id, tabCurrentIndex: index, imageList } = entry
    const sent = Object.values(photosIn(request?.body ?? {})).flat()
    const [arrived, since] = [true, false].map(was =>
      imageList.filter(({ fileId }) => was === (!!fileId && sent.includes(fileId))),
    )
    await keepDrafts(id, index, [...draftsOf(id, index), ...notAmong(draftsOf(id, index), since!)])
    await stageRoad.settle({ ...entry, imageList: arrived! })
    return done(() => toast('新增的照片已放回该作业，可在作业中增补', { duration: 4000 }))
  },
  async settle(entry) {
    const { id, tabCurrentIndex: index, imageList } = entry
    await change('lineOff_Plans', old => old.map(day => (day.id === id ? afterStage(day, entry) : day)))
    // The app may have been killed before the page forgot them.
    const left = draftsOf(id, index)
    if (left.length) await keepDrafts(id, index, notAmong(imageList, left))
  },
}

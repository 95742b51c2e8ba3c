import { pathOf } from '@/common/businessServiceZQ/plans'
import { getPlanInfo, getPlanState, getPlanWorkers, type Worker } from '@/common/businessServiceZQ/queries'
import { same } from '@/common/code'
import type { QueuedStageCommit } from '@/common/locationSaveHelper/queue'
import type { Request, Road } from '@/common/locationSaveHelper/queue/kinds'
import { named, place } from '@/common/locationSaveHelper/queue/road'
import { verdictOn } from '@/common/locationSaveHelper/queue/verdict'
import { afterStage } from '@/common/businessServiceZQ/queuedDay'
import type { Options } from '@/common/httpServiceZQ'
import type { MediaItem } from '@/common/media'
import { valued } from '@/common/operation'
import type { DailyPlan } from '@/common/records'
import { done, isGone, together, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import {
  groupOf,
  holdsAll,
  holdsOnly,
  holdsStage,
  idsByList,
  stages,
  withoutPhotos,
  type StageIndex,
} from '@/common/stages'
import { change, peek } from '@/common/storage'
import { batchUpload } from '@/common/util/uploads'
import { ask, toast } from '@/platform/ui'
import { draftsOf, keepDrafts, notAmong } from './drafts'
import { needOf, ofGroup, storedItems } from './flow'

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

const recordsOf = (planId: string, options?: Options) =>
  together(getPlanState(planId, options), getPlanWorkers(planId, options))
const itemsIn = (day: DailyPlan, index: StageIndex, [plan, workers]: [DailyPlan, Worker[]]) =>
  storedItems({ ...day, ...plan }, workers, index)

/** The photos of a stage as the server has them now, everybody's. */
export async function storedNow(day: DailyPlan, index: StageIndex): Promise<Result<MediaItem[]>> {
  const reply = await recordsOf(day.id)
  return reply.success ? done(itemsIn(withoutPhotos(day), index, reply.data)) : reply
}

/**
 * The lists go out whole: with what this person has sent since the photos of the stage were shown, from another phone or
 * right before the network was gone. Without an answer nothing goes out: it would take those photos away. Tells who leads
 * the work by now: the photos of the day are theirs.
 */
export async function addStored(entry: QueuedStageCommit): Promise<Result<string | undefined>> {
  const { id, directorId, tabCurrentIndex, imageList, shown = [] } = entry
  const reply = await recordsOf(id, { quiet: true })
  if (!reply.success) return verdictOn(reply) === 'refused' ? done(directorId) : reply
  const stored = itemsIn({ id, directorId }, tabCurrentIndex, reply.data)
  const isOwn = ({ personId }: MediaItem) => same(personId, personInfo()?.id)
  const others = stored.filter(item => !isOwn(item))
  const since = stored.filter(item => isOwn(item) && !shown.includes(item.fileId!))
  entry.imageList = [...notAmong(others, imageList), ...notAmong(imageList, since)]
  return done(reply.data[0].directorId ?? directorId)
}

/** Each photo is kept with its id as soon as it is up: the next try begins where this one ended. */
export async function uploadPhotos(
  entry: QueuedStageCommit,
  kept?: () => Promise<unknown>,
  isWaitedFor = false,
): Promise<Result> {
  const { id, tabCurrentIndex: index, imageList, location } = entry
  for (const item of imageList) {
    item.uploadType = groupOf(stages[index], item.picture_group).kind
    item.address ||= location
  }
  const day = peek('lineOff_Plans').find(plan => plan.id === id) ?? { id }
  const lists = stages[index].groups.map(({ group, title }) => ({
    title,
    items: ofGroup(imageList, group),
    least: needOf(day, index, group)?.least ?? 0,
  }))
  return named(await batchUpload(imageList, { kept, among: isWaitedFor ? imageList : [] }), lists)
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

/** Whether this person's own record, which for the director is the day, has come to hold these photos and no others. */
export async function photosThere(
  planId: string,
  lists: Record<string, string[]>,
  asDirector: boolean,
): Promise<Result<string[]>> {
  const holds = (record: Record<string, unknown> = {}) =>
    Object.values(lists).flat().length > 0 && holdsOnly(record, lists)
  if (asDirector) return valued(await getPlanInfo(planId, { quiet: true }), holds)
  return valued(await getPlanWorkers(planId, { quiet: true }), workers =>
    holds(workers.find(({ personId }) => same(personId, personInfo()?.id))),
  )
}

const isUploaded = ({ imageList }: QueuedStageCommit) => imageList.every(item => item.fileId)

export const stageRoad: Road<'stage'> = {
  async prepare(entry, keep) {
    const sent = await uploadPhotos(entry, keep)
    if (!sent.success) return sent
    const whole = await addStored(entry)
    if (!whole.success) return whole
    const placed = await place(entry, keep)
    return placed.success ? done(stageRequest(entry)) : placed
  },
  // With a stage went what another phone had added. Photos alone are lists, which can be sent anew: they don't report it,
  // and may lack what was taken out since.
  isAsSent: async (entry, { path, body }) =>
    stageIn(path) >= 0 && isUploaded(entry) && holdsAll(photosIn(body), photosOf(entry)),
  makes: ({ path }) => stageIn(path) >= 0,
  // What was uploaded for this stage is nowhere else, and without photos nothing of it could be lost.
  before: () => [],
  async traces({ path, body }) {
    const index = stageIn(path)
    const found =
      index < 0
        ? await photosThere(String(body.planId), photosIn(body), body.personType === 0)
        : valued(
            await getPlanInfo(String(body.planId), { quiet: true }),
            day => holdsStage(day, index as StageIndex, photosIn(body)) && stages[index]!.state,
          )
    // A day that is gone has nothing of it.
    return isGone(found) ? done([]) : found
  },
  // The stage is over: its page adds the photos that came since.
  async rest(entry, request) {
    const content = '此前已提交成功，之后新增的照片没有提交，是否放回作业中增补？'
    if (!request || !(await ask({ content, confirmText: '放回' }))) return done(undefined)
    const { id, tabCurrentIndex: index, imageList } = entry
    const sent = Object.values(photosIn(request.body)).flat()
    const [arrived, since] = [true, false].map(was =>
      imageList.filter(({ fileId }) => was === (!!fileId && sent.includes(fileId))),
    )
    await keepDrafts(id, index, [...draftsOf(id, index), ...notAmong(draftsOf(id, index), since!)])
    entry.imageList = arrived!
    return done({ there: () => toast('新增的照片已放回该作业，可在作业中增补', { duration: 4000 }) })
  },
  async updateKept(entry) {
    const { id, tabCurrentIndex: index, imageList } = entry
    await change('lineOff_Plans', old => old.map(day => (day.id === id ? afterStage(day, entry) : day)))
    // The app may have been killed before the page forgot them.
    const left = draftsOf(id, index)
    if (left.length) await keepDrafts(id, index, notAmong(imageList, left))
  },
}

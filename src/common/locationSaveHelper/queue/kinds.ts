import { same } from '@/common/code'
import type { AppEvents } from '@/common/events'
import { problemEntries, violationEntries, type Uploader } from '@/common/findings'
import { get } from '@/common/httpServiceZQ'
import { withQuery } from '@/common/httpServiceZQ/query'
import type { MediaItem } from '@/common/media'
import type { DailyPlan } from '@/common/records'
import { done, failed, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { groupOf, holdsStage, idsByList, stages, type StageIndex } from '@/common/stages'
import { change } from '@/common/storage'
import { gcj02 } from '@/common/util/geography'
import { convertCoord } from '@/common/util/mapService'
import { batchUpload, uploadNew } from '@/common/util/uploads'
import { now } from '@/platform/clock'
import { pause } from '@/platform/patience'
import { afterStage } from '../queuedDay'
import type { Entry, QueueName, Summary, UploadHistoryEntry } from './entries'

export interface Request {
  path: string
  body: Record<string, unknown>
}

export interface Kind<N extends QueueName> {
  key: 'lineOff_commitPlans_array' | 'lineOff_commitDuty_array' | 'lineOff_commitSupervision_array'
  dataType: UploadHistoryEntry['dataType']
  event: Extract<keyof AppEvents, 'refreshHomeDailyPlans' | 'refreshHomeOnDutys' | 'refreshHomeSupervisions'>
  /** Entries of the same line wait for each other. */
  line: (entry: Entry<N>) => string
  /** Whether it must arrive before another one of its line. */
  precedes?: (entry: Entry<N>, other: Entry<N>) => boolean
  /** Puts what the server has taken into what the phone keeps for times without a network. */
  settle: (entry: Entry<N>) => Promise<void>
  /** Uploads what is new and builds the request. `keep` puts the file ids into storage. */
  prepare: (entry: Entry<N>, keep: () => Promise<void>) => Promise<Result<Request>>
  /** Whether the server has it already. */
  taken: (entry: Entry<N>) => Promise<Result<boolean>>
}

/** Asks the server for what it holds. A record that it doesn't have is not there, which is an answer too. */
async function ask<T>(path: string, isThere: (known: T) => boolean): Promise<Result<boolean>> {
  const reply = await get<T | null>(path, {}, { quiet: true })
  if (reply.success) return done(!!reply.data && isThere(reply.data))
  return reply.status === 404 ? done(false) : reply
}

/** A server may still be at work on a request that ran out of time. */
const mostWork = 10_000
/** Of a second request it would make a second record. */
const untilDone = ({ asked = 0 }: { asked?: number }) =>
  pause(Math.max(0, Math.min(asked + mostWork - now(), mostWork)))

const uploader =
  (kind: string, keep: () => Promise<void>): Uploader =>
  items =>
    uploadNew(items, kind, { quiet: true, kept: keep })

/** Without a network nobody could bring a position into the servers' system, so it is done before it is sent. */
async function place(
  entry: Entry<'stage' | 'inspection'>,
  keep: () => Promise<void>,
): Promise<Result<{ coordinate?: string }>> {
  const [longitude, latitude] = entry.coordinate?.split(',').map(Number) ?? []
  if (entry.system === 'GCJ-02' && longitude && latitude) {
    const point = await convertCoord(gcj02(longitude, latitude))
    if (!point) return failed('unanswered', '地图服务没有应答，请稍后再试')
    Object.assign(entry, { coordinate: point.join(), system: 'map service' })
    await keep()
  }
  return done({ coordinate: entry.coordinate })
}

const dayOf = (time: string | undefined) => time?.slice(0, 10) ?? ''

/** What an entry holds for the phone alone. Of its photos the server gets the ids. */
const ownMembers = [
  'imageList',
  'info',
  'system',
  'queueId',
  'savedAt',
  'asked',
  'edited',
  'failures',
  'refused',
  'sourceIndex',
  'inspectionDataId',
  'wasFiled',
  'former',
]
const recordOf = (entry: Entry<'inspection' | 'supervision'>): Record<string, unknown> =>
  Object.fromEntries(Object.entries(entry).filter(([member]) => !ownMembers.includes(member)))

interface Known {
  attachmentIds?: string[]
}
const idsOf = (photos: MediaItem[]) => photos.flatMap(item => item.fileId ?? [])
/** Photos tell best whose record it is: two visits can begin in the same second. */
function isOurs({ imageList }: Entry<'inspection' | 'supervision'>, known: Known, isSameTime: boolean) {
  const photos = idsOf(imageList)
  const { attachmentIds = [] } = known
  return photos.length && attachmentIds.length ? attachmentIds.some(id => photos.includes(id)) : isSameTime
}

/** Whoever does not lead the work sends photos of their own. */
const isMember = ({ directorId }: { directorId?: string }) =>
  !!directorId && !same(directorId, personInfo()?.id)

const stage: Kind<'stage'> = {
  key: 'lineOff_commitPlans_array',
  dataType: 0,
  event: 'refreshHomeDailyPlans',
  line: entry => entry.id,
  precedes: (entry, other) => entry.id === other.id && entry.tabCurrentIndex < other.tabCurrentIndex,
  settle: entry =>
    change('lineOff_Plans', old => old.map(day => (day.id === entry.id ? afterStage(day, entry) : day))),
  async prepare(entry, keep) {
    const own = stages[entry.tabCurrentIndex]
    for (const item of entry.imageList) item.uploadType = groupOf(own, item.picture_group).kind
    const sent = await batchUpload(entry.imageList, true)
    if (!sent.success) return sent
    await keep()
    const placed = await place(entry, keep)
    if (!placed.success) return placed
    const asMember = isMember(entry)
    return done({
      path: withQuery(`/quv-pla/plans/planId${asMember ? own.member : own.director}`, {
        planId: entry.id,
        _method: 'put',
      }),
      body: {
        planId: entry.planId,
        location: entry.location,
        ...placed.data,
        isOffline: '1',
        ...(asMember && { personId: personInfo()?.id, personType: 1 }),
        ...idsByList(own, entry.imageList, asMember),
      },
    })
  },
  taken({ id, tabCurrentIndex: index, imageList, ...entry }) {
    // A member's photos are a list on the server, which the same ids do not lengthen.
    if (isMember(entry)) return Promise.resolve(done(false))
    return ask<DailyPlan>(withQuery('/quv-pla/plans/planId', { planId: id }), day =>
      holdsStage(day, index, idsByList(stages[index], imageList, false)),
    )
  },
}

const isAssigned = ({ inspectionDataId, sourceIndex }: Entry<'inspection'>) =>
  !!inspectionDataId && sourceIndex === 0

const inspection: Kind<'inspection'> = {
  key: 'lineOff_commitDuty_array',
  dataType: 1,
  event: 'refreshHomeOnDutys',
  line: entry => entry.queueId,
  settle: ({ inspectionDataId }) =>
    change('lineOff_Dutys', old => old.filter(({ id }) => id !== inspectionDataId)),
  async prepare(entry, keep) {
    const upload = uploader('CHECK_SCENE', keep)
    const attachmentIds = await upload(entry.imageList)
    if (!attachmentIds.success) return attachmentIds
    const problems = await problemEntries(entry.problems, upload)
    if (!problems.success) return problems
    const violations = await violationEntries(entry.violations, upload)
    if (!violations.success) return violations
    const placed = await place(entry, keep)
    if (!placed.success) return placed
    return done({
      path: isAssigned(entry)
        ? withQuery('/quv-pla/inspections/inspectionId/_commit', {
            inspectionId: entry.inspectionDataId,
            _method: 'put',
          })
        : '/quv-pla/inspections',
      body: {
        ...recordOf(entry),
        ...placed.data,
        signCoordinate: entry.coordinate,
        attachmentIds: attachmentIds.data,
        problems: problems.data,
        violations: violations.data,
      },
    })
  },
  async taken(entry) {
    type Inspection = Known & { signInTime?: string }
    const isIt = (known: Inspection) =>
      isOurs(entry, known, !!known.signInTime && known.signInTime === entry.signInTime)
    await untilDone(entry)
    if (isAssigned(entry))
      return ask<Inspection>(
        withQuery('/quv-pla/inspections/inspectionId', { inspectionId: entry.inspectionDataId }),
        isIt,
      )
    return ask<Inspection[]>(
      entry.planId
        ? withQuery('/quv-pla/plans/planId/inspections', { planId: entry.planId })
        : withQuery('/quv-pla/persons/personId/inspections', {
            personId: personInfo()?.id,
            date: dayOf(entry.signInTime),
            days: 1,
          }),
      all => all.some(isIt),
    )
  },
}

interface SupervisionRecord extends Known {
  leaderCardId?: string
  beginTime?: string
  endTime?: string
}

const recordPath = (id: string | undefined) =>
  withQuery('/quv-pla/supervision/detail/supervisionRecord/id', { id })

/** Of a filed record only what was changed here is written: somebody else may have written on it since. */
async function changedOnly(
  { id, former, imageList }: Entry<'supervision'>,
  record: Record<string, unknown>,
): Promise<Result<Record<string, unknown>>> {
  const photos = idsOf(imageList)
  if (!former) return done({ ...record, attachmentId: photos })
  const reply = await get<SupervisionRecord | undefined>(recordPath(id), {}, { quiet: true })
  if (!reply.success) return reply
  // Of one that is gone the server says so when it gets the change.
  const { data: stored = {} } = reply
  const isUntouched = (name: string) => JSON.stringify(record[name]) === JSON.stringify(former[name])
  const others = Object.entries(stored).filter(
    ([name, value]) => name !== 'id' && value !== null && isUntouched(name),
  )
  const [known, before] = [stored.attachmentIds ?? [], idsOf(former.imageList)]
  return done({
    ...record,
    ...Object.fromEntries(others),
    attachmentId: [
      ...known.filter(photo => photos.includes(photo) || !before.includes(photo)),
      ...photos.filter(photo => !known.includes(photo) && !before.includes(photo)),
    ],
  })
}

const supervision: Kind<'supervision'> = {
  key: 'lineOff_commitSupervision_array',
  dataType: 2,
  event: 'refreshHomeSupervisions',
  line: entry => entry.queueId,
  settle: entry =>
    change('lineOff_supervision', old =>
      old.filter(({ supervisionId }) => supervisionId !== entry.supervisionId),
    ),
  async prepare(entry, keep) {
    const attachmentId = await uploader('LEAD_SUPER', keep)(entry.imageList)
    if (!attachmentId.success) return attachmentId
    // A filed record has its violations already.
    const violations = entry.wasFiled ? [] : entry.violationList
    const violationList = await violationEntries(violations, uploader('LEAD_SCENE', keep), { full: false })
    if (!violationList.success) return violationList
    const record = await changedOnly(entry, recordOf(entry))
    if (!record.success) return record
    return done({
      path: `/quv-pla/supervisionCommand/${entry.wasFiled ? 'update' : 'submit'}SupervisionRecord`,
      body: {
        ...record.data,
        picTime: entry.savedAt?.slice(0, 16),
        violationList: entry.wasFiled ? undefined : violationList.data,
        ...(record.data.supervisionType === '02' ? { groupId: '' } : { planId: '' }),
      },
    })
  },
  async taken(entry) {
    // The same change can be sent twice.
    if (entry.wasFiled) return done(false)
    const isIt = (known: SupervisionRecord) =>
      !!known.beginTime &&
      isOurs(entry, known, known.beginTime === entry.beginTime && known.endTime === entry.endTime)
    await untilDone(entry)
    if (entry.id) return ask<SupervisionRecord>(recordPath(entry.id), isIt)
    const day = dayOf(entry.beginTime)
    return ask<{ items?: { planSupervisionRecordView?: SupervisionRecord }[] }>(
      withQuery('/quv-pla/supervision/query/recordPage', {
        page: 1,
        size: 999,
        state: 1,
        organizationId: personInfo()?.currentOrgId,
        beginTime: day,
        endTime: day,
      }),
      ({ items = [] }) =>
        items.some(
          ({ planSupervisionRecordView: known }) =>
            !!known && same(known.leaderCardId, entry.leaderCardId) && isIt(known),
        ),
    )
  },
}

export const kinds: { [N in QueueName]: Kind<N> } = { stage, inspection, supervision }

/** What the cards of the offline page show of an entry. */
export const summaryOf = ({ info, ...entry }: Entry): Summary =>
  'tabCurrentIndex' in entry
    ? { ...info, stageTitle: stages[entry.tabCurrentIndex as StageIndex].title }
    : info

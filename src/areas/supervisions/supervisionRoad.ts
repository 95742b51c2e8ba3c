/*
 * Builds the request for a queued supervision and finds out whether an earlier one arrived. A new
 * record is sent whole. A change of a filed one is first merged with the record on the server, and
 * waits as 'unsent' when both sides have changed the same; `rest` then lets the owner choose
 * through `chosenIn`, after which the entry can be prepared again. The path of a request tells the
 * two cases apart once it has been built.
 */
import { built, dayOf, hasPhotos, recordOf, visitsAmong } from '@/areas/inspections/visitRoad'
import { getFound } from '@/areas/violations/record'
import { idsOf, violationEntries } from '@/common/findings'
import { get } from '@/common/httpServiceZQ'
import { withQuery } from '@/common/httpServiceZQ/query'
import type { Entry } from '@/common/locationSaveHelper/queue'
import type { Request, Road } from '@/common/locationSaveHelper/queue/kinds'
import { valued } from '@/common/operation'
import { done, failed, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { change } from '@/common/storage'
import { fieldText } from '@/components/card/fields'
import { changesOf, copy, holds, layOver, startSince } from '@/composables/changes'
import { settled, withTeller } from '@/composables/disputes'
import { situationFacts, situationNames, writtenFacts, type SupervisionRecord } from './record'

/** A visit as the server tells it. */
interface FiledRecord {
  id?: string
  planSupervisionRecordViewId?: string
  attachmentIds?: string[]
}

async function getFiled(id: string | undefined): Promise<Result<FiledRecord[]>> {
  const path = withQuery('/quv-pla/supervision/detail/supervisionRecord/id', { id })
  const reply = await get<FiledRecord | undefined>(path, {}, { quiet: true })
  // A list of one or none, so that `traces` can treat it like the records of a whole day.
  return reply.success ? done(reply.data ? [reply.data] : []) : reply
}

/** Those of the organisation that were filed for one day. */
async function getRecords(day: string): Promise<Result<FiledRecord[]>> {
  // State 1 is the one that `isSupervised` asks for. The day is both begin and end, and a single
  // page of up to 999 records is read.
  const path = withQuery('/quv-pla/supervision/query/recordPage', {
    page: 1,
    size: 999,
    state: 1,
    organizationId: personInfo()?.currentOrgId,
    beginTime: day,
    endTime: day,
  })
  type Row = { planSupervisionRecordView?: FiledRecord }
  const reply = await get<{ items?: Row[] } | undefined>(path, {}, { quiet: true })
  if (!reply.success) return reply
  // Rows without a record fall out here.
  return done((reply.data?.items ?? []).flatMap(row => row.planSupervisionRecordView ?? []))
}

/** What was changed here and by somebody else too; `now` is the record with all other changes. */
function disputedIn({ former, sent }: Entry<'supervision'>, record: object, stored: object) {
  // A copy, because `layOver` writes the undisputed changes into it while `stored` must stay as
  // the server told it.
  const now = copy(stored) as Record<string, unknown>
  // There must be a `former`: both callers turn away entries without one before they get here.
  const known = Object.keys(former!)
  // Members that `former` didn't have can't be compared, so they are left out.
  const own = Object.fromEntries(Object.entries(record).filter(([name]) => known.includes(name)))
  // Takes the last request into account: what it has already written on the server is the owner's
  // own change, not somebody else's.
  const start = startSince(recordOf(former as Entry<'supervision'>), now, sent?.what.body)
  // The situations are passed as one group, since they are evaluated together.
  return { now, disputed: layOver(now, changesOf(start, { ...start, ...own }, [situationNames])) }
}

/** Of a filed record only what was changed here is written: somebody else may have written on it since. */
async function changedOnly(
  entry: Entry<'supervision'>,
  record: Record<string, unknown>,
): Promise<Result<Record<string, unknown>>> {
  const { id, former, imageList } = entry
  const photos = idsOf(imageList)
  // Without a former state there is nothing to merge with, so the record goes out as it is.
  if (!former) return done({ ...record, attachmentId: photos })
  const reply = await getFiled(id)
  if (!reply.success) return reply
  // Of one that is gone the server says so when it gets the change.
  const [stored] = reply.data
  // Nothing is sent until the owner has chosen, or one of the two versions would be lost
  // unnoticed.
  if (stored && disputedIn(entry, record, stored).disputed.length)
    return failed('unsent', '该督导记录已由他人更改，请重新提交并选择')
  // Compared as JSON, so that equal arrays and objects count as untouched. A member that is
  // missing on both sides does too, and is thereby taken from the server.
  const isUntouched = (name: string) => JSON.stringify(record[name]) === JSON.stringify(former[name])
  // The server's values for all that wasn't touched here. Its `id` is left out, as the entry has
  // its own, and a null may not replace what the record holds.
  const others = Object.entries(stored ?? {}).filter(
    ([name, value]) => name !== 'id' && value !== null && isUntouched(name),
  )
  // With 1 and 3 on the server, 1 and 2 before, and 1, 2 and 4 here: 1 stays as it is still
  // wanted, 3 because it was added by somebody else, and 4 is appended as new. Photo 2 was there
  // before and is gone from the server, so it isn't brought back.
  const [known, before] = [stored?.attachmentIds ?? [], idsOf(former.imageList)]
  return done({
    ...record,
    ...Object.fromEntries(others),
    attachmentId: [
      ...known.filter(photo => photos.includes(photo) || !before.includes(photo)),
      ...photos.filter(photo => !known.includes(photo) && !before.includes(photo)),
    ],
  })
}

/**
 * A change that waits for its owner, because somebody else has changed the same: with what he chooses it can go out.
 * Nothing where there is no choice, or he left it open.
 */
export async function chosenIn(
  entry: Entry<'supervision'>,
): Promise<Partial<Entry<'supervision'>> | undefined> {
  // An entry without `former`, a failed request and a record that is gone all end in undefined
  // below: there is nothing to choose between.
  const reply = entry.former ? await getFiled(entry.id) : done([])
  const [stored] = reply.success ? reply.data : []
  if (!stored) return undefined
  const { now, disputed } = disputedIn(entry, recordOf(entry), stored)
  // The disputes come in groups, which are flattened to the names of their members.
  const names = disputed.flat().map(({ path }) => path)
  const facts = [...writtenFacts, ...situationFacts].filter(({ key = '' }) => names.includes(key))
  // Words one version for the question, with only those disputed facts that it has a value for.
  const tell = (_: object, values: object) =>
    facts
      .filter(({ key = '' }) => key in values)
      .map(fact => ({ label: fact.label ?? '', text: fieldText(fact, values as SupervisionRecord) }))
  // Without a dispute nobody is asked. The answer has to be awaited before `now` is read below,
  // since it decides what stands there.
  if (!names.length || !(await withTeller(tell, () => settled(undefined, disputed)))) return undefined
  const only = (record: object) =>
    Object.fromEntries(Object.entries(record).filter(([name]) => names.includes(name)))
  // The disputed members of `former` become the server's present ones. If it was '原来的要求' and a
  // colleague's text is stored now, that text becomes the new starting point, and the owner's
  // choice is the only change left. Otherwise the same question would come again.
  return { ...only(now), former: { ...entry.former!, ...only(stored) } }
}

/** Whether a filed record says what a change of it has said. */
function hasAll(known: FiledRecord | undefined, { attachmentId, ...body }: Request['body']): boolean {
  // Only the written texts and the situations are compared, besides the photos, which the server
  // names `attachmentIds` and a request `attachmentId`.
  const names = [...writtenFacts.map(({ key = '' }) => key), ...situationNames]
  const told = Object.fromEntries(names.map(name => [name, body[name]]))
  return holds(known, { ...told, attachmentIds: attachmentId })
}

/**
 * `makes`, `before` and `traces` recognise a change by this path.
 */
const updatePath = '/quv-pla/supervisionCommand/updateSupervisionRecord'

export const supervisionRoad: Road<'supervision'> = {
  ...built({ own: 'LEAD_SUPER', finding: 'LEAD_SCENE' }, async entry => {
    // Must come first: it may find that the change has to wait, and then no request is built.
    const record = await changedOnly(entry, recordOf(entry))
    if (!record.success) return record
    // An update leaves the violations out. The target that doesn't fit the kind is blanked at the
    // end, over the record's own: a visit to a site, '02', sends an empty `groupId`.
    return done({
      path: entry.wasFiled ? updatePath : '/quv-pla/supervisionCommand/submitSupervisionRecord',
      body: {
        ...record.data,
        picTime: entry.savedAt?.slice(0, 16),
        violationList: entry.wasFiled ? undefined : violationEntries(entry.violationList, { full: false }),
        ...(record.data.supervisionType === '02' ? { groupId: '' } : { planId: '' }),
      },
    })
  }),
  // The same change can be sent twice.
  makes: ({ path }) => path !== updatePath,
  before: ({ path, body }) =>
    path === updatePath || hasPhotos(body.attachmentId, body.violationList) ? [] : undefined,
  async traces({ path, body }) {
    // A change is found by its id and counts as arrived when the filed record says the same.
    if (path === updatePath) return valued(await getFiled(String(body.id)), ([known]) => hasAll(known, body))
    // A new record with an id is looked up by it; without one, all that were filed for the day of
    // its begin are candidates.
    const { id, leaderCardId, leaderRequire, discoverProblems, other, attachmentId, violationList } = body
    // What the leader wrote tells his record from others of that day, together with its photos and
    // violations.
    const told = { leaderCardId, leaderRequire, discoverProblems, other }
    return visitsAmong(
      await (id ? getFiled(String(id)) : getRecords(dayOf(body.beginTime))),
      known => known.planSupervisionRecordViewId || known.id,
      { ...told, photos: attachmentId, violations: violationList },
      recordId => getFound(recordId, { quiet: true }),
    )
  },
  async rest(entry, ...more) {
    // The queue seldom needs it.
    if (!entry.wasFiled) return (await import('./filedVisit')).restOfVisit(entry, ...more)
    // Undefined when nothing was settled, and then no new members are handed back.
    const chosen = await chosenIn(entry)
    // The last request is handed on with the choice, because `disputedIn` needs it at the next
    // attempt.
    return done(chosen && { here: { ...chosen, sent: entry.sent } })
  },
  // Drops the kept drafts of the same supervision and leaves the others.
  updateKept: entry =>
    change('lineOff_supervision', old =>
      old.filter(({ supervisionId }) => supervisionId !== entry.supervisionId),
    ),
}

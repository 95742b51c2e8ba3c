import { alreadyFiled, chosenOf, withoutFiled, type Fault } from '@/areas/inspections/filedFaults'
import { addingViolation, filedOf, type Filed } from '@/areas/inspections/filedViolation'
import { noRoom } from '@/areas/inspections/useVisitDraft'
import { notIn, recordOf, writtenIn } from '@/areas/inspections/visitRoad'
import { same, type CodeLike } from '@/common/code'
import type { Violation } from '@/common/findings'
import type { Entry, Queued } from '@/common/locationSaveHelper/queue'
import type { Request, Road } from '@/common/locationSaveHelper/queue/kinds'
import { mediaTypes } from '@/common/media'
import { done, failed, type Result } from '@/common/result'
import { changesOf, copy, isSame } from '@/composables/changes'
import { draftOf, keepDraft, partOf } from '@/composables/useDraft'
import { lastTry, sendStep } from '@/composables/useSend'
import { openPage, type PageHandle } from '@/platform/pages'
import { ask, busy, toast } from '@/platform/ui'
import { getViolations, getWritten } from './loadRecord'
import { evaluate, gradeOf, newRecord, situationNames, withoutViolation, writtenNames } from './record'

// What was written of a visit that the server has by now goes on as a change of the filed record.

type Visit = Queued['supervision']

// Under these names it is kept while it is being written, and while the filed record is changed.
export const visitDraft = (id = 'new') => `supervision ${id}`
export const filedDraft = (id = '') => `filed supervision ${id}`

const findingsOf = ({ violationList, sharedImplicators }: Visit) => ({
  violations: [...violationList],
  sharers: sharedImplicators ?? [],
})

const ownWords = ({ attachmentId: _, violationList: __, ...record }: Record<string, unknown>) =>
  writtenIn(record)

const placeOf = ({ supervisionType, planId, groupId }: Record<string, unknown>) =>
  supervisionType === '02' ? planId : groupId
/** A visit that nobody planned was written on for another place: it is the next one. */
export const isNext = (visit: Visit, { body }: Request): boolean =>
  !visit.id && !isSame(placeOf(visit), placeOf(body))

/** What changes on the filed record, and what it was when it was `sent`. What never arrived overwrites nothing unasked. */
export function changesSince(visit: Visit, sent?: Request) {
  const record = copy(ownWords(recordOf(visit as Entry<'supervision'>)))
  const now = { record, imageList: copy(visit.imageList) }
  if (!sent) {
    const begun = newRecord()
    evaluate(begun, gradeOf({ record: newRecord(record), violations: visit.violationList }))
    const own = [...writtenNames, ...situationNames].filter(name => !isSame(record[name], begun[name]))
    const empty = Object.fromEntries([...own.map(name => [name, '']), ['sharedImplicators', []]])
    return { now, was: { record: { ...record, ...empty }, imageList: [] } }
  }
  // A visit goes to a site or to a team. The other one is left out when it is sent.
  const other = record.supervisionType === '02' ? 'groupId' : 'planId'
  const known = new Map(now.imageList.map(photo => [photo.fileId, photo]))
  const imageList = (sent.body.attachmentId as string[]).map(
    fileId => known.get(fileId) ?? { fileId, type: mediaTypes.photo },
  )
  return {
    now,
    was: { record: { ...ownWords(sent.body), id: record.id, [other]: record[other] }, imageList },
  }
}

/**
 * Files the violations that are new, each once, and keeps the other changes as a draft of the filed record. `takeOff` takes
 * a violation off what it was written on. True where there are other changes.
 */
export async function moveToFiled(
  id: string,
  visit: Visit,
  sent: Request | undefined,
  takeOff: (violation: Violation) => Promise<unknown>,
): Promise<Result<boolean>> {
  const draft = filedDraft(id)
  const violationList = [...visit.violationList]
  const fresh = notIn(sent).findings(violationList)
  const own = (sent?.body.violationList ?? []) as Fault[]
  let left = findingsOf(visit)
  const known = fresh.length ? await getViolations(id) : done([])
  if (!known.success) return known
  try {
    for (const violation of fresh) {
      const { regulationId, imageList } = violation
      const name = partOf(draft, `found ${regulationId} ${imageList[0]?.filePath}`)
      const [others] = withoutFiled(violation, own)
      if (!others) {
        // Who answers for it has been filed with it.
        await ask(alreadyFiled(violation))
        await takeOff(violation)
        continue
      }
      const tried = lastTry<Filed>(name)?.what
      const chosen = tried
        ? [{ ...violation, violators: tried.violators, share: tried.sharedImplicators }]
        : await chosenOf(others, known.data, '该督导记录')
      if (!chosen) return failed('unsent', '尚未提交')
      const [wanted] = chosen
      if (wanted) {
        const reply = await sendStep(
          addingViolation(id),
          name,
          () => filedOf(wanted),
          () => takeOff(violation),
        )
        if (!reply.success) return reply
      } else await takeOff(violation)
      left = withoutViolation(left, violation)
    }
    const { now, was } = changesSince({ ...visit, id, violationList, sharedImplicators: left.sharers }, sent)
    const { now: changed } = changesOf(was, now)
    if (!Object.keys(changed).length) return done(false)
    const begun = draftOf(draft)
    if (begun && !isSame(begun, changed))
      return failed('unsent', '该督导记录还有未提交的修改，请先到“督导记录管理”中提交')
    await keepDraft(draft, now, was, [situationNames.map(each => `record.${each}`)])
    return done(true)
  } catch {
    return failed('unsent', noRoom)
  }
}

/** Its writer looks at the filed record with his changes, and sends it. */
export function openFiled(open: PageHandle['open'] | PageHandle['replace'], recordId: string): void {
  void open('pages/quorlin/onDuty/leaderRecordAdd', { type: 5, item: { recordId } })
  toast('修改的内容已填入督导记录，请核对后提交', { duration: 4000 })
}

/** What was written of a visit after it had arrived, or after another phone has filed it. */
export const restOfVisit: Road<'supervision'>['rest'] = async (entry, sent, [id = entry.id], keep) => {
  if (!id) return done(undefined)
  const all = findingsOf(entry)
  if (sent && isNext(entry, sent)) {
    const { photos, findings } = notIn(sent)
    const fresh = findings(all.violations)
    const { sharers } = all.violations.filter(each => !fresh.includes(each)).reduce(withoutViolation, all)
    const imageList = photos(entry.imageList)
    return done({ here: { imageList, violationList: fresh, sharedImplicators: sharers } })
  }
  const reply = sent ? undefined : await getWritten(id)
  if (reply && !(reply.success && same(reply.data.state as CodeLike, 1))) return done(undefined)
  const content = sent
    ? '此前已提交成功，之后修改的内容没有提交，是否现在提交？'
    : '该督导已在其他手机上提交，是否将您填写的内容补充到该记录？'
  if (!(await ask({ content, confirmText: '提交' }))) return done(undefined)
  const takeOff = (violation: Violation) => {
    const { violations: violationList, sharers } = withoutViolation(findingsOf(entry), violation)
    Object.assign(entry, { violationList, sharedImplicators: sharers })
    return keep()
  }
  const moved = await busy('提交中...', () => moveToFiled(id, entry, sent, takeOff))
  if (!moved.success) return moved
  return done({ there: (open = openPage) => (moved.data ? openFiled(open, id) : toast('督导记录已提交')) })
}

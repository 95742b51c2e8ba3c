/*
 * Sends a queued inspection, recognises one that has arrived before, and works out what of an
 * entry is still to be filed. The request is built from the entry; `traces` looks on the server
 * for inspections that match its body. `rest` compares the entry with an earlier request or,
 * without one, with an assignment that somebody else has completed. What it leaves is marked to go
 * out as a new inspection.
 */
import { idsOf, problemEntries, violationEntries, type Violation } from '@/common/findings'
import { get } from '@/common/httpServiceZQ'
import { withQuery } from '@/common/httpServiceZQ/query'
import type { Entry } from '@/common/locationSaveHelper/queue'
import type { Request, Road } from '@/common/locationSaveHelper/queue/kinds'
import { orStay } from '@/common/operation'
import { done, failed, listOf, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { change } from '@/common/storage'
import { ask, busy } from '@/platform/ui'
import { getPart, getViolations, type CheckRecord } from './checkRecord'
import { alreadyFiled, chosenOf, withoutFiled, type Fault } from './filedFaults'
import { built, dayOf, hasPhotos, notIn, recordOf, visitsAmong } from './visitRoad'

/**
 * The id alone isn't enough: `rest` sets sourceIndex to 1, so that what it leaves creates an
 * inspection instead of committing the assignment again.
 */
const isAssigned = ({ inspectionDataId, sourceIndex }: Entry<'inspection'>) =>
  !!inspectionDataId && sourceIndex === 0
/**
 * `traces` recognises a commit by this beginning of its path, so both uses have to change
 * together.
 */
const commitPath = '/quv-pla/inspections/inspectionId/_commit'

/**
 * No record gives an empty list and not a failure, so a caller can tell "not there" from "no
 * answer".
 */
const getInspection = async (inspectionId: unknown): Promise<Result<CheckRecord[]>> => {
  const path = withQuery('/quv-pla/inspections/inspectionId', { inspectionId: String(inspectionId) })
  const reply = await get<CheckRecord | undefined>(path, {}, { quiet: true })
  return reply.success ? done(reply.data ? [reply.data] : []) : reply
}

/** Of violations that somebody else has filed too, what their writer wants to file. */
async function chosenAmong(violations: Violation[], inspectionId = ''): Promise<Result<Violation[]>> {
  // Without violations there is nothing to compare, and the server isn't asked.
  const filed = violations.length ? await busy('提交中...', () => getViolations(inspectionId)) : done([])
  if (!filed.success) return filed
  const all: Violation[] = []
  for (const violation of violations) {
    const chosen = await chosenOf(violation, filed.data, '该检查')
    // One question left open stops the whole, and the choices made for earlier violations are
    // dropped with it.
    if (!chosen) return failed('unsent', '尚未提交')
    all.push(...chosen)
  }
  return done(all)
}

/** A filed violation can't be changed, and would count twice if it went out again. */
export const newSince = (violations: Violation[], sent: Request): Violation[] =>
  notIn(sent)
    .findings(violations)
    .flatMap(each => withoutFiled(each, (sent.body.violations ?? []) as Fault[]))

/** But for its violations. */
const isSameVisit = (entry: Entry<'inspection'>, { path, body }: Request) => {
  // Emptied on both sides, so that a difference in violations or their sharers alone doesn't make
  // it another visit.
  const none = { violations: [], sharedImplicators: [] }
  return inspectionRoad.isAsSent({ ...entry, ...none }, { path, body: { ...body, ...none } })
}

/** Several people can share an assignment. What the second one has found needn't be lost: true files it by itself. */
async function filesAnew(inspectionId: unknown): Promise<boolean> {
  const reply = await getInspection(inspectionId)
  // A failed request counts like a missing record: nothing is filed anew on a guess.
  const [filed] = reply.success ? reply.data : []
  if (!filed?.completeTime) return false
  const who = filed.personName ? `由${filed.personName}` : ''
  return ask({
    title: filed.content ?? '',
    content: `该检查计划已${who}提交，是否将您填写的内容作为新的检查提交？`,
    confirmText: '提交',
  })
}

/**
 * With sourceIndex 0 and an inspectionDataId the request commits that assignment, as a put named
 * in the query; otherwise it creates an inspection. The body is made the same way for both.
 */
export const inspectionRoad: Road<'inspection'> = {
  ...built({ own: 'CHECK_SCENE', finding: 'CHECK_SCENE' }, async entry =>
    done({
      path: isAssigned(entry)
        ? withQuery(commitPath, { inspectionId: entry.inspectionDataId, _method: 'put' })
        : '/quv-pla/inspections',
      body: {
        ...recordOf(entry),
        signCoordinate: entry.coordinate,
        attachmentIds: idsOf(entry.imageList),
        problems: problemEntries(entry.problems),
        violations: violationEntries(entry.violations),
      },
    }),
  ),
  makes: true,
  // Gives an empty list only where there are photos, which `traces` can compare; otherwise it
  // gives undefined.
  before: ({ body }) => (hasPhotos(body.attachmentIds, body.violations) ? [] : undefined),
  async traces({ path, body }) {
    const { planId, personId, type, coverGroupId, content, proposalDescribe } = body
    const quietly = { quiet: true }
    // A commit carries the id of its inspection in the query. A new one has no id yet and is
    // sought among those of its plan or, without a plan, among the user's own of the day of
    // signing in.
    const reply = path.startsWith(commitPath)
      ? await getInspection(new URLSearchParams(path.split('?')[1]).get('inspectionId'))
      : listOf(
          await get<CheckRecord[]>(
            planId
              ? withQuery('/quv-pla/plans/planId/inspections', { planId: String(planId) })
              : withQuery('/quv-pla/persons/personId/inspections', {
                  personId: personInfo()?.id,
                  date: dayOf(body.signInTime),
                  days: 1,
                }),
            {},
            quietly,
          ),
        )
    const told = { planId, personId, type, coverGroupId, content, proposalDescribe }
    // An assignment can be found on the server before anybody has carried it out, so those without
    // a completeTime are no trace of this one.
    return visitsAmong(
      reply.success ? done(reply.data.filter(({ completeTime }) => completeTime)) : reply,
      ({ id }) => id,
      { ...told, photos: body.attachmentIds, violations: body.violations },
      id => getPart(id, 'violations', quietly),
    )
  },
  async rest(entry, sent) {
    const { imageList, problems, violations, sharedImplicators = [], inspectionDataId } = entry
    // The order matters: filesAnew asks the server and perhaps the user, so it is reached only for
    // an assigned entry that has no earlier request.
    if (!sent && !(isAssigned(entry) && (await filesAnew(inspectionDataId)))) return done(undefined)
    const { photos, findings } = notIn(sent)
    const found = sent ? done(newSince(violations, sent)) : await chosenAmong(violations, inspectionDataId)
    if (!found.success) return found
    // Changed violations whose people are all filed under that clause. Where lin is filed and chen
    // was added, chen still goes out and the violation isn't counted here.
    const corrected = sent ? findings(violations).filter(each => !newSince([each], sent).length) : []
    // Nothing new and the same visit otherwise: no second inspection is made, and the message
    // lists the corrections that stay behind.
    if (sent && !found.data.length && (await isSameVisit(entry, sent))) {
      const texts = corrected.map(({ remark }) => `\n没有提交：${remark}`)
      return done({ none: orStay(`该检查此前已提交，其中的违章不能在此修改${texts.join('')}`) })
    }
    // Told one after the other, and only where something else does go out.
    for (const violation of corrected) await ask(alreadyFiled(violation))
    const fresh = photos(imageList)
    // No inspection goes without photos. Uploaded anew, they are its own.
    const taken = imageList.length ? imageList : violations.flatMap(each => each.imageList)
    const again = () => taken.map(photo => ({ ...photo, fileId: undefined }))
    // A sharer stays only if a violation that still goes out names that person; with no violations
    // left, nobody does.
    const named = found.data.flatMap(({ share = [] }) => share.map(({ id }) => id))
    // Old photos are taken again only where neither a new photo nor a violation is left, as when
    // just the text was changed.
    return done({
      here: {
        imageList: fresh.length || found.data.length ? fresh : again(),
        problems: findings(problems),
        violations: found.data,
        sharedImplicators: sharedImplicators.filter(({ personId }) => named.includes(personId)),
        sourceIndex: 1,
      },
    })
  },
  updateKept: ({ inspectionDataId }) =>
    change('lineOff_Dutys', old => old.filter(({ id }) => id !== inspectionDataId)),
}

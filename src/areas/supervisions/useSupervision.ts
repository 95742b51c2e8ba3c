import { computed, shallowRef, watch } from 'vue'
import { askViolation } from '@/areas/inspections/opener'
import { useVisitDraft } from '@/areas/inspections/useVisitDraft'
import { whyQueued } from '@/areas/inspections/visitRoad'
import { codeText, type CodeLike } from '@/common/code'
import { emit } from '@/common/events'
import type { Violation } from '@/common/findings'
import { waiting, type Queued } from '@/common/locationSaveHelper/queue'
import type { Request } from '@/common/locationSaveHelper/queue/kinds'
import { done, failed, type Result } from '@/common/result'
import { copy, isSame, startSince, type Change } from '@/composables/changes'
import { broughtUp, settled } from '@/composables/disputes'
import { draftOf, formerOf, withDraft } from '@/composables/useDraft'
import { lastTry } from '@/composables/useSend'
import { useLoaded, type Loaded } from '@/composables/useLoaded'
import { useOffline } from '@/composables/useOffline'
import { queryJson, type PageHandle } from '@/platform/pages'
import { filedDraft, visitDraft } from './filedVisit'
import { beginRecord, getRecord, getViolations, getWritten, type Given } from './loadRecord'
import { isToSite } from './plan'
import {
  evaluate,
  gradeOf,
  newRecord,
  newSharers,
  situationNames,
  withoutViolation,
  writtenIn,
  type SupervisionForm,
} from './record'

/** What was planned may have been changed since, and holds. */
const handedOver = [
  'leaderCardId',
  'name',
  'supervisionType',
  'planId',
  'planName',
  'groupId',
  'groupName',
].map(name => `record.${name}`)

/** The record of a leader's visit that is being written, or a filed one that is changed. */
export function useSupervision(page: PageHandle) {
  const { type = '', item } = page.query
  const given = queryJson<Given>(item) ?? {}
  const { recordId, supervisionId, planId } = given
  const wasFiled = type === '5'
  const offline = useOffline()

  const name = wasFiled ? filedDraft(recordId) : visitDraft(recordId ?? supervisionId ?? planId)
  // The violations of a filed record are with the server.
  const written = (form: SupervisionForm) => writtenIn(wasFiled ? { ...form, violations: [] } : form)
  const fresh = (): SupervisionForm => ({ record: newRecord(), imageList: [], violations: [], sharers: [] })
  let start: SupervisionForm | undefined
  /** What the form began with. */
  let before: unknown[] | undefined = draftOf(name) ? [] : undefined
  const disputed = shallowRef<Change[][]>([])
  const visit = useVisitDraft<SupervisionForm>(name, {
    fresh,
    isBegun: form => before !== undefined && !isSame(written(form), before),
    begin: async () => {
      before = undefined
      await loaded.load()
    },
    start: () => start,
    waits: () => loaded.phase !== 'ready' || disputed.value.length > 0,
  })
  const { form } = visit

  async function loadViolations() {
    const reply = await getViolations(recordId)
    if (reply.success) form.violations = start!.violations = reply.data
  }
  /** The phone goes on with what it has. */
  let isPartial = false
  const loaded: Loaded<SupervisionForm> = useLoaded(async () => {
    const begun = draftOf(name)
    const reply =
      begun && wasFiled && offline.value
        ? failed('unsent', '')
        : await (wasFiled ? getRecord(recordId) : beginRecord(type, given, offline.value))
    if (!reply.success && !begun) return reply
    isPartial = !reply.success
    start = { ...fresh(), ...(reply.success ? reply.data : formerOf(name)) }
    const laid = withDraft(name, start, { isNew: !wasFiled || isPartial, given: handedOver })
    disputed.value = laid.disputed
    // Photos that were taken since an earlier record was given up.
    const since = begun ? [] : form.imageList
    before = undefined
    Object.assign(form, laid.form, { imageList: [...laid.form.imageList, ...since] })
    before = copy(written(start))
    visit.began()
    // Whoever finishes writing later was there when he began.
    if (!wasFiled) Object.assign(start.record, { beginTime: '', endTime: '' })
    return done(form)
  })
  watch(disputed, async groups => {
    if (!groups.length || !(await settled(page, groups))) return
    disputed.value = []
    await visit.save().catch(() => undefined)
  })
  watch(offline, async there => {
    if (there || !isPartial) return
    await visit.save().catch(() => undefined)
    await loaded.load()
  })

  // What was chosen by hand stays until more, or less, is found.
  const grade = computed(() => gradeOf(form))
  watch(grade, found => before !== undefined && evaluate(form.record, found), { flush: 'sync' })

  async function addViolation() {
    const { record, violations } = form
    const found = await askViolation(
      page,
      { draft: name, type: '1', speciality: codeText(record.speciality as CodeLike), violations },
      {
        planId: isToSite(record) ? record.planId : undefined,
        supervisionRecordId: wasFiled ? recordId : undefined,
      },
    )
    if (wasFiled) {
      emit('refreshHomeSupervisions')
      return loadViolations()
    }
    if (!found) return
    form.sharers.push(...newSharers(form.sharers, found))
    form.violations.push(found)
    visit.found()
  }
  const removeViolation = (violation: Violation) => Object.assign(form, withoutViolation(form, violation))

  /** The server has the other violations. How the visit was evaluated stays. */
  function keepLeft({ violationList: violations, sharedImplicators: sharers }: Queued['supervision']) {
    const known = before
    before = undefined
    Object.assign(form, { violations, sharers })
    before = known
    return visit.save()
  }

  /** It was finished, or changed. */
  const whyFinished = () =>
    whyQueued('该督导', recordId ? waiting('supervision').find(each => each.id === recordId) : undefined)

  /** The filed record as it was before it was written on here. */
  const former = () => (wasFiled ? start : undefined)

  /** Nothing is undone that somebody else has written on the filed record meanwhile. */
  async function bringUp(): Promise<Result> {
    if (!wasFiled || !start) return done()
    const reply = await getWritten(recordId)
    if (!reply.success) return reply
    const begun = startSince(start.record, reply.data, lastTry<Request>(name)?.what.body)
    // What a colleague has found is evaluated already.
    before = undefined
    const isSettled = await broughtUp(page, form.record, begun, copy(reply.data), [situationNames])
    if (isSettled) start.record = reply.data
    before = copy(written(start))
    return isSettled ? done() : failed('unsent', '')
  }

  return {
    ...visit,
    recordId,
    offline,
    wasFiled,
    former,
    bringUp,
    loaded,
    addViolation,
    removeViolation,
    keepLeft,
    whyFinished,
  }
}
export type Supervising = ReturnType<typeof useSupervision>

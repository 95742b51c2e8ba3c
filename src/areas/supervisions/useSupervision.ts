import { computed, watch } from 'vue'
import { askViolation } from '@/areas/inspections/opener'
import { textOf, useVisitDraft } from '@/areas/inspections/useVisitDraft'
import { codeText, type CodeLike } from '@/common/code'
import { emit } from '@/common/events'
import { waiting } from '@/common/locationSaveHelper/queue'
import { done } from '@/common/result'
import { draftOf } from '@/composables/useDraft'
import { useLoaded, type Loaded } from '@/composables/useLoaded'
import { useOffline } from '@/composables/useOffline'
import { queryJson, type PageHandle } from '@/platform/pages'
import { beginRecord, getRecord, getViolations, type Given } from './loadRecord'
import { isToSite } from './plan'
import {
  evaluate,
  gradeOf,
  newRecord,
  newSharers,
  sharersWithout,
  writtenIn,
  type SupervisionForm,
} from './record'

/** The record of a leader's visit that is being written, or a filed one that is changed. */
export function useSupervision(page: PageHandle) {
  const { type = '', item } = page.query
  const given = queryJson<Given>(item) ?? {}
  const { recordId, supervisionId, planId } = given
  const wasFiled = type === '5'
  const offline = useOffline()

  const name = [
    wasFiled ? 'filed supervision' : 'supervision',
    recordId ?? supervisionId ?? planId ?? 'new',
  ].join(' ')
  // The violations of a filed record are with the server.
  const written = (form: SupervisionForm) => writtenIn(wasFiled ? { ...form, violations: [] } : form)
  /** What the form began with. */
  let before = draftOf(name) ? '' : undefined
  const visit = useVisitDraft<SupervisionForm>(name, {
    fresh: () => ({ record: newRecord(), imageList: [], violations: [], sharers: [] }),
    isBegun: form => before !== undefined && textOf(written(form)) !== before,
    written,
    begin: async () => {
      before = undefined
      await loaded.load()
    },
  })
  const { form } = visit

  async function loadViolations() {
    const reply = await getViolations(recordId)
    if (reply.success) form.violations = reply.data
  }
  const loaded: Loaded<SupervisionForm> = useLoaded(async () => {
    if (before !== undefined) {
      if (wasFiled) await loadViolations()
      return done(form)
    }
    const reply = await (wasFiled ? getRecord(recordId) : beginRecord(type, given, offline.value))
    if (!reply.success) return reply
    const { imageList } = form
    Object.assign(form, reply.data)
    before = textOf(written(form))
    // Taken since an earlier record was given up.
    form.imageList = [...form.imageList, ...imageList]
    return done(form)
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
  function removeViolation(at: number) {
    form.sharers = sharersWithout(form, form.violations[at]!)
    form.violations.splice(at, 1)
  }

  /** It was finished, or changed, and lies in the queue. */
  const isWaiting = () => !!recordId && waiting('supervision').some(each => each.id === recordId)

  return { ...visit, offline, wasFiled, loaded, addViolation, removeViolation, isWaiting }
}
export type Supervising = ReturnType<typeof useSupervision>

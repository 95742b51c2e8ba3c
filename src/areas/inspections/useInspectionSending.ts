/*
 * Gives the shared sending of visits what is peculiar to an inspection: field checks, questions to
 * the user, the entry, and what becomes of the form afterwards. The form is the page's own and is
 * read at each call, so a plan that is reloaded on the way counts for the steps after it.
 * Violations travel in two shapes: the entry shows points only where the kind counts them, while
 * what returns to the form keeps them as they were written.
 */
import { foreignPlace, outdatedPlace, soughtPlace, unknownPlace, type Site } from '@/areas/site/site'
import { emit } from '@/common/events'
import { getFormatTimeWithDate } from '@/common/public/dates'
import { useAppStore } from '@/common/store/appStore'
import type { Road } from '@/common/locationSaveHelper/queue/kinds'
import type { Check } from '@/composables/useAction'
import { today } from '@/platform/clock'
import type { PageHandle } from '@/platform/pages'
import { ask, busy, toast } from '@/platform/ui'
import { inspectionRoad, newSince } from './inspectionRoad'
import { groupOfKind, remoteSource } from './kinds'
import { loadPlan } from './plan'
import { inspectionOf, violationsOf, type InspectionForm } from './record'
import type { Inspecting } from './useInspection'
import { useVisitSending } from './useVisitSending'

/**
 * An inspection that is kept for later may go without a known place; the other checks hold either
 * way.
 */
function inspectionChecks(form: InspectionForm, site: Site, offline: boolean, who: string): Check[] {
  // A photo of a violation will do, but only of one that the chosen kind shows.
  const hasPhoto = form.imageList.length || violationsOf(form).some(each => each.imageList.length)
  return [
    soughtPlace(site),
    ...(offline ? [] : [unknownPlace(site)]),
    foreignPlace(site),
    { when: !form.inspectors.length, toast: `请选择${who}`, field: who },
    { when: !hasPhoto, toast: '请上传现场采集图片', field: '现场采集' },
    { when: !form.type, toast: '请选择检查类型', field: '检查类型' },
    { when: !form.coverGroupId || !form.coverGroupName, toast: '请选择被检单位', field: '被检单位' },
    { when: form.torture && !form.torturers.length, toast: '请选择现场考问人员' },
    { when: form.showsLevel && !form.inspectionLevel, toast: '请选择检查等级' },
  ]
}

/** Checks an inspection, then sends it or keeps it for later. */
export function useInspectionSending(
  page: PageHandle,
  inspecting: Inspecting,
  site: () => Site,
  passesDistance: (planId: string, site: Site) => Promise<boolean> | undefined,
) {
  const { form, offline } = inspecting

  // Built anew at each call, with the time and place of that moment. The address is written into
  // the form's own photos; without a position a photo keeps the address it has.
  const entry = () => {
    const { riskLevel, beginTime, endTime, directorName } = form.plan
    const { longitude, location } = site()
    return {
      ...inspectionOf(form, site(), getFormatTimeWithDate(today())),
      system: site().system,
      // Photos are stamped with the place of sign-in.
      imageList: form.imageList.map(item =>
        Object.assign(item, { address: longitude === undefined ? item.address || location : location }),
      ),
      problems: form.problems,
      violations: violationsOf(form),
      sourceIndex: form.id ? 0 : 1,
      inspectionDataId: form.id,
      info: {
        riskLevel,
        beginTime,
        endTime,
        directorName,
        content: form.content,
        location: form.location,
      },
    }
  }

  /** Work that has not begun, or is over, can't be inspected. */
  async function planAllows(): Promise<boolean> {
    // A missing state, as after opening without a network, doesn't block. Work from 08:00 to 10:00
    // with a sign-in at 09:30 reads FINISHED even once completed; a sign-in at 10:00 leaves it
    // COMPLETED, which is refused.
    const isOpen = () => !form.plan.state || ['WORKING', 'FINISHED'].includes(form.plan.state)
    // The work may have begun since the page was opened.
    if (!isOpen() && !offline.value) await busy('提交中...', () => loadPlan(form))
    // Asked again because the reload may have changed the state in the form. If the reload failed,
    // the old state still decides.
    if (isOpen()) return true
    if (form.plan.state !== 'NOT_STARTED') {
      toast('当前关联的日作业状态必须是已开工或已作业状态')
      return false
    }
    const content = '该作业未开工，禁止提交'
    // Whatever the answer, nothing is sent; agreeing only keeps the draft.
    if (await ask({ title: '温馨提示', content, confirmText: '本地保存' })) await inspecting.keepDraft()
    return false
  }

  /** Violations that were written for the other kinds are out of sight, and go with the form. */
  async function leavesNone(): Promise<boolean> {
    // This is the group that the chosen kind does not show: for a team's own check the others,
    // else its own.
    const { length } = form.violations[groupOfKind(form.type) === 'own' ? 'others' : 'own']
    const content = `另有 ${length} 条违章是在其他检查类型下填写的，不会提交，提交后不再保留，是否提交？`
    return !length || ask({ content, confirmText: '提交' })
  }

  /** Only a visit to planned work has a place where it belongs. */
  const isNear = () =>
    offline.value ||
    !form.planId ||
    form.dataSource === remoteSource ||
    site().longitude === undefined ||
    passesDistance(form.planId, site())

  async function placeHolds(): Promise<boolean> {
    const question = outdatedPlace(site())
    return !question || ask(question)
  }

  // The list of assignments hears only of an assignment that was really sent, not of one kept for
  // later.
  function tell(later = false) {
    if (form.id && !later) emit('inspectUpLoad')
    emit('refreshHomeOnDutys')
    const store = useAppStore()
    if (store.isMajorControl) Object.assign(store, { majorControlChange: true, isMajorControl: false })
  }

  // The entry may carry 0 points where the form holds 4. What is left over is therefore worked out
  // from the form's violations, or the zeros would replace the points for good.
  const road: Road<'inspection'> = {
    ...inspectionRoad,
    // Points that don't count for this kind are there again after a change back.
    rest: (given, ...more) =>
      inspectionRoad.rest({ ...given, violations: form.violations[groupOfKind(form.type)] }, ...more),
  }
  return useVisitSending(page, inspecting, offline, {
    queue: 'inspection',
    road,
    entry,
    checks: later => inspectionChecks(form, site(), later, inspecting.role.value.inspectors),
    // Each step runs only if the one before agreed, so nobody is questioned about work that can't
    // be inspected. The distance comes last, and no answer about it counts as a no.
    mayGo: async () =>
      (await planAllows()) && (await leavesNone()) && (await placeHolds()) && ((await isNear()) ?? false),
    tell,
    hold({ imageList, problems, violations }, sent) {
      const { own, others } = form.violations
      const fresh = sent && { own: newSince(own, sent), others: newSince(others, sent) }
      // The order matters: the chosen group takes the violations handed in, over its fresh ones.
      // If nothing was sent, fresh adds nothing and the other group stays as it was.
      Object.assign(form.violations, fresh, { [groupOfKind(form.type)]: violations })
      // With the id gone, what remains is no longer tied to the assignment, and its next entry
      // gets sourceIndex 1.
      Object.assign(form, { id: '', imageList, problems })
    },
    // Somebody else may have carried out the assignment.
    refused({ why }) {
      // Other failures tell nothing about the assignment, so the lists are reloaded only on a
      // refusal.
      if (why !== 'refused' || !form.id) return
      emit('inspectUpLoad')
      emit('refreshHomeOnDutys')
    },
  })
}

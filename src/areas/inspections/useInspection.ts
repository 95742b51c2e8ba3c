import { ref, watch } from 'vue'
import { same } from '@/common/code'
import { formatDate, getFormatTimeWithDate } from '@/common/public/dates'
import type { Plan } from '@/common/records'
import { done, readable } from '@/common/result'
import { personInfo } from '@/common/session'
import { read } from '@/common/storage'
import { useOffline } from '@/composables/useOffline'
import { today } from '@/platform/clock'
import type { PageHandle } from '@/platform/pages'
import { settings } from '@/settings'
import { queuedFor, sortInspectors, type ServerInspector } from './assignments'
import { inspectionLevels, levelNamed, sourceOf } from './kinds'
import { loadPlan, takePlan } from './plan'
import { isBegun, newInspection, type InspectionForm } from './record'
import { draftOfAssigned, unassigned } from './unfinished'
import { useAssignments } from './useAssignments'
import { useKind } from './useKind'
import { useVisitDraft } from './useVisitDraft'
import { whyQueued } from './visitRoad'

/** What opens the page: an assignment, a day of a plan, or nothing. */
interface Context {
  id?: string
  planId?: string
  /** The assignment's day. */
  date?: string
  type?: string
  inspectors?: ServerInspector[]
  planView?: Plan
  [member: string]: unknown
}
const time = () => getFormatTimeWithDate(today())

/** The inspection that is being written, kept on the phone from the first tap. */
export function useInspection(page: PageHandle) {
  const person = personInfo()
  const isAssigned = page.query.type === '1'
  const context: Context = (isAssigned && (read('inspectionData') as Context | undefined)) || {}
  // Of the to-do item and the cached assignment, the id is the assignment's; a plan alone has none.
  // What was seen on a live video is another inspection than a visit.
  const id = context.id || context.planId
  const assignedFor = context.date?.slice(0, 10)
  const name = [id ? draftOfAssigned(id) : unassigned, page.query.InspectionSource].filter(Boolean).join(' ')

  const offline = useOffline()
  /** With what the phone knows alone, an inspection can only be kept for later. */
  const phase = ref<'loading' | 'ready' | 'partial'>('loading')

  const visit = useVisitDraft<InspectionForm>(name, {
    fresh: () => newInspection(person, time()),
    isBegun,
    begin: () => {
      form.isAssigned = isAssigned
      form.dataSource = sourceOf(form.imageList, page.query.InspectionSource)
      begin()
      return load()
    },
  })
  const { form } = visit
  form.isAssigned = isAssigned
  // What was begun on an earlier day is an inspection of today, unless that was its day, or the server may have it already.
  const isOfItsDay = [formatDate(today()), assignedFor].includes(form.signInTime.slice(0, 10))
  if (!visit.isUnanswered() && !(isBegun(form) && isOfItsDay)) form.signInTime = time()

  const { role, assignedType, settleKind } = useKind(form, person, page.query.InspectionSource)
  const { assignments, setInspectors, loadAssignment, findAssignments, choose } = useAssignments(
    form,
    person,
    settleKind,
    visit.isUnanswered,
  )

  /** What the phone knows of the assignment. The plan's state may have changed since. */
  function takeContext() {
    form.id = context.id ?? ''
    form.planId = context.planId ?? ''
    if (context.inspectors?.length) setInspectors(sortInspectors(context.inspectors).inspectors)
    if (!form.planId) return
    const plan = context.planView ?? (context as unknown as Plan)
    takePlan(form, { ...plan, id: form.planId, state: undefined })
    form.plan.id = undefined
  }

  function begin() {
    const isProvince = person?.unitId === settings.provinceOrganizationId
    form.inspectionLevel = (isProvince && levelNamed('省公司')) || inspectionLevels()[0]?.value || ''
    takeContext()
  }
  if (!visit.hasDraft) begin()
  // The assignment was moved to another day's work.
  else if (context.planId && !same(context.planId, form.planId)) takeContext()

  const whyFinished = () => whyQueued('该检查', context.id ? queuedFor(context.id) : undefined)

  async function load(): Promise<void> {
    if (offline.value) {
      form.plan.state = undefined
      settleKind(context.type)
      phase.value = 'partial'
      return
    }
    phase.value = 'loading'
    const asked = await readable(async () => done(await bring()))
    phase.value = asked.success && asked.data ? 'ready' : 'partial'
  }
  async function bring(): Promise<boolean> {
    const isKnown = await loadAssignment(assignedFor)
    settleKind()
    const loaded = isKnown && (await loadPlan(form))
    if (loaded && isAssigned && !context.id && form.planId) await findAssignments(assignedFor)
    return loaded
  }
  watch(offline, there => {
    if (!there && phase.value === 'partial') void load()
  })

  return {
    ...visit,
    person,
    offline,
    isAssigned,
    phase,
    role,
    assignedType,
    assignments,
    load,
    whyFinished,
    choose,
  }
}
export type Inspecting = ReturnType<typeof useInspection>

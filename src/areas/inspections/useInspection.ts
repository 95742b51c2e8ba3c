import { computed, reactive, ref, watch } from 'vue'
import { dictionary, getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import { getInspectors } from '@/common/businessServiceZQ/queries'
import { codeText, same, type CodeLike } from '@/common/code'
import { get, withQuery } from '@/common/httpServiceZQ'
import { getNetStateIsOffline_sync } from '@/common/locationSaveHelper/network'
import { formatDate, getFormatTimeWithDate } from '@/common/public/dates'
import type { Plan } from '@/common/records'
import { personInfo } from '@/common/session'
import { change, read } from '@/common/storage'
import { today } from '@/platform/clock'
import { onHide, type PageHandle } from '@/platform/pages'
import { settings } from '@/settings'
import { inspectorOf, newInspection, roleOf, type Inspector } from './record'

/** What opens the page: an assignment, a day of a plan, or nothing. */
interface Context {
  id?: string
  planId?: string
  inspectionType?: string
  [member: string]: unknown
}
interface ServerInspector extends Omit<Inspector, 'id' | 'name'> {
  personId: string
  personName: string
  inspectionType?: string
  planId?: string
}
export interface Assignment {
  id: string
  name: string
  type: string
  inspectors: Inspector[]
}

const time = () => getFormatTimeWithDate(today())

/** The inspection that is being written, kept on the phone from the first tap. */
export function useInspection(page: PageHandle) {
  const person = personInfo()
  const isAssigned = page.query.type === '1'
  const context: Context = (isAssigned && (read('inspectionData') as Context | undefined)) || {}
  // Of the to-do item and the cached assignment, the id is the assignment's; a plan alone has none.
  const key = context.id || context.planId || 'new'

  const offline = ref(getNetStateIsOffline_sync())
  page.on('onNetworkStatusChange', connected => (offline.value = !connected))
  const assignments = ref<Assignment[]>([])
  const phase = ref<'loading' | 'ready' | 'failed'>('loading')

  const draft = read('inspectionDrafts')[key]
  const form = reactive(draft ?? newInspection(person, time()))
  // What was begun on an earlier day is an inspection of today all the same.
  if (form.signInTime.slice(0, 10) !== formatDate(today())) form.signInTime = time()
  if (page.query.InspectionSource) form.dataSource = page.query.InspectionSource

  let submitted = false
  let timer: ReturnType<typeof setTimeout> | undefined
  const save = () =>
    change('inspectionDrafts', old => ({ ...old, [key]: JSON.parse(JSON.stringify(form)) as typeof form }))
  watch(form, () => {
    clearTimeout(timer)
    if (!submitted) timer = setTimeout(() => void save(), 300)
  })
  onHide(() => submitted || save())
  function forget() {
    submitted = true
    clearTimeout(timer)
    return change('inspectionDrafts', ({ [key]: _, ...others }) => others)
  }

  const role = computed(() => roleOf(person ?? {}, form))
  function settleKind() {
    form.type = form.dataSource === 'APP_BY_FAR' ? 'BY_FAR' : role.value.type
  }

  /** The inspected day tells where, what and whom. */
  function takePlan(plan: Plan) {
    const { groupPathName, groupName, groupId, groupPath } = plan
    const { riskLevel, beginTime, endTime, directorName, state } = plan
    // A plan without a team leaves the unit to the inspector.
    if (groupId || plan.id !== form.planId)
      Object.assign(form, {
        coverGroupName: groupPathName || groupName || '',
        coverGroupId: groupId ?? '',
        coveGroupPath: codeText(groupPath as CodeLike),
      })
    Object.assign(form, {
      planId: plan.id,
      speciality: codeText(plan.speciality),
      content: plan.content ?? '',
      location: plan.location ?? '',
      plan: { riskLevel, beginTime, endTime, directorName, state },
    })
    if (!same(plan.dataSource as CodeLike, 'ZYLEXTWO') || form.type !== 'BY_SELF') return
    form.showsLevel = true
    if (same(plan.constructionUnitId as CodeLike, form.personUnitId)) chooseLevel('施工')
  }
  function chooseLevel(name: string) {
    const level = dictionary('InspectionLevel').find(entry => entry.name === name)
    if (level) form.inspectionLevel = level.value
  }

  async function loadPlan(): Promise<boolean> {
    if (!form.planId) return true
    const reply = await get<Plan>(withQuery('/quv-pla/plans/planId', { planId: form.planId }))
    if (reply.success) takePlan(reply.data)
    return reply.success
  }

  /** The signed-in person stands first, also when the assignment does not name them. */
  async function inspectorsOf(id: string) {
    const reply = await getInspectors(id, formatDate(today()))
    if (!reply.success) return undefined
    const listed = (reply.data ?? []) as unknown as ServerInspector[]
    const own = listed.find(each => same(each.personId, person?.id))
    const others = listed
      .filter(each => each !== own)
      .map(({ personId, personName, ...unit }): Inspector => ({ ...unit, id: personId, name: personName }))
    return { own, inspectors: [inspectorOf(person), ...others] }
  }

  async function loadAssignment(): Promise<boolean> {
    const found = await inspectorsOf(form.id)
    if (!found) return false
    form.inspectors = found.inspectors
    form.type ||= found.own?.inspectionType ?? ''
    form.planId ||= found.own?.planId ?? ''
    return true
  }

  /** Assignments of today that this visit could carry out. */
  async function findAssignments() {
    const path = withQuery('/quv-pla/persons/personId/inspections', { personId: person?.id })
    const reply = await get<{ id: string; planId?: string; type?: string }[]>(path, {
      date: formatDate(today()),
      state: 'NOT_STARTED',
    })
    const open = reply.success ? reply.data.filter(each => same(each.planId, form.planId)) : []
    const found = await Promise.all(open.map(each => inspectorsOf(each.id)))
    assignments.value = open.flatMap((each, at) => {
      const answer = found[at]
      if (!answer) return []
      const type = answer.own?.inspectionType ?? each.type ?? ''
      const name = getZQGloPlaDicTitle('InspectionType', type) || '检查计划'
      return { id: each.id, name, type, inspectors: answer.inspectors }
    })
  }

  function choose(assignment?: Assignment) {
    form.id = assignment?.id ?? ''
    form.type = assignment?.type ?? ''
    form.inspectors = assignment?.inspectors ?? [inspectorOf(person)]
    settleKind()
  }

  async function load(): Promise<void> {
    phase.value = 'loading'
    if (!draft) {
      form.id = context.id ?? ''
      form.planId = context.planId ?? ''
      if (person?.unitId === settings.provinceOrganizationId) chooseLevel('省公司')
    }
    if (offline.value) {
      // The assignment was cached with its plan, whose state may have changed since.
      const cached = (context.planView ?? context) as unknown as Plan
      if (!draft && form.planId) takePlan({ ...cached, id: form.planId, state: undefined })
      settleKind()
      phase.value = 'ready'
      return
    }
    const loaded = (!form.id || (await loadAssignment())) && (await loadPlan())
    phase.value = loaded ? 'ready' : 'failed'
    settleKind()
    if (loaded && !form.id && form.planId) await findAssignments()
  }

  return { form, person, offline, isAssigned, phase, role, assignments, load, choose, takePlan, save, forget }
}
export type Inspecting = ReturnType<typeof useInspection>

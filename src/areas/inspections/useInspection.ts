import { computed, reactive, ref, watch } from 'vue'
import { dictionary } from '@/common/businessServiceZQ/dictionary'
import { getPlanState, getPlanWorkers } from '@/common/businessServiceZQ/queries'
import { codeText, same, type CodeLike } from '@/common/code'
import { getNetStateIsOffline_sync } from '@/common/locationSaveHelper/network'
import { waiting } from '@/common/locationSaveHelper/queue'
import { formatDate, getFormatTimeWithDate } from '@/common/public/dates'
import type { Plan } from '@/common/records'
import { personInfo } from '@/common/session'
import { read } from '@/common/storage'
import { draftOf, dropDraft, useDraft } from '@/composables/useDraft'
import { today } from '@/platform/clock'
import { onShow, type PageHandle } from '@/platform/pages'
import { ask } from '@/platform/ui'
import { settings } from '@/settings'
import {
  inspectorsOf,
  openAssignments,
  sortInspectors,
  type Assignment,
  type ServerInspector,
} from './assignments'
import { draftOfFinding } from './opener'
import { remoteKinds, remoteSource, roleOf, sourceOf } from './kinds'
import {
  inspectorOf,
  isBegun,
  newInspection,
  unitOf,
  writtenText,
  type InspectionForm,
  type Inspector,
} from './record'

/** What opens the page: an assignment, a day of a plan, or nothing. */
interface Context {
  id?: string
  planId?: string
  type?: string
  inspectors?: ServerInspector[]
  planView?: Plan
  [member: string]: unknown
}
const isQueued = (id: string) => waiting('inspection').some(each => each.inspectionDataId === id)
const time = () => getFormatTimeWithDate(today())

export const inspectionLevels = () => dictionary('InspectionLevel').filter(entry => entry.name !== '监理')

/** The inspection that is being written, kept on the phone from the first tap. */
export function useInspection(page: PageHandle) {
  const person = personInfo()
  const isAssigned = page.query.type === '1'
  const context: Context = (isAssigned && (read('inspectionData') as Context | undefined)) || {}
  // Of the to-do item and the cached assignment, the id is the assignment's; a plan alone has none.
  // What was seen on a live video is another inspection than a visit.
  const name = ['inspection', context.id || context.planId || 'new', page.query.InspectionSource]
    .filter(Boolean)
    .join(' ')

  const offline = ref(getNetStateIsOffline_sync())
  const assignments = ref<Assignment[]>([])
  /** With what the phone knows alone, an inspection can only be kept for later. */
  const phase = ref<'loading' | 'ready' | 'partial'>('loading')

  const draft = draftOf<InspectionForm>(name)
  const form = reactive(draft ?? newInspection(person, time()))
  form.isAssigned = isAssigned
  // What was begun on an earlier day is an inspection of today, unless the server may have it already.
  const isOfToday = isBegun(form) && form.signInTime.slice(0, 10) === formatDate(today())
  if (!form.asked && !isOfToday) form.signInTime = time()

  /** Something is there that was written before the page was opened. */
  const restored = ref(!!draft && isBegun(form))
  const oldPhotos = new Set(form.imageList.map(photo => photo.filePath))
  /** All of it went out already; only the answer is missing. */
  const isSent = !!form.asked && form.asked === writtenText(form)
  let begun = restored.value
  const { save, forget } = useDraft(
    name,
    () => form,
    () => (begun ||= isBegun(form)),
  )

  // --- kind and level -----------------------------------------------------------------------------------------

  const role = computed(() => roleOf(person ?? {}, form))
  const assignedType = ref('')
  /** The kind to begin with. What was chosen already stays. */
  function settleKind(assigned = assignedType.value) {
    assignedType.value = assigned
    form.type ||=
      form.dataSource === remoteSource ? 'BY_FAR' : roleOf(person ?? {}, { id: form.id, type: assigned }).type
  }
  watch(
    () => sourceOf(form.imageList, page.query.InspectionSource),
    source => {
      form.dataSource = source
      // A live picture makes the inspection a remote one, until it is taken out.
      const isRemote = remoteKinds.includes(form.type)
      if (source !== remoteSource && !(source === 'APP' && isRemote)) return
      form.type = ''
      settleKind()
    },
    { immediate: true },
  )
  function chooseLevel(name: string) {
    const level = inspectionLevels().find(entry => entry.name === name)
    if (level) form.inspectionLevel = level.value
  }

  // --- what is inspected --------------------------------------------------------------------------------------

  /** The inspected day tells where, what and whom. What the inspector wrote over it stays when it is read again. */
  function takePlan(plan: Plan) {
    const { groupPathName, groupName, groupId, groupPath } = plan
    const { id, riskLevel, beginTime, endTime, directorName, state } = plan
    const isKnown = same(id, form.plan.id)
    form.plan = { id, groupId, riskLevel, beginTime, endTime, directorName, state }
    if (isKnown && !isAssigned) return
    // A plan without a team leaves the unit to the inspector.
    if (groupId || id !== form.planId)
      Object.assign(form, {
        coverGroupName: groupPathName || groupName || '',
        coverGroupId: groupId ?? '',
        coveGroupPath: codeText(groupPath as CodeLike),
      })
    Object.assign(form, {
      planId: id,
      speciality: codeText(plan.speciality),
      content: plan.content ?? '',
      location: plan.location ?? '',
    })
    if (isKnown) return
    form.workers = undefined
    form.showsLevel = same(plan.dataSource as CodeLike, 'ZYLEXTWO') && form.type === 'BY_SELF'
    if (form.showsLevel && same(plan.constructionUnitId as CodeLike, form.personUnitId)) chooseLevel('施工')
  }

  async function loadPlan(): Promise<boolean> {
    const { planId } = form
    if (!planId) return true
    const [reply, workers] = await Promise.all([getPlanState(planId), getPlanWorkers(planId)])
    // Meanwhile the inspector has chosen another day.
    if (planId !== form.planId) return true
    if (reply.success) takePlan(reply.data)
    if (workers.success)
      form.workers = workers.data.map(({ personId, personName }) => ({ personId, personName }))
    return reply.success
  }

  // --- assignments --------------------------------------------------------------------------------------------

  /** They inspect for their own unit until another is chosen. */
  function setInspectors(inspectors: Inspector[]) {
    const isOwn = same(form.personGroupId, form.inspectors[0]?.personGroupId)
    form.inspectors = inspectors
    if (isOwn) Object.assign(form, unitOf(inspectors[0]!))
  }

  async function loadAssignment(): Promise<boolean> {
    if (!form.id) return true
    const found = await inspectorsOf(form.id)
    if (!found) return false
    setInspectors(found.inspectors)
    form.planId ||= found.own?.planId ?? ''
    settleKind(found.own?.inspectionType)
    return true
  }

  async function findAssignments() {
    const open = await openAssignments(form.planId)
    assignments.value = (open ?? []).filter(each => !isQueued(each.id))
    // The chosen one may have been carried out meanwhile.
    if (open && form.id && !form.asked && !open.some(each => each.id === form.id)) choose()
  }

  function choose(assignment?: Assignment) {
    form.id = assignment?.id ?? ''
    form.type = ''
    setInspectors(assignment?.inspectors ?? [inspectorOf(person)])
    settleKind(assignment?.type ?? '')
  }

  // --- opening ------------------------------------------------------------------------------------------------

  /** What the phone knows of the assignment. The plan's state may have changed since. */
  function takeContext() {
    form.id = context.id ?? ''
    form.planId = context.planId ?? ''
    if (context.inspectors?.length) setInspectors(sortInspectors(context.inspectors).inspectors)
    if (!form.planId) return
    takePlan({ ...(context.planView ?? (context as unknown as Plan)), id: form.planId, state: undefined })
    form.plan.id = undefined
  }

  function begin() {
    form.inspectionLevel = inspectionLevels()[0]?.value ?? ''
    if (person?.unitId === settings.provinceOrganizationId) chooseLevel('省公司')
    takeContext()
  }
  if (!draft) begin()

  /** The app ended while a violation was being written. */
  const unfinished = ref(false)
  onShow(() => (unfinished.value = !!draftOf(draftOfFinding({ draft: name }, 'violation'))))

  /** A violation came in from its page. */
  function found() {
    unfinished.value = false
    void save().catch(() => undefined)
  }

  /** Gives up what was written before. Photos that the page was opened with stay. */
  async function startOver() {
    const imageList = form.imageList.filter(photo => !oldPhotos.has(photo.filePath))
    await dropDraft(name)
    restored.value = unfinished.value = false
    Object.assign(form, { asked: undefined }, newInspection(person, time()), { isAssigned, imageList })
    form.dataSource = sourceOf(imageList, page.query.InspectionSource)
    begin()
    await load()
  }
  async function restart() {
    const content = '上次填写的内容、照片和违章将被删除，是否重新填写？'
    if (await ask({ content, confirmText: '重新填写' })) await startOver()
  }

  /** It was finished and lies in the queue. */
  const isWaiting = () => !!context.id && isQueued(context.id)

  async function load(): Promise<void> {
    if (offline.value) {
      form.plan.state = undefined
      settleKind(context.type)
      phase.value = 'partial'
      return
    }
    phase.value = 'loading'
    const isKnown = await loadAssignment()
    settleKind()
    const loaded = isKnown && (await loadPlan())
    if (loaded && isAssigned && !context.id && form.planId) await findAssignments()
    phase.value = loaded ? 'ready' : 'partial'
  }
  page.on('onNetworkStatusChange', connected => {
    offline.value = !connected
    if (connected && phase.value === 'partial') void load()
  })

  return {
    name,
    form,
    person,
    offline,
    isAssigned,
    phase,
    restored,
    unfinished,
    found,
    restart,
    startOver,
    isSent,
    role,
    assignedType,
    assignments,
    load,
    isWaiting,
    loadPlan,
    choose,
    takePlan,
    save,
    forget,
  }
}
export type Inspecting = ReturnType<typeof useInspection>

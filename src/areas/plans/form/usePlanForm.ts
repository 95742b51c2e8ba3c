import { computed, reactive, ref, shallowRef, watch, type InjectionKey, inject } from 'vue'
import { getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import { same, type CodeLike } from '@/common/code'
import { uniqueArrByKey } from '@/common/public/lists'
import { done, failed, readable, type Result } from '@/common/result'
import { ownPlace, readPlace } from '@/common/session'
import { getDictionaries, hasDictionaries } from '@/common/session/caches'
import type { PersonPickItem } from '@/common/records'
import { getNewItem, idOf, type PickedPerson } from '@/components/pickers/people'
import { changesOf, copy, isSame, layOver, startSince } from '@/composables/changes'
import { settled, useTeller } from '@/composables/disputes'
import { draftOf, dropDraft, useDraft } from '@/composables/useDraft'
import { useLeaveQuestion } from '@/composables/useLeaveQuestion'
import { lastTry } from '@/composables/useSend'
import { usePage } from '@/platform/pages'
import { within } from '@/platform/patience'
import { ask, busy, toast } from '@/platform/ui'
import { planChecks, type Card } from './checks'
import { dayList, levelOf } from './days'
import { getPersonData, groupOf, initEdit, initExamine, initTemplate, type Loaded } from './load'
import { readByMessage } from './place'
import { moveAlong, newPlan, newRepair, placeOf, repairKind, type PlanPlace } from './presets'
import { isAudit, planOf, type DailyRisk, type Mode, type Named, type PlanData } from './record'
import type { WorkPlanTemplate } from './templates'
import { choices, nameOf, keepKind, renamed, voltageIn, type Director } from './rules'

interface Source {
  mode: Mode
  planId?: string
  examineId?: string
}

interface Draft {
  plan: PlanData
  /** What the form showed before the user changed it. */
  before: string
  /** Where its writer belonged. */
  own?: PlanPlace
  /** What its work would have been called by itself. */
  computedName?: string
  templateId?: string
  commandId?: string
}

/** What the user reads of a change that somebody else has made too: its label, and the dictionary of its codes. */
const titles: Partial<Record<string, [string, string?]>> = {
  location: ['作业地点'],
  content: ['作业内容'],
  plaAbstract: ['作业名称'],
  beginTime: ['计划开始时间'],
  endTime: ['计划结束时间'],
  directorName: ['负责人'],
  speciality: ['专业', 'Speciality'],
  workType: ['作业类型', 'WorkType'],
  workCharacter: ['工作性质', 'WorkCharacter'],
  riskLevel: ['每日风险', 'RiskLevel'],
  voltage: ['电压等级', 'Voltage'],
  electricMode: ['停电类型', 'WorkElectricMode'],
  gridRiskLevel: ['电网风险等级', 'SRP_GRIDRISK_LEVEL'],
  signerTxt: ['工作票签发人/派工人'],
  managementUnitName: ['作业组织（建管）单位'],
  constructionUnitName: ['作业实施（施工）单位'],
  equipmentOwnerPathName: ['设备运维部门'],
  subOrganizationName: ['分包单位'],
  supervisionUnitName: ['监理单位'],
  projectName: ['项目名称'],
  projectCode: ['工程编号'],
  remark: ['备注'],
}
const labelsOf = (start: PlanData, now: PlanData): string =>
  Object.keys(changesOf(start, now).now)
    .flatMap(member => (member === 'dailyRisks' ? '每日风险' : (titles[member]?.[0] ?? [])))
    .join('、') || '部分内容'
/** Members that only hold with each other. */
const bundles = [
  ['beginTime', 'endTime', 'dailyRisks', 'inspectors'],
  ['directorId', 'directorName', 'declareGroupId', 'declareGroupName'],
  ['signerId', 'signerTxt'],
  ['equipmentOwnerId', 'equipmentOwnerPathName'],
  ...['managementUnit', 'constructionUnit', 'subOrganization', 'supervisionUnit'].map(unit => [
    `${unit}Id`,
    `${unit}Name`,
  ]),
]

const loads: Record<Mode, (source: Source) => Loaded | Promise<Result<Loaded>>> = {
  0: () => ({ plan: newPlan() }),
  1: ({ planId = '' }) => initEdit(planId),
  2: ({ examineId = '' }) => initExamine(examineId),
  3: ({ examineId = '' }) => initExamine(examineId),
  4: () => ({ plan: newRepair() }),
}

/** The plan on the form, and the rules that tie its fields to each other. */
export function usePlanForm(source: Source) {
  const { mode } = source
  const { planId, examineId } = source
  const draftName = ['plan', mode, planId || examineId].filter(Boolean).join(' ')
  const page = usePage()
  const phase = ref<'loading' | 'failed' | 'ready'>('loading')
  const plan = reactive(planOf())
  const loaded = shallowRef<Omit<Loaded, 'plan' | 'director'>>({})
  const director = ref<Director>({ isFzr: true, specialities: [] })
  /** A repair is of one kind until somebody else directs it. */
  const isFixedKind = ref(mode === '4')
  let before = ''
  let own = placeOf(ownPlace())
  /** What went out last: it may have arrived without an answer. */
  let tried: PlanData | undefined
  let loadedDays: DailyRisk[] = []
  let defaultLevel = 5

  async function askPlan(): Promise<Result<Loaded>> {
    const given = await loads[mode](source)
    return 'success' in given ? given : done(given)
  }
  async function load(): Promise<void> {
    phase.value = 'loading'
    if (!hasDictionaries()) await getDictionaries()
    if (!hasDictionaries()) return void (phase.value = 'failed')
    const reply = await readable(askPlan)
    if (!reply.success) return void (phase.value = 'failed')
    take(reply.data)
    before = JSON.stringify(plan)
    if (!(await takeDraft())) return
    phase.value = 'ready'
    void followMove()
  }
  function take({ plan: fresh, director: person, ...times }: Loaded) {
    Object.assign(plan, fresh)
    loaded.value = times
    loadedDays = fresh.dailyRisks
    defaultLevel = levelOf(fresh.dailyRisks) ?? 5
    if (person) direct(person)
    computedName = nameOf(plan)
  }
  /** The plan that somebody has to choose about. */
  let disputed = plan
  /** Lays what was written over the plan as it is now. False when the user would not say which of two changes holds. */
  async function layPlan(now: PlanData, start: PlanData, mine: PlanData, closes: boolean): Promise<boolean> {
    // A name that nobody wrote follows from the rest.
    const follows = [mine, now].every(each => each.plaAbstract === nameOf(each))
    const written = follows ? { ...mine, plaAbstract: start.plaAbstract } : mine
    disputed = now
    const groups = layOver(now, changesOf(start, written, bundles), { ids: ['effectiveTime', 'cameraId'] })
    if (!(await settled(page, groups, closes))) return false
    if (follows) now.plaAbstract = nameOf(now)
    return true
  }
  /** Nobody chooses the team of a repair, and the phone may not know yet that the user has moved. */
  let isPlaced = mode !== '4'
  // What may have arrived goes out again as it was.
  const mayFollow = () => !isPlaced && !lastTry(draftName)
  async function takePlace(): Promise<void> {
    const place = mayFollow() ? await readPlace() : undefined
    if (!place || !mayFollow()) return
    isPlaced = true
    const wasChanged = isChanged()
    const now = placeOf(place)
    moveAlong(plan, own, now)
    own = now
    if (!wasChanged) before = JSON.stringify(plan)
  }
  let placing: Promise<void> | undefined
  const followMove = () => (placing ??= takePlace().finally(() => (placing = undefined)))
  /** What was being written when the app ended. */
  async function takeDraft(): Promise<boolean> {
    const draft = draftOf<Draft>(draftName)
    if (!draft) return true
    isFixedKind.value &&= draft.plan.directorId === plan.directorId
    if (plan.id) {
      if (!(await layPlan(plan, JSON.parse(draft.before) as PlanData, draft.plan, true))) return false
    } else {
      Object.assign(plan, draft.plan)
      if (draft.own) moveAlong(plan, draft.own, own)
    }
    templateId.value = draft.templateId ?? ''
    commandId.value = draft.commandId ?? ''
    // The field that was written last may not have been left.
    computedName = (!plan.id && draft.computedName) || nameOf(plan)
    if (!plan.id) rename()
    const person = await getPersonData(plan.directorId)
    if (person.success && person.data) {
      const { id } = groupOf(person.data)
      if (!plan.id && id && !same(id, plan.declareGroupId))
        Object.assign(plan, { declareGroupId: '', declareGroupName: '' })
      direct(person.data)
    }
    if (isSame(plan, JSON.parse(before))) void dropDraft(draftName)
    else toast('已恢复上次未提交的内容')
    return true
  }
  /**
   * The plan as it is now, with the own changes laid over it: nothing that somebody else has written is undone. Whoever
   * approves answers for all of it, and sees first what has changed.
   */
  async function merged(approves = false): Promise<Result<PlanData>> {
    // A weak network holds no repair up for that.
    await within(4000, followMove(), undefined)
    if (!plan.id) return done(plan)
    const reply = await askPlan()
    if (!reply.success) return reply
    const { plan: now, director: person, ...times } = reply.data
    const fresh = JSON.stringify(now)
    const start = startSince(JSON.parse(before) as PlanData, now, tried)
    before = JSON.stringify(start)
    tried = copy(plan)
    if (isSame(start, now)) return done(plan)
    const changed = labelsOf(start, now)
    if (!(await layPlan(now, start, copy(plan), false))) return failed('unsent', '')
    take({ plan: now, ...times, ...(person?.id === now.directorId && { director: person }) })
    before = fresh
    tried = copy(plan)
    return approves ? failed('unsent', `${changed}已有变更，请核对后再次点击同意`) : done(plan)
  }
  useTeller((record, values) => {
    const day = disputed.dailyRisks.find(each => each === record)
    if (!day && record !== disputed) return []
    return Object.entries(values).flatMap(([member, value]) => {
      const [label, dict] = titles[member] ?? []
      const text = dict ? getZQGloPlaDicTitle(dict, value as CodeLike) : String(value ?? '')
      return label ? { label: `${day?.effectiveTime.slice(5) ?? ''}${label}`, text } : []
    })
  })

  /** The template that the form was filled from. */
  const templateId = ref('')
  /** A new plan that waits for its auditor already: what is written on changes it. */
  const commandId = ref('')
  async function fillFrom(template: WorkPlanTemplate): Promise<void> {
    const question = { content: '已填写的内容将被模板替换，确定使用该模板吗？', confirmText: '使用模板' }
    if (isChanged() && !(await ask(question))) return
    const reply = await busy('加载中', () => initTemplate(template))
    if (!reply.success) return
    take(reply.data)
    templateId.value = template.id
    keepKind(plan, director.value)
    rename()
  }

  // --- times and days ------------------------------------------------------------------------------------------------

  function setTime(member: 'beginTime' | 'endTime', time: string) {
    plan[member] = time
    const known = [...plan.dailyRisks, ...loadedDays]
    plan.dailyRisks = dayList(plan.beginTime, plan.endTime, known, defaultLevel)
    const dates = plan.dailyRisks.map(day => day.effectiveTime)
    plan.inspectors = plan.inspectors.filter(each => dates.includes(each.inspectDate))
  }

  // --- the name of the work ------------------------------------------------------------------------------------------

  let computedName = ''
  function rename() {
    const { name, isTooLong } = renamed(plan, computedName)
    if (isTooLong) toast('作业名称不能超过500字，请修改！')
    plan.plaAbstract = name
    computedName = nameOf(plan)
  }
  function textChanged(member: 'location' | 'content') {
    plan.voltage = voltageIn(plan[member]) ?? plan.voltage
    rename()
  }
  watch(
    () => plan.location,
    text => (plan.location = readByMessage(text) || text),
  )

  // --- who directs, and what kind of work ------------------------------------------------------------------------------

  function direct(person: PickedPerson) {
    const { isFzr, specialities = [] } = person
    director.value = { isFzr, specialities }
    const group = groupOf(person)
    plan.declareGroupId ||= group.id
    plan.declareGroupName ||= group.name
  }
  /** Own staff chosen on this form: the list offers nobody who may not work, but doesn't know how an outside team stands. */
  const fit = new Set<string>()
  const choseFrom = (items: PersonPickItem[]) => {
    for (const item of items) if (item.discriminator === 'MAIN_PERSON') fit.add(idOf(item))
  }
  function setMembers(members: PersonPickItem[]) {
    choseFrom(members)
    plan.personNameList = members.map(getNewItem).map(({ id, name }) => ({ id, name }))
  }
  /** All others: nobody has asked yet whether they may work. */
  const unasked = (): Named[] =>
    uniqueArrByKey(
      [{ id: plan.directorId, name: plan.directorName }, ...plan.personNameList].filter(
        ({ id }) => !fit.has(id),
      ),
      'id',
    )
  async function setDirector(chosen: PickedPerson): Promise<void> {
    choseFrom([chosen.all])
    // A scanned person comes without qualifications and team.
    const full = chosen.all.tctpTitles ? done(chosen) : await getPersonData(chosen.id)
    if (!full.success) return
    Object.assign(plan, {
      directorId: chosen.id,
      directorName: chosen.name,
      declareGroupId: '',
      declareGroupName: '',
    })
    direct(full.data ?? chosen)
    isFixedKind.value = false
    keepKind(plan, director.value, mode === '4' ? repairKind : undefined)
    rename()
  }

  /** The user chose what kind of work it is. */
  function choose(member: keyof typeof choices, value: string) {
    // The only choice of a repair is what it is.
    if (isFixedKind.value) return
    choices[member](plan, value, director.value)
    rename()
  }

  // --- what is missing, and leaving ------------------------------------------------------------------------------------

  const checks = (approves = false) => planChecks(plan, { mode, loadedBegin: loaded.value.begin, approves })
  const isChanged = () => phase.value === 'ready' && JSON.stringify(plan) !== before
  /** The first thing that each card still lacks. An empty form has nothing to answer for. */
  const lacks = computed(() => {
    const found: Partial<Record<Card, string>> = {}
    if (!plan.id && !isChanged()) return found
    for (const { card, when, toast } of checks(isAudit(mode))) if (when) found[card] ??= toast
    return found
  })

  const { forget } = useDraft<Draft>(
    draftName,
    () => ({
      plan,
      before,
      own,
      computedName,
      templateId: templateId.value,
      commandId: commandId.value,
    }),
    isChanged,
    undefined,
    () => phase.value === 'ready',
  )
  const { leave, mayLeave } = useLeaveQuestion(isChanged, {
    content: '填写的内容还没有提交，确定离开吗？',
    leaving: forget,
  })

  return {
    mode,
    draftName: () => draftName,
    page,
    plan: plan as PlanData,
    isChanged,
    merged,
    phase,
    load,
    loaded,
    director,
    isFixedKind,
    level: computed(() => levelOf(plan.dailyRisks)),
    lacks,
    checks,
    /** The server has what the form shows. */
    saved(): Promise<void> {
      before = JSON.stringify(plan)
      // Who audits may go on writing.
      return dropDraft(draftName)
    },
    leave,
    mayLeave,
    templateId,
    commandId,
    fillFrom,
    setTime,
    textChanged,
    rename,
    setDirector,
    setMembers,
    unasked,
    choose,
  }
}

export type PlanEditor = ReturnType<typeof usePlanForm>
export const editorKey: InjectionKey<PlanEditor> = Symbol('plan form')
/** The form that this card belongs to. */
export const useEditor = (): PlanEditor => inject(editorKey)!

import { getZQGlobalDicTitle } from '@/common/businessServiceZQ/dictionary'
import { dealDailyFlow, resuming } from '@/common/businessServiceZQ/plans'
import { getPlanState } from '@/common/businessServiceZQ/queries'
import { goTickets } from '@/common/businessServiceZQ/tickets'
import { codeText, type Code, type CodeLike } from '@/common/code'
import {
  openCompany,
  openInspection,
  openPerson,
  openPlan,
  openPlanApplication,
  openTeam,
  openViolation,
} from '@/common/pages'
import { timeSpan } from '@/common/public/dates'
import type { DailyState } from '@/common/records'
import { personInfo } from '@/common/session'
import { toneOfWork } from '@/common/stages'
import { write } from '@/common/storage'
import { useAppStore } from '@/common/store/appStore'
import type { CardHead, Field, State } from '@/components/card/fields'
import type { PageHandle } from '@/platform/pages'
import { busy } from '@/platform/ui'
import { useSend } from '@/composables/useSend'

/** A workflow task or a piece of work that waits for the user; `$type` says which members it has. */
export interface TodoItem {
  $type: string
  $title?: string
  id: string
  /**
   * Names the workflow task to be decided, while `id` is what the detail pages are opened with.
   */
  taskId?: string
  processInstanceId?: string
  activityId?: string
  state?: DailyState
  inspectionState?: string
  date?: string
  beginTime?: string
  endTime?: string
  personId?: string
  teamId?: string
  planId?: string
  ticketId?: string
  violationId?: string
  supervisionId?: string
  leaderCardId?: string
  /**
   * Without it a tap on another app's task does nothing.
   */
  pageUrl?: string
  riskLevel?: Code
  /**
   * Lets a field name members that are not declared above. They are `unknown`, so their users have
   * to cast or check them.
   */
  [member: string]: unknown
}

/** The list that a card stands in. */
export const todoLists = ['agent', 'finished', 'rejected'] as const
export type ListIndex = 0 | 1 | 2

interface TodoAction {
  text: string
  run: (page: PageHandle, item: TodoItem) => unknown
}

interface TodoKind {
  /** The member that says what the task is about. */
  title: string
  /**
   * Tells tasks with the same title apart; `headOf` takes an empty list where a kind has none.
   */
  where?: (item: TodoItem) => unknown[]
  /**
   * Not asked in the rejected list, where `headOf` gives one state for all kinds.
   */
  state?: (item: TodoItem, list: ListIndex) => State
  /** All the rest. */
  fields: (page: PageHandle) => Field<TodoItem>[]
  /** Tells admissions, plans, findings and work apart at a glance. */
  color?: string
  /** Carries "驳回" and "同意". */
  decided?: true
  /**
   * Gets the task, as the buttons of some kinds depend on its state.
   */
  actions?: (item: TodoItem) => TodoAction[]
  /**
   * May be missing, as for the user's own application, which leads nowhere from here.
   */
  open?: (page: PageHandle, item: TodoItem, list: ListIndex) => unknown
}

const colors = {
  admission: '#0b7a50',
  plan: 'var(--brand)',
  finding: 'var(--bad)',
  work: '#c2560a',
  record: '#5b6b82',
}

export const dataTime = (item: Pick<TodoItem, 'beginTime' | 'endTime'>): string => timeSpan(item, ' ~ ')

/**
 * `more` is spread last and can therefore replace the other members; it brings conditions and
 * taps.
 */
const line = (
  label: string,
  key: string,
  dict?: string,
  more: Partial<Field<TodoItem>> = {},
): Field<TodoItem> => ({ label, key, dict, ...more })
const place = (item: TodoItem) => [item.location]
/**
 * Left out of the card when the task names no applicant.
 */
const applicant = line('申请人', 'creatorName', undefined, { when: item => item.creatorName })

const toPerson = (page: PageHandle) => (item: TodoItem) => openPerson(page, item.personId)

const execute = (run: TodoAction['run']): TodoAction => ({ text: '执行', run })
/**
 * Takes the type first and gives back a function that fits both `run` and `open`. `taskId` goes
 * along because the page opened here decides about that task.
 */
const examine = (type: 2 | 3) => (page: PageHandle, item: TodoItem) =>
  page.open('pages/quorlin/daily/dailyAddNew', { type, ExamineId: item.id, taskId: item.taskId })
/**
 * Hands over no task, unlike `audit` in the waiting list.
 */
const openCommand = (page: PageHandle, item: TodoItem) => openPlanApplication(page, item.id)

/** Another app's task brings the page that it needs. */
const openOwnPage = (page: PageHandle, item: TodoItem) => item.pageUrl && page.openAddress(item.pageUrl)

/**
 * `useSend` gives back a function, which is called at once. The page is not needed, but its place
 * has to stay for the signature of `run`.
 */
const resume = (_: PageHandle, item: TodoItem) => useSend(() => resuming(item.id))()

async function carryOut(page: PageHandle, item: TodoItem): Promise<void> {
  // The state is read anew, since the one in the list may be out of date by the time of the tap.
  // If that fails, no page is opened.
  const plan = await busy('加载中', () => getPlanState(item.id))
  if (plan.success) await dealDailyFlow(page, plan.data)
}

/**
 * The card for plans to be audited; `type` goes unchanged to the pages, 2 for a publication and 3
 * for a changed risk level. A task goes along from the waiting list only, so in the other lists
 * the plan opens without one.
 */
const audit = (type: 2 | 3): TodoKind => ({
  color: colors.plan,
  title: 'location',
  // Several plans of one place and day are told apart by it.
  where: item => [item.content, dataTime(item)],
  fields: () => [line('负责人', 'directorName'), line('班组', 'groupName')],
  actions: () => [{ text: '审核', run: examine(type) }],
  open: (page, item, list) =>
    openPlanApplication(page, item.id, list === 0 ? { type, taskId: item.taskId } : undefined),
})

/**
 * One object for appeals and corrections, so a change here concerns both.
 */
const finding: TodoKind = {
  color: colors.finding,
  decided: true,
  title: 'description',
  where: item => [item.inspectionTime],
  fields: page => [
    line('违章人', 'personName', undefined, { tap: toPerson(page) }),
    line('违章程度', 'violationType', 'ViolationType'),
    line('检查类型', 'inspectionType', 'InspectionType'),
  ],
  open: (page, item) =>
    openViolation(page, {
      id: item.violationId,
      personId: item.personId,
      type: 1,
      paramet: item,
    }),
}

/**
 * Appeals and corrections keep the applicant under different names, hence `handler`; `type` tells
 * the page which of them it shows.
 */
const headquartersFinding = (type: 0 | 1, handler: string): TodoKind => ({
  color: colors.finding,
  decided: true,
  title: 'violationContent',
  fields: () => [
    line('依据', 'violationClause'),
    line('违章人员', 'violationStaff'),
    line('申请人员', handler),
    line('违章日期', 'violationDate'),
  ],
  open: (page, item) => page.open('pages/comm/headquartersIllegal', { paramet: item, type }),
})

/**
 * Creation and extension differ in the member with the date of validity: `validityDate` for type
 * 0, `oldValidityDate` for type 1.
 */
const organisation = (type: 0 | 1, validity: string): TodoKind => ({
  color: colors.record,
  decided: true,
  title: 'name',
  fields: () => [line('有效日期', validity), applicant, line('申请时间', 'createTime')],
  open: (page, item) => page.open('pages/comm/organizationDetails', { paramet: item, type }),
})

/**
 * `num` is the index of the list, which the page gets along with the kind.
 */
const openContractor: TodoKind['open'] = (page, item, num) =>
  openCompany(page, { id: item.id, type: 1, num, key: item.$type })

/**
 * Shared by the user's own application, which adds a time, and by the changes of a company.
 */
const companyLines = [
  line('企业法人', 'legalPerson'),
  line('厂家类型', 'classification', 'CompanyClassification'),
]

const groundWire = (page: PageHandle, item: TodoItem) =>
  page.open('pages/into/wmq/collectNumber/addCollectNumber', { paramet: item })

/**
 * The button of a waiting record opens it with type 1, a tap in the finished list with type 2.
 */
const superviseNow = (page: PageHandle, item: TodoItem, type: 1 | 2) =>
  page.open('pages/quorlin/onDuty/leaderRecordAdd', { type, item })

const inspect = async (page: PageHandle, item: TodoItem) => {
  // The page gets nothing but `type`; the task itself travels through the storage, so the writing
  // has to be over before the page opens.
  await write('inspectionData', item)
  await page.open('pages/quorlin/onDuty/dealDutyPlan', { type: 1 })
}

const delegate: TodoAction = {
  text: '委托',
  // The person is the user of the session, or undefined where there is none.
  run: (page, { id, date }) =>
    page.open('pages/quorlin/control/entrust', { id, date, personId: personInfo()?.id }),
}

/** Everything that differs by the kind of task: the card, its buttons and where a tap leads. */
export const todoKinds: Record<string, TodoKind> = {
  OUT_COMPANY_PERMIT: {
    color: colors.admission,
    decided: true,
    title: 'name',
    fields: () => [
      line('注册地', 'registeredRegion'),
      line('厂家类型', 'classification', 'CompanyClassification'),
      line('队伍数量', 'teamNum'),
      line('人员总数', 'personNum'),
      line('发起时间', 'createTime'),
    ],
    open: openContractor,
  },
  /** The user's own application. */
  OUT_COMPANY_PERMIT2: {
    color: colors.admission,
    title: 'name',
    fields: () => [...companyLines, line('发起时间', 'createTime')],
  },
  OUT_TEAM_PERMIT: {
    color: colors.admission,
    decided: true,
    title: 'name',
    fields: () => [
      line('外包性质', 'character', 'TeamCharacter'),
      line('人员总数', 'personNum'),
      line('专业', 'speciality', 'Speciality'),
      line('负责人', 'leaderName'),
      line('发起时间', 'createTime'),
    ],
    open: (page, item, num) => openTeam(page, { id: item.id, type: 1, num, defineKey: item.$type }),
  },
  OUT_WORKER_PERMIT: {
    color: colors.admission,
    decided: true,
    title: 'name',
    where: item => [item.teamName],
    fields: () => [
      line('人员专业', 'speciality', 'SubProblemCategory'),
      line('所属类型', 'character', 'TeamCharacter'),
      line('发起时间', 'createTime'),
    ],
    open(page, item, list) {
      const { id, personId, teamId, processInstanceId, taskId: taskInstanceId, $type: defineKey } = item
      // 0 for a waiting task, 1 for both other lists.
      const type = list === 0 ? 0 : 1
      // Filled before the page is opened, as these values are not among its parameters. The task
      // goes in under the name `taskInstanceId`.
      useAppStore().personExamineData = { type, personId, teamId, processInstanceId, taskInstanceId }
      void page.open('pages/quorlin/outsourcing/personnelExamine', { ExamineId: id, defineKey })
    },
  },
  PLAN_PUBLISH: audit(2),
  PLAN_RISKLEVEL_CHANGES: audit(3),
  VIOLATION_APPEAL: finding,
  VIOLATION_CORRECT: finding,
  GROUP_CONTROL_PLAN_QUERY: {
    color: colors.work,
    title: 'location',
    where: item => [dataTime(item)],
    // The text is looked up in the dictionary, whereas the tone is taken from the raw code.
    state: ({ state }) => ({
      text: getZQGlobalDicTitle('PlanState', state),
      tone: toneOfWork(state as string),
    }),
    fields: () => [],
    // One button at a time: a suspended plan can only be resumed, and in any other state it is
    // carried out.
    actions: item => [
      item.state === 'SUSPEND' ? { text: '暂停恢复', run: resume } : { text: '执行', run: carryOut },
    ],
    open: (page, item) => openPlan(page, item.id),
  },
  INSPECTION_PLAN_QUERY: {
    color: colors.work,
    title: 'location',
    where: item => [item.date],
    fields: () => [
      line('开工状态', 'state', 'DailyAllPlanState'),
      line('执行状态', 'inspectionState', 'InspectionState'),
    ],
    // A plan not yet started has three buttons: execute, delegate and view. Afterwards the view
    // alone is left.
    actions: item => [
      ...(item.inspectionState === 'NOT_STARTED' ? [execute(inspect), delegate] : []),
      {
        text: '查看作业',
        // `planId` and not `id`, since the task is the inspection and the button leads to the work
        // inspected.
        run: (page, { planId }) => openPlan(page, planId),
      },
    ],
    open: (page, item) => openInspection(page, item),
  },
  PLA_GROUND_WIRE: {
    color: colors.work,
    title: 'content',
    fields: () => [
      line('票号', 'ticketNo'),
      line('开始时间', 'beginTime'),
      line('结束时间', 'endTime'),
      line('电压等级', 'voltage'),
      line('数量', 'groundwireCount'),
    ],
    // The button and a tap on the card do the same.
    actions: () => [execute(groundWire)],
    open: groundWire,
  },
  MAIN_WORKER_CREATE: {
    color: colors.record,
    decided: true,
    title: 'personName',
    fields: () => [
      line('有效日期', 'validityDate'),
      line('新单位', 'organizationPathName'),
      line('申请时间', 'createTime'),
    ],
    open: (page, item) => page.open('pages/comm/staffing', { paramet: item }),
  },
  MAIN_ORGANIZATION_CREATE: organisation(0, 'validityDate'),
  MAIN_ORGANIZATION_DEFER: organisation(1, 'oldValidityDate'),
  COMPANY_ALTER: {
    color: colors.record,
    decided: true,
    title: 'name',
    fields: () => companyLines,
    open: openContractor,
  },
  PERSON_ALTER: {
    color: colors.record,
    decided: true,
    title: 'name',
    fields: () => [line('账号', 'userAccount'), line('申请时间', 'createTime')],
    open(page, item) {
      // The whole task goes through the store; the page is opened without parameters and so
      // depends on this line coming first.
      useAppStore().personnelBasicsInfo = item
      void page.open('pages/comm/personnelBasicsInfo')
    },
  },
  TEAM_ALTER: {
    color: colors.record,
    decided: true,
    title: 'name',
    where: item => [item.companyName],
    fields: () => [line('负责人', 'leaderName'), line('人员数', 'personNum')],
    // Passes the kind under both names, `key` and `defineKey`, whereas the admission of a team
    // passes `defineKey` alone.
    open: (page, item, num) =>
      openTeam(page, {
        id: item.id,
        type: 1,
        num,
        key: item.$type,
        defineKey: item.$type,
      }),
  },
  PERSON_TCTP_DECLARE: {
    color: colors.record,
    title: 'name',
    where: item => [item.groupName],
    // Any list but the first counts as dealt with. Among waiting tasks `userTask3` is the step
    // with its own wording; other steps, or none, read `待审核`.
    state: ({ activityId }, list) => ({
      text: list ? '已处理' : activityId === 'userTask3' ? '待评聘' : '待审核',
    }),
    fields: () => [line('申报人数', 'tctpCount'), line('申报时间', 'createTime')],
    open(page, item) {
      const { activityId, processInstanceId, id: businessKey, taskId: taskInstanceId } = item
      // A shallow copy, so that members set on `data` later do not reach the task in the list.
      const data = { ...item }
      useAppStore().twovotesall = {
        activityId,
        processInstanceId,
        businessKey,
        taskInstanceId,
        startedByName: item.name,
        data,
      }
      void page.open('pages/quorlin/twovotesall/examine')
    },
  },
  TIMELY_PLAN_PUBLISH: {
    color: colors.plan,
    decided: true,
    title: 'content',
    where: place,
    fields: () => [
      line('负责人', 'directorName'),
      line('计划时间', 'beginTime'),
      line('提交人', 'directorName'),
      line('来源', 'dataSource'),
      line('提交时间', 'createTime'),
    ],
    // While it waits, the plan opens for a decision; from the other lists it opens without a task.
    open: (page, item, list) => (list === 0 ? examine(2) : openCommand)(page, item),
  },
  TICKET_SIGN: {
    color: colors.plan,
    decided: true,
    title: 'content',
    where: place,
    fields: () => [
      line('负责人', 'directorName'),
      line('开始时间', 'beginTime'),
      line('结束时间', 'endTime'),
    ],
    // The last argument is true outside the waiting list. A missing ticket number is passed as an
    // empty text.
    open: (page, item, list) => goTickets(page, item, item.ticketId ?? '', list !== 0),
  },
  VIOLATION_APPEAL_LEADER: headquartersFinding(0, 'appealHandler'),
  VIOLATION_CORRECT_LEADER: headquartersFinding(1, 'correctHandler'),
  SUPERVISION_RECORD_QUERY: {
    color: colors.work,
    title: 'planName',
    // Keeps the first ten characters, the length of a date written as year, month and day, and so
    // drops a time after it.
    where: item => [codeText(item.supervisionDate as CodeLike).slice(0, 10)],
    fields: page => [
      line('督导领导', 'name', undefined, {
        tap: item => page.open('pages/quorlin/leaderSupervision/leaderInfo', { leaderId: item.leaderCardId }),
      }),
      line('录入人', 'creatorName'),
    ],
    actions: () => [execute((page, item) => superviseNow(page, item, 1))],
    // A waiting record leads to its supervision plan, a finished one to the record itself. In the
    // rejected list a tap does nothing.
    open(page, item, list) {
      if (list === 0)
        void page.open('pages/quorlin/leaderSupervision/supervisionPlanDetail', {
          projectId: item.supervisionId,
        })
      else if (list === 1) void superviseNow(page, item, 2)
    },
  },
  WMQ_TODO: {
    color: colors.work,
    title: 'typeName',
    where: item => [item.groupName],
    fields: () => [],
    actions: () => [execute(openOwnPage)],
    open: openOwnPage,
  },
}

/**
 * An unknown `$type` finds no entry; the empty object in its place keeps the card from failing,
 * and it then has no colour, place or state of its own.
 */
export function headOf({ $type }: TodoItem, list: ListIndex = 0): CardHead<TodoItem> {
  const { title = '', where, state, color } = todoKinds[$type] ?? {}
  return {
    kind: item => ({ text: item.$title, color }),
    title: item => codeText(item[title] as CodeLike),
    where: item => (where?.(item) ?? []) as string[],
    risk: item => item.riskLevel,
    // In the rejected list this comes before the kind's own state, so even a suspended plan reads
    // `被驳回` there.
    state: item => (list === 2 ? { text: '被驳回', tone: 'bad' } : state?.(item, list)),
  }
}

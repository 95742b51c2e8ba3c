/*
 * Loads what the detail page of a plan shows and keeps it in one shared state. With an ExamineId,
 * load unpacks the submitted command; otherwise it fetches the record by planId and then, side by
 * side, what depends on it. The phase goes from loading to ready or failed, and a plan already on
 * show survives a failed reload. The computed values tell from this state what the person may do.
 */
import { computed, shallowReactive } from 'vue'
import { getPlanCamera, type PlanCamera } from '@/common/businessServiceZQ/equipment'
import { getDailyOperateText, tellDayChanged, wholeIdOf } from '@/common/businessServiceZQ/plans'
import {
  getBatchRisk,
  getDailyRisks,
  getPlanInfo,
  getPlanRisks,
  getPlanWorkers,
} from '@/common/businessServiceZQ/queries'
import { getPlanTicketInfo } from '@/common/businessServiceZQ/tickets'
import { codeText, same, type CodeLike } from '@/common/code'
import { get, withQuery } from '@/common/httpServiceZQ'
import { dealZqTime } from '@/common/public/dates'
import type { DailyPlan } from '@/common/records'
import { done, readable, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { flatCommand, getCommand } from '@/common/commands'
import { storedDays } from '../form/days'
import type { DailyRisk } from '../form/record'

export interface PlanRisk {
  id: string
  [member: string]: unknown
}
interface LogEntry {
  name: string
  userName: string
  createTime?: string
  text: string
  message: string
}
interface Log {
  list?: { name: string; userId?: string; createTime?: string; message?: string }[]
  persons?: { ucUserId?: string; name?: string }[]
}

/**
 * A single code becomes a list of one and an empty value an empty list, so documents can drop a
 * title by the length of its ids.
 */
const asList = (value: unknown): string[] =>
  Array.isArray(value) ? (value as string[]) : value ? [codeText(value as CodeLike)] : []

/**
 * If an id occurs twice among the persons, the last one gives the name. The order is reversed on
 * the new array that map returns, so the reply itself stays as it came.
 */
const logOf = ({ list = [], persons = [] }: Log): LogEntry[] =>
  list
    .map(entry => ({
      name: entry.name,
      userName: persons.findLast(person => same(person.ucUserId, entry.userId))?.name ?? '',
      createTime: entry.createTime,
      text: getDailyOperateText(entry.name) ?? '',
      message: entry.message || '暂无',
    }))
    .reverse()

/** A published plan with all that hangs on it, or one that is still under audit. */
export function usePlanDetail(query: Record<string, string>) {
  const { planId = '', ExamineId: examineId = '' } = query
  // Only the assignment of a whole member is noticed, so a list has to be replaced and not changed
  // in place.
  const state = shallowReactive({
    phase: 'loading' as 'loading' | 'ready' | 'failed',
    plan: undefined as DailyPlan | undefined,
    whole: undefined as DailyPlan | undefined,
    /** Nothing as long as they are not known. */
    workers: undefined as { personId?: string; personName?: string }[] | undefined,
    tickets: undefined as { ticketId: string; ticketNo?: string }[] | undefined,
    risks: [] as PlanRisk[],
    days: [] as DailyRisk[],
    cameras: [] as PlanCamera[],
    log: [] as LogEntry[],
    processInstanceId: '',
  })
  // Only the record knows: lists of whole plans open one of their days.
  const wholeId = computed(() => (state.plan ? wholeIdOf(state.plan) : ''))

  // Without ids there is no request, and the empty result clears the risks of an earlier load. A
  // failed request leaves the old ones.
  async function loadRisks(ids: string[]) {
    const found = ids.length ? await getBatchRisk(ids) : done([])
    if (found.success) state.risks = found.data as PlanRisk[]
  }

  // Also called on its own after unbinding, hence the check for a plan. After a failure the
  // tickets stay as they were; if they were never loaded, that is undefined, which hides the
  // ticket actions.
  async function loadTickets() {
    if (!state.plan || examineId) return
    const reply = await getPlanTicketInfo(state.plan.dataSource, wholeId.value)
    if (reply.success) state.tickets = reply.data
  }

  // Counts the calls of loadPlan, so that each can tell after a wait whether a later one has
  // begun. If call 1 still waits when call 2 starts, its own is 1 while run is 2, and its late
  // plan is dropped.
  let run = 0
  async function loadPlan() {
    const own = ++run
    // What is shown already stays, so nobody would see that it is old.
    const plan = await getPlanInfo(planId, { quiet: !state.plan })
    if (own !== run) return
    // Only a page that has nothing to show yet turns to failed.
    if (!plan.success) return void (state.plan || (state.phase = 'failed'))
    state.plan = plan.data
    state.processInstanceId = codeText(plan.data.permitKey as CodeLike)
    // wholeId is computed from state.plan, so the plan must be assigned before this line.
    const id = wholeId.value
    const log = withQuery('/quv-pla/commons/command_targets/targetId/allcommands', {
      targetId: id,
      type: 'PLAN_PUBLISH',
    })
    // Each part may fail on its own: its member then keeps the old value and the others still
    // arrive. use is awaited so that the nested loadRisks is finished before the phase becomes
    // ready.
    const take = async <T>(asking: Promise<Result<T>>, use: (data: T) => unknown) => {
      const reply = await asking
      if (own === run && reply.success) await use(reply.data)
    }
    // The cameras are asked for with the id from the query, the rest with that of the whole plan.
    await Promise.all([
      take(getPlanInfo(id), whole => (state.whole = whole)),
      take(getPlanWorkers(id), workers => (state.workers = workers)),
      take(getDailyRisks(id), days => (state.days = storedDays(days))),
      take(get<Log | undefined>(log), entries => (state.log = logOf(entries ?? {}))),
      take(getPlanCamera(planId), cameras => (state.cameras = cameras)),
      take(getPlanRisks(id), risks => loadRisks(risks.map(risk => risk.riskId))),
      loadTickets(),
    ])
    if (own === run) state.phase = 'ready'
  }

  // Maps the form of an application onto the same members that loadPlan fills. whole is not set
  // here, so mayEndAhead stays false.
  async function loadCommand() {
    const reply = await getCommand('PLAN_PUBLISH', examineId)
    if (!reply.success) return void (state.plan || (state.phase = 'failed'))
    const form = flatCommand(reply.data) as Record<string, unknown> & { id: string }
    // The application's own state says nothing of the work.
    state.plan = {
      ...form,
      state: reply.data.command?.state,
      groupName: form.declareGroupName,
    } as DailyPlan
    state.processInstanceId = codeText(form.processInstanceId as CodeLike)
    state.days = storedDays((form.dailyRisks ?? []) as DailyRisk[])
    state.tickets = []
    state.cameras = (form.cameras ?? []) as PlanCamera[]
    // The form says name where the page's state says personName.
    state.workers = ((form.workers ?? []) as { personId?: string; name?: string }[]).map(
      ({ personId, name }) => ({ personId, personName: name }),
    )
    await loadRisks(((form.risks ?? []) as { riskId: string }[]).map(risk => risk.riskId))
    state.phase = 'ready'
  }

  // Only a failed page goes back to loading, so a reload doesn't blank one that is ready. Both
  // loaders report failed replies through the phase themselves; done just marks that they ran to
  // their end.
  async function load() {
    if (state.phase === 'failed') state.phase = 'loading'
    const came = await readable(async () => done(await (examineId ? loadCommand() : loadPlan())))
    if (!came.success && state.phase === 'loading') state.phase = 'failed'
  }

  const me = personInfo()?.id
  return {
    state,
    examined: !!examineId,
    planId,
    wholeId,
    load,
    // Returns the load, so that a caller can wait for the fresh plan.
    changed() {
      tellDayChanged()
      return load()
    },
    loadTickets,
    documents: computed(() =>
      [
        { title: '三措一案', ids: asList(state.plan?.tmopId) },
        { title: '勘察记录', ids: asList(state.plan?.surveyRecordId) },
      ].filter(({ ids }) => ids.length),
    ),
    isDirector: computed(() => same(state.plan?.directorId, me)),
    /** The director and the author may act on a plan. */
    mayAct: computed(
      () => !examineId && [state.plan?.directorId, state.plan?.creatorId].some(id => !!id && same(id, me)),
    ),
    /** The work can end before its last day. */
    mayEndAhead: computed(() => {
      const { plan, whole } = state
      if (!plan || !whole) return false
      // Matters only for a completed day. With an endTime of 2026-12-24 17:30:59, a completed
      // 2026-12-23 still lets the work end ahead, while a completed 2026-12-24 doesn't, as no day
      // is left to save.
      const isLast = plan.period === dealZqTime(whole.endTime?.slice(0, 10) ?? '')
      return (
        (plan.state === 'NOT_STARTED' && whole.state === 'WORKING') ||
        (plan.state === 'COMPLETED' && whole.state !== 'COMPLETED' && !isLast)
      )
    }),
  }
}
export type PlanDetail = ReturnType<typeof usePlanDetail>

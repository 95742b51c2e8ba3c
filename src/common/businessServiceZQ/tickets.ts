import { same, type CodeLike } from '@/common/code'
import { get, post, withQuery } from '@/common/httpServiceZQ'
import { reached } from '@/common/operation'
import type { DailyPlan } from '@/common/records'
import { done, failed, listOf, refusalIn, type Result } from '@/common/result'
import type { PageHandle } from '@/platform/pages'
import { busy, toast } from '@/platform/ui'
import { wholeIdOf } from './plans'
import { getPlanInfo } from './queries'

export interface Ticket {
  id: string
  ticketNo?: string
  status?: CodeLike
  category?: CodeLike
  dataSource?: string
  datasource?: string
  workCharacter?: CodeLike
  /** What has to be fulfilled before construction work begins. */
  conditions?: { checkname?: string; checkchooseflag?: CodeLike }[]
  /** Where grounding wires are installed. */
  vtrsGzpTowerViews?: { sbmc?: string }[]
  [member: string]: unknown
}

const bindTicketNo = (planId: string, ticketIds: string[]): Promise<Result<unknown>> =>
  post(withQuery('/quv-pla/plans/planId/tickets', { planId }), { ticketIds })
const unBindTicketNo = (planId: string, ticketId: string): Promise<Result<unknown>> =>
  post(withQuery('/quv-pla/plans/planId/tickets/ticketId', { ticketId, planId, _method: 'delete' }))
const getBatchTickets = (ids: string[]): Promise<Result<Ticket[]>> =>
  post<Ticket[]>('/quv-pla/tickets/_batch/_get?_method=put', ids).then(listOf)
export async function getTicketsDetail(ticketId: string): Promise<Result<Ticket>> {
  const reply = await get<Ticket>(withQuery('/quv-pla/tickets/ticketId', { ticketId }))
  // An empty record would print as a form that nobody has filled in.
  const isEmpty = reply.success && !Object.keys(reply.data ?? {}).length
  return isEmpty ? failed('refused', '未找到该工作票') : reply
}
interface PlanTicket {
  ticketId: string
  ticketNo?: string
}
export const getPlanTicketInfo = (dataSource: CodeLike, planId: string): Promise<Result<PlanTicket[]>> =>
  get<PlanTicket[]>(
    withQuery(same(dataSource, 'QUV') ? '/quv-pla/plans/planId/tickets' : '/quv-sync/sync/planId/tickets', {
      planId,
    }),
  ).then(listOf)

/** A check: plans of other systems have their tickets from there. */
const keepsTicket = (plan: DailyPlan) => ({
  when: !same(plan.dataSource, 'QUV'),
  toast: '非QUV新增的作业计划不允许绑定和解绑工作票',
})
export function chooseTicket(page: PageHandle, plan: DailyPlan): void {
  const { when, toast: why } = keepsTicket(plan)
  if (when) return toast(why)
  void page.open('pages/quorlin/daily/ticketRelation', { ticketId: '', planId: wholeIdOf(plan) })
}

/** An action that gives a ticket to a plan of the app's own. */
export const bindingTicket = (planId: string, id: string) => ({
  send: () => bindTicketNo(planId, [id]),
  ...reached(
    () => getPlanTicketInfo('QUV', planId),
    tickets => tickets.some(({ ticketId }) => ticketId === id),
  ),
  done: '绑定成功',
})

/** An action that takes tickets off a plan. */
export const unbinding = (plan: DailyPlan, ticketIds: string[]) => ({
  checks: () => [keepsTicket(plan)],
  question: () => ({ title: '提示', content: '是否确定解绑票卡单', about: plan.content }),
  async send(): Promise<Result> {
    for (const id of ticketIds) {
      const reply = refusalIn(await unBindTicketNo(wholeIdOf(plan), id))
      if (!reply.success) return reply
    }
    return done()
  },
  ...reached(
    () => getPlanTicketInfo(plan.dataSource, wholeIdOf(plan)),
    tickets => !tickets.some(({ ticketId }) => ticketIds.includes(ticketId)),
  ),
  done: '解绑成功',
})

/** The ticket that team control shows for a day; nothing when none is bound. */
export async function getWorkFlowTicket(planId: string): Promise<Result<Ticket | undefined>> {
  const plan = await getPlanInfo(planId)
  if (!plan.success) return plan
  const links = await getPlanTicketInfo(plan.data.dataSource, wholeIdOf(plan.data))
  if (!links.success) return links
  if (!links.data.length) return done(undefined)
  const tickets = await getBatchTickets(links.data.map(link => link.ticketId))
  return tickets.success ? done(tickets.data.at(-1)) : tickets
}

const distributionWork = ['040511', '040509', '040510', '040101', '040102']

/** Which printed form shows a ticket. */
export function ticketPage(ticket: Ticket) {
  const { id: ticketId, workCharacter } = ticket
  const source = ticket.dataSource || ticket.datasource
  if (source === 'ZYLEX') return ['infrastructure', { ticketId }] as const
  if (source !== 'QUV')
    return [same(workCharacter, '03') ? 'roadGate' : 'distribution', { ticketId }] as const
  if (same(ticket.category, 'K01')) return ['jobCard', { ticketId, workCharacter }] as const
  if (distributionWork.some(code => same(workCharacter, code)))
    return ['distributionQuv', { ticketId }] as const
  return ['lowPressure', { ticketId, workCharacter }] as const
}

/** The only way into the ticket viewers. `holder` is the record that the ticket belongs to; `summary` asks for its summary. */
export async function goTickets(
  page: PageHandle,
  holder: object,
  ticketId: string,
  summary = false,
): Promise<void> {
  const reply = await busy('加载中...', () => getBatchTickets([ticketId]))
  if (!reply.success) return
  const [ticket] = reply.data
  if (!ticket) return toast('未找到该工作票')
  const { ticketNo, workCharacter } = ticket
  if (summary)
    return void page.open('pages/quorlin/ticket/ticketCardSheet', {
      paramet: { ...holder, ticketNo, workCharacter },
    })
  const [name, query] = ticketPage(ticket)
  void page.open(`pages/quorlin/ticket/${name}`, query)
}

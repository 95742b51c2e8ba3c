import { wmqRequest } from '@/common/into/wmqApi'
import { done, type Result } from '@/common/result'
import { formatDate } from '@/common/public/dates'
import type { Option } from '@/components/pickers/ListPicker.vue'
import { now } from '@/platform/clock'

/** A tool that a ticket asks for. */
export interface ToolNeed {
  categoryName?: string
  voltage?: string
  requestNum?: number
}
/** A ticket as the production system writes it; what it holds besides goes along unread. */
interface TicketRecord {
  /** Its number. */
  ph?: string
  /** The planned start and end. */
  jhkgsj?: string
  jhjssj?: string
  /** The work. */
  gznr?: string
  needList?: ToolNeed[]
}
export interface RequisitionForm extends Pick<TicketRecord, 'needList'> {
  stationId: string
  stationName: string
  workTicket: string
  startTime: string
  planEndTime: string
  workContent: string
  applianceId?: string
  reason?: string
  voltage?: string
  groundwireCount?: string | number
}

/** A task to draw grounding wires. Lists and their first ticket come in several forms. */
export interface GroundWireTask {
  beginTime?: string
  endTime?: string
  content?: string
  voltage?: string
  count?: string | number
  groundwireCount?: string | number
  ticketNo?: string | string[]
}

const moment = 'yyyy-MM-dd HH:mm:ss'
export const newForm = (task?: GroundWireTask): RequisitionForm => ({
  stationId: '',
  stationName: '',
  workTicket: [task?.ticketNo].flat()[0] ?? '',
  startTime: withSeconds(task?.beginTime) || formatDate(new Date(now()), moment),
  planEndTime: withSeconds(task?.endTime) || formatDate(new Date(now() + 7_200_000), moment),
  workContent: task?.content ?? '',
  applianceId: '',
  reason: '',
  ...(task && { voltage: task.voltage, groundwireCount: task.count ?? task.groundwireCount }),
})
/** Pickers know no seconds, the service wants them. */
export const withSeconds = (time = ''): string => (time.length === 16 ? `${time}:00` : time)

const path = '/wmq/api/quvnew/syncKrdGZPJL'
/** What the ticket says in place of the form; nothing when there is no such ticket. */
export async function readTicket(number: string): Promise<Result<Partial<RequisitionForm> | undefined>> {
  const reply = await wmqRequest.get<TicketRecord | undefined>(`${path}/getByPh`, { ph: number })
  if (!reply.success || !reply.data?.ph) return reply.success ? done(undefined) : reply
  const { ph, jhkgsj, jhjssj, gznr, ...rest } = reply.data
  return done({
    ...rest,
    workTicket: ph,
    startTime: withSeconds(jhkgsj),
    planEndTime: withSeconds(jhjssj),
    workContent: gznr ?? '',
  })
}
export async function ticketsLike(ph: string): Promise<Result<Option[]>> {
  const reply = await wmqRequest.get<TicketRecord[] | undefined>(`${path}/getListByPh`, { ph })
  return reply.success
    ? done((reply.data ?? []).map(({ ph: number = '' }) => ({ value: number, name: number })))
    : reply
}

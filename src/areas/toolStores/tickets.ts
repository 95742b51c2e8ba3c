import { toolServer } from '@/common/into/api'
import type { CodeLike } from '@/common/code'
import { asToolUser } from '@/common/into/userInfo'
import { reached, type Operation } from '@/common/operation'
import type { TimeValue } from '@/common/public/dates'
import type { Result } from '@/common/result'
import { getStoreList } from '@/composables/getRows'
import { settings } from '@/settings'
import { hasTaken } from './orders'
import { getLines } from './returning'
import { isSameKind, type StoreTool } from './rows'

/** A work ticket as the tool server has it. */
export interface OperateTicket {
  /** Its number. */
  ph: string
  jhkgsj?: TimeValue
  jhjssj?: TimeValue
  gznr?: string
  gzfzrName?: string
  gzddMc?: string
  applianceCount?: CodeLike
  /** The team's name. */
  departmentId?: string
  taskStatus?: CodeLike
}

/** A kind of tools that a ticket needs. */
export interface TicketAppliance {
  categoryId: string
  specId: string
  /** Comes as text too. */
  aCount: number | string
  categoryName?: string
  specName?: string
  taskNumber: string
}
export const getKinds = (taskNumber: string): Promise<Result<TicketAppliance[]>> =>
  getStoreList('/into/api/ticket/appliance/query/ticket/appliance', { taskNumber })
const saveKinds = (number: string, kinds: TicketAppliance[]): Promise<Result<unknown>> =>
  toolServer.post(`/into/api/ticket/appliance/save/ticket/appliance/${encodeURIComponent(number)}`, kinds)

export const countOf = (tools: StoreTool[], kind: TicketAppliance): number =>
  tools.filter(tool => isSameKind(tool, kind)).length

/** Too many tools are found before missing ones: a kind that is missing lets no third grounding wire out. */
export function judge(tools: StoreTool[], kinds: TicketAppliance[]) {
  const over = kinds.filter(kind => !(countOf(tools, kind) <= Number(kind.aCount)))
  const isWire = ({ categoryId }: TicketAppliance) => categoryId === settings.groundWireCategoryId
  return {
    tooMany: over.length ? (over.every(isWire) ? 'wires' : 'others') : undefined,
    isPartial: kinds.some(kind => !countOf(tools, kind)),
  } as const
}

interface TicketIssue {
  ticket: string
  tools: (StoreTool & { reason?: string })[]
}
/** Tools are taken out for a ticket. The reason for too many of them is nowhere told: who has taken them, is. */
export const issuing: Operation<TicketIssue> = {
  send: ({ ticket, tools }) =>
    asToolUser(userId =>
      toolServer.post(
        `/into/api/work/ticket/get/appliance/${userId}/${encodeURIComponent(ticket)}`,
        tools.map(tool => ({ ...tool, isLayer: true })),
      ),
    ),
  ...reached(
    ({ ticket: taskNumber }: TicketIssue) => getLines({ taskNumber }),
    (lines, { tools }) => hasTaken(lines, tools),
  ),
  makes: true,
}

/** The kinds that a ticket needs, as they were sent: all of them, and no others. */
export const needing: Operation<{ ticket: string; kinds: TicketAppliance[] }> = {
  send: ({ ticket, kinds }) => saveKinds(ticket, kinds),
  ...reached(
    ({ ticket }: { ticket: string; kinds: TicketAppliance[] }) => getKinds(ticket),
    (now, { kinds }) =>
      now.length === kinds.length &&
      kinds.every(kind =>
        now.some(each => isSameKind(each, kind) && Number(each.aCount) === Number(kind.aCount)),
      ),
  ),
}

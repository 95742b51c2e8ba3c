import { toolServer } from '@/common/into/api'
import type { CodeLike } from '@/common/code'
import type { TimeValue } from '@/common/public/dates'
import type { Result } from '@/common/result'
import { getStoreList } from '@/composables/getRows'
import { settings } from '@/settings'
import { getLines } from './returning'
import { isBack, isSameKind, toolIdOf, type StoreTool } from './rows'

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
export const saveKinds = (number: string, kinds: TicketAppliance[]): Promise<Result<unknown>> =>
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

/** Whether these tools were taken out for the ticket. */
export async function areOut(taskNumber: string, sent: StoreTool[]): Promise<boolean | undefined> {
  const reply = await getLines({ taskNumber })
  if (!reply.success) return undefined
  return sent.every(tool => reply.data.some(line => toolIdOf(line) === toolIdOf(tool) && !isBack(line)))
}

import { allRecords } from '@/areas/tools/choices'
import { workMemberType, workStatusStep, workTicketStatusStep } from '@/areas/tools/wmqDicts'
import { codeText, type Code } from '@/common/code'
import { wmqRequest } from '@/common/into/wmqApi'
import type { PlainOptions } from '@/common/plainHttp'
import { foundOf, listOf, type Result } from '@/common/result'
import type { CardHead, Field } from '@/components/card/fields'

/** A work ticket with the tools that its work needs. */
export interface WmqTicket {
  workTicket: string
  functionDate?: string
  chargePerson?: string
  /** An index into `workTicketStatusStep`. */
  workTicketStatus?: Code
  /** An index into `workStatusStep`. */
  workStatus?: Code
  workStartTime?: string
  workEndTime?: string
  orgName?: string
}
/** Where a grounding wire is installed. */
export interface TicketPlace {
  workTicket?: string
  workPlace?: string
  noteNumber?: string
  voltage?: string
  installBy?: string
  installTime?: string
  installLookBy?: string
  applianceId?: string
  categoryName?: string
  serialNum?: string
  dismantleBy?: string
  dismantleTime?: string
  dismantleLookBy?: string
}
/** Tools of a kind: how many are needed, drawn, installed, brought back. */
interface ToolSum {
  stationName?: string
  categoryName?: string
  voltage?: string
  requestNum?: number
  collectNum?: number
  backNum?: number
  bindNum?: number
  unBindNum?: number
}
export interface TicketMember {
  id: Code
  orgName?: string
  userRealname?: string
  userType?: Code
}

/** The service tells the two ends of the work the wrong way round, or may one day tell them right. */
const period = ({ workStartTime = '', workEndTime = '' }: WmqTicket) =>
  [workStartTime, workEndTime].filter(Boolean).sort()
const titleOf = (steps: string[], code?: Code) => steps[Number(codeText(code) || -1)]

export const ticketFields: Field<WmqTicket>[] = [
  { label: '签发时间', key: 'functionDate' },
  { label: '起始时间', value: ticket => period(ticket)[0] },
  { label: '截止时间', value: ticket => period(ticket)[1] },
]
export const ticketHead: CardHead<WmqTicket> = {
  title: ({ workTicket }) => workTicket,
  where: ({ orgName, chargePerson }) => [orgName, chargePerson],
  state: ({ workStatus }) => {
    const text = titleOf(workStatusStep, workStatus)
    return text
      ? { text, tone: Number(workStatus) === workStatusStep.length - 1 ? 'good' : 'busy' }
      : undefined
  },
}
export const cardFields: Field<WmqTicket>[] = [
  { label: '票状态', value: ({ workTicketStatus }) => titleOf(workTicketStatusStep, workTicketStatus) },
  ...ticketFields,
]

const sum = (label: string, key: keyof ToolSum): Field<ToolSum> => ({ label, key, none: '0' })
const kind: Field<ToolSum>[] = [
  { label: '类型', key: 'categoryName' },
  { label: '电压等级', key: 'voltage' },
]
const stored: Field<ToolSum>[] = [{ label: '库房', key: 'stationName' }, ...kind]
export const sumFields = {
  needed: [...stored, sum('需求数量', 'requestNum')],
  drawn: [...stored, sum('需求数量', 'requestNum'), sum('领用数量', 'collectNum')],
  back: [...stored, sum('领用数量', 'collectNum'), sum('归还数量', 'backNum')],
  install: [...kind, sum('应装设', 'collectNum'), sum('已装设', 'bindNum')],
  dismantle: [...kind, sum('已装设', 'bindNum'), sum('已拆除', 'unBindNum')],
}

export const memberFields: Field<TicketMember>[] = [
  { label: '班组', key: 'orgName' },
  { label: '姓名', key: 'userRealname' },
  { label: '类型', value: ({ userType }) => workMemberType[codeText(userType)] },
]

export const placeHead: CardHead<TicketPlace> = {
  title: ({ workPlace }) => workPlace,
  where: ({ voltage, noteNumber }) => [voltage, noteNumber],
  state: ({ applianceId, dismantleBy }) => {
    if (dismantleBy) return { text: '已拆除', tone: 'good' }
    return applianceId ? { text: '已装设', tone: 'warn' } : { text: '未装设' }
  },
}
const isHanging = ({ applianceId, dismantleBy }: TicketPlace) => applianceId && !dismantleBy
export const hangingOf = (places: TicketPlace[]): Record<string, string> =>
  Object.fromEntries(
    places
      .filter(isHanging)
      .map(place => [place.applianceId, place.workPlace || place.noteNumber || '线路上']),
  )
/** Nobody may overlook a wire that is still on a line. */
export function hangingText(hanging: Record<string, string>): string {
  const places = Object.values(hanging)
  return places.length ? `${places.length}组接地线未拆除：${places.join('、')}` : ''
}
export const installFields: Field<TicketPlace>[] = [
  { label: '装设人', key: 'installBy' },
  { label: '装设监护人', key: 'installLookBy' },
  { label: '装设时间', key: 'installTime' },
  { label: '装设器具编号', value: place => `${place.categoryName ?? ''}${place.serialNum ?? ''}` },
  { label: '装设器具Id', key: 'applianceId' },
]
export const dismantleFields: Field<TicketPlace>[] = [
  ...installFields,
  { label: '拆除人', key: 'dismantleBy' },
  { label: '拆除监护人', key: 'dismantleLookBy' },
  { label: '拆除时间', key: 'dismantleTime' },
]

const path = '/wmq/api/workTicket'
export const ticketsPath = `${path}/page`
export const getTicket = (workTicket: string): Promise<Result<WmqTicket>> =>
  wmqRequest.get<WmqTicket | undefined>(`${path}/getWorkTicket`, { workTicket }).then(foundOf)
const listed =
  <R>(name: string) =>
  async (workTicket: string): Promise<Result<R[]>> =>
    listOf(await wmqRequest.get<R[] | undefined>(`${path}/${name}`, { workTicket }))

export const getMembers = listed<TicketMember>('listWorkTicketMember')
export const getPlaceSums = listed<ToolSum>('getWorkTicketForPlace')
export const getCollectSums = listed<ToolSum>('getWorkTicketForCollect')
export const getPlaces = (workTicket: string, options?: PlainOptions): Promise<Result<TicketPlace[]>> =>
  allRecords(`${path}/pagePlace`, { workTicket }, undefined, options)
/** Where grounding wires still earth a line, by the ids of the wires; nothing where the ticket isn't known. */
export async function getHanging(workTicket?: string): Promise<Record<string, string> | undefined> {
  if (!workTicket) return {}
  const reply = await getPlaces(workTicket, { quiet: true })
  return reply.success ? hangingOf(reply.data) : undefined
}
export const getNeeds = (workTicket: string): Promise<Result<ToolSum[]>> =>
  allRecords(`${path}/pageApplianceRequest`, { workTicket })

export const addMember = (member: object): Promise<Result<TicketMember[] | undefined>> =>
  wmqRequest.post(`${path}/addWorkTicketMember`, [member])
export const removeMember = ({ id }: TicketMember): Promise<Result<unknown>> =>
  wmqRequest.post(`${path}/removeWorkTicketMember`, { id })

/**
 * Says who installs a grounding wire at a place, or which wire hangs there. That both go to one path is an assumption:
 * only the real service can confirm it.
 */
export const bindPlace = (
  { workTicket, noteNumber }: TicketPlace,
  what: { account: string } | { applianceId: string },
): Promise<Result<unknown>> => wmqRequest.post(`${path}/bindPlace`, { ...what, workTicket, noteNumber })
export const unBindPlace = ({ workTicket, applianceId }: TicketPlace): Promise<Result<unknown>> =>
  wmqRequest.post(`${path}/unBindPlace`, { workTicket, applianceId })

import { allRecords } from '@/areas/tools/choices'
import { workMemberType, workStatusStep, workTicketStatusStep } from '@/areas/tools/wmqDicts'
import { codeText, same, type Code } from '@/common/code'
import { wmqRequest } from '@/common/into/wmqApi'
import type { PlainOptions } from '@/common/plainHttp'
import { listed, reached, valued, type Operation } from '@/common/operation'
import { done, foundOf, listOf, type Result } from '@/common/result'
import type { CardHead, Field } from '@/components/card/fields'
import { unsent } from '@/composables/useSend'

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
const inTicket =
  <R>(name: string) =>
  async (workTicket: string): Promise<Result<R[]>> =>
    listOf(await wmqRequest.get<R[] | undefined>(`${path}/${name}`, { workTicket }))

export const getMembers = inTicket<TicketMember>('listWorkTicketMember')
export const getPlaceSums = inTicket<ToolSum>('getWorkTicketForPlace')
export const getCollectSums = inTicket<ToolSum>('getWorkTicketForCollect')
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

/** Somebody by the account on his helmet, or by his id. */
interface NewMember {
  workTicket: string
  userType: 0 | 1 | 2
  account?: string
  userId?: string
  userOrgId?: string
  userRealname?: string
}
type Members = Promise<Result<TicketMember[] | undefined>>
const addMember = (member: NewMember): Members => wmqRequest.post(`${path}/addWorkTicketMember`, [member])
const ofType =
  ({ userType }: NewMember) =>
  (member: TicketMember) =>
    same(member.userType, String(userType))

/** He who takes charge of a ticket stands on it; among its members are the former ones, too. */
export const takingCharge: Operation<NewMember, TicketMember[] | undefined> = {
  send: addMember,
  ...reached(
    ({ workTicket }: NewMember) => getTicket(workTicket),
    ({ chargePerson }, { userRealname }) => !!userRealname && chargePerson === userRealname,
  ),
}
/** Members are known by their names, and helmets by their accounts: whether one is the other's, the user has to say. */
export const addingMember = (shown: TicketMember[]): Operation<NewMember, TicketMember[] | undefined> => ({
  send: addMember,
  before: member => shown.filter(ofType(member)).map(({ userRealname = '' }) => userRealname),
  traces: async member =>
    listed(await getMembers(member.workTicket), ({ userRealname }) => userRealname, ofType(member)),
  about: ({ userType }, names) => `${workMemberType[userType]}：${names.join('、')}`,
})
export const removingMember: Operation<{ workTicket: string; id: Code }> = {
  send: ({ id }) => wmqRequest.post(`${path}/removeWorkTicketMember`, { id }),
  ...reached(
    ({ workTicket }: { workTicket: string; id: Code }) => getMembers(workTicket),
    (now, { id }) => !now.some(member => same(member.id, id)),
  ),
}

type PlaceKey = Pick<TicketPlace, 'noteNumber'> & { workTicket: string }
export const placeAt = ({ noteNumber }: TicketPlace, places: TicketPlace[]): TicketPlace =>
  places.find(place => place.noteNumber === noteNumber) ?? {}
const getPlace = async (place: PlaceKey): Promise<Result<TicketPlace>> => {
  const places = await getPlaces(place.workTicket)
  return places.success ? done(placeAt(place, places.data)) : places
}

/**
 * Says who installs a grounding wire at a place, or which wire hangs there. That both go to one path is an assumption:
 * only the real service can confirm it.
 */
const bindPlace = (what: PlaceKey & object) => wmqRequest.post(`${path}/bindPlace`, what)
/** A place without an installer gets one, by the account on his helmet. It then tells a name. */
export const namingInstaller: Operation<PlaceKey & { account: string }> = {
  send: bindPlace,
  before: () => [],
  traces: async place => valued(await getPlace(place), ({ installBy }) => installBy),
  about: (_, [name]) => `装设人：${name}`,
}
export const hangingWire: Operation<PlaceKey & { applianceId: string }> = {
  send: bindPlace,
  ...reached(getPlace, (now, { applianceId }: PlaceKey & { applianceId: string }) =>
    same(now.applianceId, applianceId),
  ),
}
/** The service knows only the wire: by now it may earth another place. */
export const dismantling: Operation<PlaceKey & { applianceId: string }> = {
  async send({ workTicket, noteNumber, applianceId }) {
    const now = await getPlace({ workTicket, noteNumber })
    if (now.success && same(now.data.applianceId, applianceId) && !now.data.dismantleBy)
      return wmqRequest.post(`${path}/unBindPlace`, { workTicket, applianceId })
    return unsent(now.success ? '该地点的接地线已有变化，请核对' : now.message)
  },
  ...reached(getPlace, ({ dismantleBy }) => dismantleBy),
}

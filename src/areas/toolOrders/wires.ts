/*
 * Shows grounding wires as cards, with the places where they hang and what has been done with
 * them. One record tells who drew, installed and dismantled a wire, so `stepsOf` gets its history
 * without another request. `getWirePlaces` brings a summary along with the places, and its
 * `showInfoType` is the key to the matching field list in `summaries`.
 */
import { same, type Code } from '@/common/code'
import { wmqRequest } from '@/common/into/wmqApi'
import { foundOf, type Result } from '@/common/result'
import type { CardHead, Field, State } from '@/components/card/fields'

/** A grounding wire that was drawn for a job. */
export interface GroundWire {
  applianceId: string
  jdxStatus?: Code
  categoryName?: string
  voltage?: string
  serialNum?: string
  stationName?: string
  orgPath?: string
  collectNumber?: string
  workTicket?: string
  collectTime?: string
  applyByName?: string
  installTime?: string
  installBy?: string
  dismantleTime?: string
  dismantleBy?: string
}
/** Where the wires of a ticket hang, and the ticket or the requisition that they belong to. */
interface WirePlaces {
  placeMap?: Record<string, GroundWire[]>
  /**
   * Tickets and requisitions share this one shape, and each member may be missing.
   */
  workTicketInfoVo?: Partial<
    Record<
      | 'ph'
      | 'workUnitName'
      | 'teamName'
      | 'chargePerson'
      | 'jobContentLocation'
      | 'gznr'
      | 'jhkgsj'
      | 'jhjssj'
      | 'collectNumber'
      | 'stationName'
      | 'orgName'
      | 'applyByName',
      string
    >
  > & { showInfoType?: Code }
}

/**
 * The position is the code: `jdxStatus` 0 is the first entry and 3 the last. An entry put in
 * between would shift the meaning of those after it.
 */
const states: State[] = [
  { text: '已领用', tone: 'good' },
  { text: '未装设', tone: 'warn' },
  { text: '已装设', tone: 'warn' },
  { text: '已拆除', tone: 'bad' },
]
export const wireHead: CardHead<GroundWire> = {
  title: ({ categoryName }) => categoryName,
  where: ({ stationName }) => [stationName],
  // The index is made a text for `same`: a `jdxStatus` of 2 finds the third entry, 已装设. A code
  // beyond the list finds nothing, and the wire has no state.
  state: ({ jdxStatus }) => states.find((_, code) => same(jdxStatus, String(code))),
}
export const wireFields: Field<GroundWire>[] = [
  { label: '器具ID', key: 'applianceId', copies: true },
  { label: '电压等级', key: 'voltage' },
  { label: '定置编号', key: 'serialNum' },
  { label: '班组', key: 'orgPath' },
]
export const ticketField: Field<GroundWire> = { label: '关联票号', key: 'workTicket' }

type Summary = NonNullable<WirePlaces['workTicketInfoVo']>
/**
 * Both kinds of summary end with these rows.
 */
const times: Field<Summary>[] = [
  { label: '计划开始时间', key: 'jhkgsj' },
  { label: '计划结束时间', key: 'jhjssj' },
]
/** By `showInfoType`: a ticket, or a requisition. */
export const summaries: Record<string, Field<Summary>[] | undefined> = {
  1: [
    { label: '关联票号', key: 'ph' },
    { label: '单位', key: 'workUnitName' },
    { label: '工作班组', key: 'teamName' },
    { label: '工作负责人', key: 'chargePerson' },
    { label: '工作地点', key: 'jobContentLocation' },
    { label: '工作内容', key: 'gznr' },
    ...times,
  ],
  2: [
    { label: '关联领用单', key: 'collectNumber' },
    { label: '库房', key: 'stationName' },
    { label: '班组', key: 'orgName' },
    { label: '领用人', key: 'applyByName' },
    { label: '作业内容', key: 'gznr' },
    ...times,
  ],
}

/**
 * A step exists only where its time is known, while its name may be missing. A wire with
 * `collectTime` and `installTime` alone has two steps, 已装设 and then 领用出库. Their order is the fixed
 * one in `stepsOf`, not a sorting by time, and `team` is the wire's `orgPath` in each of them.
 */
export interface WireStep {
  status: string
  role: string
  name?: string
  time: string
  team?: string
}
/** What has been done with a wire, the newest first. */
export const stepsOf = (wire: GroundWire): WireStep[] =>
  (
    [
      ['已拆除', '工作负责人', wire.dismantleBy, wire.dismantleTime],
      ['已装设', '工作负责人', wire.installBy, wire.installTime],
      ['领用出库', '领用人', wire.applyByName, wire.collectTime],
    ] as const
  ).flatMap(([status, role, name, time]) => (time ? { status, role, name, time, team: wire.orgPath } : []))

export const wiresPath = '/wmq/api/collectNumberMain/pageToApplianceByJdx'
export const getWirePlaces = (workTicketNo?: string): Promise<Result<WirePlaces>> =>
  wmqRequest
    .get<WirePlaces | undefined>('/wmq/api/collectNumberMain/getPlaceInfoByWorkTicketNo', { workTicketNo })
    .then(foundOf)

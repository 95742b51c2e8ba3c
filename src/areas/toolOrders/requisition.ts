/*
 * Describes an order and its tools as cards and fetches both from the service. The heads and field
 * lists turn plain records into titles, states and labelled rows, so a page has only to pass them
 * a record. Requests share one base path and ask by `collectNumber`, not by `id`. The head of a
 * tool line also needs a map from tool ids to the places where wires still hang, which `hangingOf`
 * builds from the places of a ticket.
 */
import { allRecords } from '@/areas/tools/choices'
import { collectStatus, stateOf } from '@/areas/tools/wmqDicts'
import { same, type Code } from '@/common/code'
import { wmqRequest } from '@/common/into/wmqApi'
import { getFormatTimeWithDate } from '@/common/public/dates'
import { foundOf, type Result } from '@/common/result'
import type { CardHead, Field } from '@/components/card/fields'
import { today } from '@/platform/clock'

/** An order by which a team takes tools out of a store for a job and brings them back. */
export interface CollectNumber {
  id: Code
  collectNumber: string
  /** 0 tools are gathered, 1 they are out, 2 they are back. */
  collectStatus?: Code
  applianceNum?: number
  stationId?: Code
  stationName?: string
  orgId?: string
  orgPath?: string
  applyByName?: string
  applyTime?: string
  backTime?: string
  startTime?: string
  planEndTime?: string
  workContent?: string
  workTicket?: string
}
/** A tool of the order. */
export interface CollectToolLine {
  /**
   * The key under which `lineHead` looks the tool up among the hanging wires.
   */
  applianceId: string
  categoryName?: string
  specName?: string
  serialNum?: string
  /** 1 is back in the store. */
  collectStatus?: Code
}

export const requisitionHead: CardHead<CollectNumber> = {
  title: ({ workContent, stationName }) => workContent || stationName,
  // Without a work content the station is the title already, so it is left out here and not shown
  // twice.
  where: ({ workContent, stationName }) => [!!workContent && stationName],
  state: order => stateOf(collectStatus, order.collectStatus),
}
/** The work should be over, and its tools are still out. */
const isOverdue = ({ collectStatus: state, planEndTime }: CollectNumber) =>
  same(state, '1') && !!planEndTime && planEndTime < getFormatTimeWithDate(today())
/**
 * Rows are defined once and picked by the lists below, so a changed label or condition reaches
 * each list that uses the row.
 */
const lines = {
  number: { label: '领用单号', key: 'collectNumber', copies: true },
  team: { label: '领用班组', key: 'orgPath' },
  person: { label: '领用人', key: 'applyByName' },
  count: { label: '器具数量', key: 'applianceNum' },
  collected: { label: '领用时间', key: 'applyTime' },
  back: { label: '归还时间', key: 'backTime', when: order => order.backTime },
  from: { label: '开始时间', key: 'startTime' },
  until: {
    label: '计划完成',
    key: 'planEndTime',
    // Times are compared as text, which is right only while both have the same layout, largest
    // unit first and padded with zeros: '09:30' comes before '10:15', but '9:30' would not.
    color: order => (isOverdue(order) ? 'var(--bad)' : undefined),
  },
  ticket: { label: '工作票号', key: 'workTicket', when: order => order.workTicket },
} satisfies Record<string, Field<CollectNumber>>
export const requisitionFields: Field<CollectNumber>[] = [
  lines.number,
  lines.count,
  lines.collected,
  lines.back,
  lines.from,
  lines.until,
  lines.ticket,
]
/** On a ticket the work is known. */
export const ticketOrderFields: Field<CollectNumber>[] = [
  lines.number,
  lines.count,
  lines.collected,
  lines.back,
]
/**
 * The spread copies the ticket row with its key and its `when`, so the longer label stays in this
 * list.
 */
export const orderFields: Field<CollectNumber>[] = [
  lines.number,
  lines.team,
  lines.person,
  lines.count,
  lines.collected,
  lines.from,
  lines.until,
  { ...lines.ticket, label: '工作票或操作票' },
]

export const isBack = (line: CollectToolLine): boolean => same(line.collectStatus, '1')
/** What is still out has to be seen at once, a grounding wire on a line above all. */
export const lineHead = (isOut: boolean, hanging: Record<string, string>): CardHead<CollectToolLine> => ({
  title: ({ categoryName }) => categoryName,
  where: ({ serialNum, specName, applianceId }) => [serialNum, specName, hanging[applianceId]],
  state: line => {
    // Hanging goes before returned: a wire with status 1 that is still in the map shows 未登记拆除 and
    // not 已归还. The place has to be a text that isn't empty, or the wire would pass for one that
    // doesn't hang.
    if (hanging[line.applianceId])
      return isBack(line) ? { text: '未登记拆除', tone: 'bad' } : { text: '仍在线路上', tone: 'warn' }
    if (isBack(line)) return { text: '已归还', tone: 'good' }
    // Before the tools are out, a line that isn't back is nothing to warn of and gets no state.
    return isOut ? { text: '未归还', tone: 'warn' } : undefined
  },
})
/** Its rods are no wires. */
export const isWire = ({ categoryName = '' }: CollectToolLine): boolean => categoryName.endsWith('接地线')
export const lineFields: Field<CollectToolLine>[] = [{ label: '器具ID', key: 'applianceId' }]

const path = '/wmq/api/collectNumberMain'
export const requisitionsPath = `${path}/page`
const linesPath = `${path}/pageToAppliance`
export const getRequisition = (collectNumber: string): Promise<Result<CollectNumber>> =>
  wmqRequest
    .get<CollectNumber | undefined>(`${path}/getById`, { collectNumber, page: 1, pageSize: 5, status: '' })
    .then(foundOf)
export const getLines = (collectNumber: string): Promise<Result<CollectToolLine[]>> =>
  allRecords(linesPath, { collectNumber, status: '' }, 100)
/**
 * `action` becomes the last part of the path. `T` is only the caller's word for the reply; nothing
 * checks it at run time.
 */
export const changeRequisition = <T>(action: string, body: object): Promise<Result<T>> =>
  wmqRequest.post<T>(`${path}/${action}`, body)

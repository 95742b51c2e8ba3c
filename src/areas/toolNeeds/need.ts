import { allRecords } from '@/areas/tools/choices'
import { newNeedStatus, sendStatusArr, stateField, stateOf, type StateTable } from '@/areas/tools/wmqDicts'
import { codeText, same, type Code } from '@/common/code'
import { wmqRequest } from '@/common/into/wmqApi'
import { listed, reached, type Operation } from '@/common/operation'
import type { TimeValue } from '@/common/public/dates'
import { foundOf, type Result } from '@/common/result'
import type { CardHead, Field } from '@/components/card/fields'
import { holds } from '@/composables/useSend'

/** An order for tools that a team needs. */
export interface NeedOrder {
  /** The key by which the buyers' side knows it, and the lists of its tools. */
  id: Code
  /** Its number, by which the team's side knows it. */
  needOrder?: string
  /** 0 spares of a test centre, 1 new tools. */
  mainNeedType?: Code
  needStatus?: Code
  applyDate?: string
  needNote?: string
  stationId?: string
  stationName?: string
  expCenterId?: string
  expCenterName?: string
  orgId?: string
  orgPath?: string
  needNum?: Code
  reviewNum?: Code
  allocateNum?: Code
  /** In the team's store. */
  allocateStationNum?: Code
}
/** Tools of one kind that the order asks for. */
export interface NeedDetail {
  needDetailId?: string
  categoryId?: Code
  categoryName?: string
  specId?: Code
  specName?: string
  voltage?: string
  stationId?: Code
  stationName?: string
  orgName?: string
  orgPath?: string
  needNum?: Code
  allocateNum?: Code
  inStore?: boolean
}
/** A tool that came for the order. */
export interface NeedTool {
  id?: Code
  applianceId?: string
  categoryName?: string
  specName?: string
  manufacturerName?: string
  produceDate?: TimeValue
  stationName?: string
  newStatus?: Code
  allocateStatus?: Code
}

/** By their codes. */
const kindNames = ['备品需求单', '新品需求单']
/** An order without a kind is one for new tools. */
export const isForSpares = ({ mainNeedType }: Pick<NeedOrder, 'mainNeedType'>): boolean =>
  same(mainNeedType, '0')
export const kindOf = (order: Pick<NeedOrder, 'mainNeedType'>): string =>
  kindNames[isForSpares(order) ? 0 : 1]!

export const needHead = (states: StateTable): CardHead<NeedOrder> => ({
  title: order => order.needNote || kindOf(order),
  where: order => [!!order.needNote && kindOf(order), order.stationName, order.expCenterName],
  state: ({ needStatus }) => stateOf(states, needStatus),
})
export const listHead = needHead(newNeedStatus)
export const needFields: Field<NeedOrder>[] = [
  { label: '需求单号', value: order => order.needOrder || order.id, copies: true },
  { label: '需求数量', value: ({ needNum }) => Number(needNum) || '' },
  { label: '需求时间', key: 'applyDate' },
]

/** Once tools come, it counts how many. */
export const lineFields = (comes: boolean, word: string): Field<NeedDetail>[] => [
  { label: '需求数量', key: 'needNum' },
  { label: word, value: ({ allocateNum }) => Number(allocateNum ?? 0), when: () => comes },
]
export const lineHead: CardHead<NeedDetail> = {
  title: ({ categoryName }) => categoryName,
  where: ({ specName, voltage, stationName }) => [specName, voltage, stationName],
  state: ({ inStore }) => (inStore ? { text: '已入库', tone: 'good' } : undefined),
}
export const toolFields: Field<NeedTool>[] = [
  { label: '器具ID', value: ({ applianceId, id }) => applianceId || id, copies: true },
  {
    ...stateField<NeedTool>('配发状态', 'allocateStatus', sendStatusArr),
    when: ({ allocateStatus }) => codeText(allocateStatus),
  },
]

const path = '/wmq/api/need'
export const needsPath = `${path}/bzPage`
export const linesPath = `${path}/detail/page`
export const toolsPath = (order: NeedOrder): string =>
  `${path}/${isForSpares(order) ? 'allocate/viewList' : 'applianceList'}`

export const getNeed = (needOrder: string, loading = false): Promise<Result<NeedOrder>> =>
  wmqRequest.get<NeedOrder | undefined>(`${path}/detail`, { needOrder }, { loading }).then(foundOf)
export const changeNeed = (action: string, body: object): Promise<Result<unknown>> =>
  wmqRequest.post(`${path}/${action}`, body)

/** What a new order is made of. */
type OrderStart = Pick<
  NeedOrder,
  'mainNeedType' | 'stationId' | 'expCenterId' | 'needNote' | 'orgId' | 'orgPath'
>
const openNeeds = ({ mainNeedType, orgId, orgPath }: OrderStart) =>
  allRecords<NeedOrder>(needsPath, { type: 0, needStatus: 0, mainNeedType, orgId, orgPath }, 20)
/** Nothing on an order tells who in the team has made it. */
export const ordering: Operation<OrderStart> = {
  send: order => changeNeed('saveOrUpdate', order),
  traces: async order => {
    const { stationId, expCenterId, needNote } = order
    const isMeant = (row: NeedOrder) => holds(row, { stationId, expCenterId, needNote })
    return listed(await openNeeds(order), row => row.id, isMeant)
  },
  makes: true,
  about: order => [kindOf(order), order.needNote].filter(Boolean).join('：'),
  doubles: {},
}

export const removing = (needOrder: string): Operation<undefined> => ({
  send: () => changeNeed('remove', { needOrderList: [needOrder] }),
  ...reached(
    () => allRecords<NeedOrder>(needsPath, { type: 0, needOrder }, 20),
    rows => !rows.some(row => row.needOrder === needOrder),
  ),
})

export const allLines = (needOrder: string): Promise<Result<NeedDetail[]>> =>
  allRecords<NeedDetail>(linesPath, { needOrder }, 10)
/** A step is done when this holds of a line of the order; nothing is left of one that is gone. */
export const lineReached = (
  needOrder: string,
  { needDetailId }: NeedDetail,
  test: (line: NeedDetail | undefined) => unknown,
) =>
  reached(
    () => allLines(needOrder),
    lines => test(lines.find(line => line.needDetailId === needDetailId)),
  )
/** A step that moves the order on: it is done once that state is reached. */
export const movingOn = (action: string, needOrder: string, state: number) => ({
  send: () => changeNeed(action, { needOrder }),
  ...reached(
    () => getNeed(needOrder),
    ({ needStatus }) => Number(needStatus) >= state,
  ),
})

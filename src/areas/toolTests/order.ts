import { allRecords } from '@/areas/tools/choices'
import { experimentStatus, experimentType, stateOf } from '@/areas/tools/wmqDicts'
import { codeText, same, type Code } from '@/common/code'
import { wmqRequest } from '@/common/into/wmqApi'
import { reached } from '@/common/operation'
import { foundOf, listOf, type Result } from '@/common/result'
import type { CardHead, Field } from '@/components/card/fields'
import type { FilterField } from '@/components/filter/fields'

/** An order by which a team sends tools to a test centre. */
export interface ExperimentOrder {
  /** The key of deletions and of everything that is done with it. */
  id: Code
  /** Its number, by which it is asked for. */
  expOrder: string
  expType?: Code
  /** 1 to 9, a code of `experimentStatus`. */
  expStatus?: Code
  expCenterName?: string
  orgId?: string
  orgName?: string
  orgPath?: string
  applyByName?: string
  applyDate?: string
  finishDate?: string
  applianceNum?: number
  goodNum?: number
}
/** A tool of the order. */
export interface ExperimentToolLine {
  id: Code
  applianceId: string
  categoryName?: string
  serialNum?: string
  specName?: string
  stationName?: string
  expStatus?: Code
  /** 0 passed, 1 did not; missing before the test. */
  result?: Code
  reason?: string
}

/** A team knows its own name, a centre where a team belongs. */
export const orderHead = (team: 'orgName' | 'orgPath'): CardHead<ExperimentOrder> => ({
  title: ({ expType }) => experimentType[codeText(expType)] ?? '试验单',
  where: order => [order.expCenterName, order[team]],
  state: ({ expStatus }) => stateOf(experimentStatus, expStatus),
})
const lines = {
  number: { label: '试验单号', key: 'expOrder', copies: true },
  count: { label: '器具数量', key: 'applianceNum' },
  good: { label: '合格数量', key: 'goodNum' },
  applied: { label: '申请时间', key: 'applyDate' },
  person: { label: '申请人', key: 'applyByName' },
  finished: { label: '完结时间', key: 'finishDate', when: order => order.finishDate },
} satisfies Record<string, Field<ExperimentOrder>>
export const listFields: Field<ExperimentOrder>[] = [
  lines.number,
  lines.count,
  lines.good,
  lines.applied,
  lines.finished,
]
export const detailFields: Field<ExperimentOrder>[] = [
  lines.number,
  lines.count,
  lines.good,
  lines.person,
  lines.applied,
  lines.finished,
]
export const fillingFields: Field<ExperimentOrder>[] = [lines.number, lines.count, lines.applied]

const failed = ({ result }: ExperimentToolLine) => same(result, '1')
export const lineHead: CardHead<ExperimentToolLine> = {
  title: ({ categoryName }) => categoryName,
  where: ({ serialNum, specName, stationName }) => [serialNum, specName, stationName],
  state: line => {
    const state = stateOf(experimentStatus, line.expStatus)
    // Nobody may take it for a tool that is fit again.
    return failed(line) ? { text: `不合格 ${state?.text ?? ''}`, tone: 'bad' } : state
  },
}
export const lineFields: Field<ExperimentToolLine>[] = [
  {
    label: '器具ID',
    key: 'applianceId',
    color: ({ expStatus }) => (same(expStatus, '9') ? 'var(--good)' : undefined),
  },
  {
    label: '试验结果',
    value: line => (failed(line) ? line.reason || '不合格' : '正常'),
    color: line => (failed(line) ? 'var(--bad)' : undefined),
    when: line => failed(line) || same(line.result, '0'),
  },
]

const orders = '/wmq/api/experimentmain'
const tools = '/wmq/api/experimentToAppliance'
export const ordersPath = { team: `${orders}/page`, centre: `${orders}/expCenterPage` }
const linesPath = `${orders}/pageToAppliance`

export const getOrder = (query: object): Promise<Result<ExperimentOrder>> =>
  wmqRequest.get<ExperimentOrder | undefined>(`${orders}/getExperiment`, query).then(foundOf)
/** How many of the order's tools have been scanned out. */
export const countOut = (query: object): Promise<Result<{ status2Num?: Code }>> =>
  wmqRequest.get<{ status2Num?: Code } | undefined>(`${orders}/countStatusNumByExpOrder`, query).then(foundOf)
export const changeOrder = <T>(action: string, body: object): Promise<Result<T>> =>
  wmqRequest.post<T>(`${orders}/${action}`, body)
export const changeTools = (action: string, body: object): Promise<Result<unknown>> =>
  wmqRequest.post(`${tools}/${action}`, body)
/** Both sides take all tools in by the same call. */
export const expCenterInAll = (body: object): Promise<Result<unknown>> => changeTools('expInAll', body)

export const getLines = (query: object): Promise<Result<ExperimentToolLine[]>> =>
  allRecords(linesPath, query, 100)
/** What the order's lines tell. */
export const linesReach = (query: object, test: (lines: ExperimentToolLine[]) => boolean) =>
  reached(() => getLines(query), test)
export const comesTo = (query: object, state: number) =>
  reached(
    () => getOrder(query),
    ({ expStatus }) => Number(expStatus) >= state,
  )

/** The stores whose tools are on the order. */
export const storeOf = (query: object): FilterField => ({
  kind: 'offered',
  label: '选择库房',
  key: 'stationId',
  nameKey: 'stationName',
  offers: async () => {
    const reply = listOf(
      await wmqRequest.get<{ stationId: Code; stationName: string }[] | undefined>(
        `${orders}/stationListByExpOrder`,
        query,
      ),
    )
    return reply.success
      ? {
          ...reply,
          data: reply.data.map(each => ({ value: codeText(each.stationId), name: each.stationName })),
        }
      : reply
  },
})

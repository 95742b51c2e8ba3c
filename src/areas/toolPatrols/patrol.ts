import { asCode, same, type Code } from '@/common/code'
import { wmqRequest, type WmqPage } from '@/common/into/wmqApi'
import { reached, type Operation } from '@/common/operation'
import { done, failed, foundOf, type Result } from '@/common/result'
import type { CardHead, Field } from '@/components/card/fields'
import { ask } from '@/platform/ui'
import { inspectReason, inspectStatus, stateField, stateOf, toolState } from '@/areas/tools/wmqDicts'

/** An order to go through the tools of a store. */
export interface PatrolOrder {
  id: Code
  inspectNum: string
  /** 0 waits, 1 is under way, 2 is done. */
  inspectStatus?: Code
  stationName?: string
  applyDate?: string
  inspectDate?: string
  applianceNum?: number
  badNum?: number
  inspectByName?: string
  /** The order by which its bad tools were sent for a test. */
  expOrder?: string
}
/** A tool of the order. */
export interface PatrolToolRow {
  id: Code
  inspectNum: string
  applianceId: string
  /** 0 is in order, 1 is not; missing until somebody looked. */
  status?: Code
  reason?: string
  applianceNewStatus?: Code
  categoryName?: string
  serialNum?: string
  specName?: string
  descStand?: string
}

const orderState = (order: PatrolOrder) => stateOf(inspectStatus, order.inspectStatus)
export const orderHead: CardHead<PatrolOrder> = {
  title: ({ stationName }) => stationName,
  state: orderState,
}
export const orderFields: Field<PatrolOrder>[] = [
  { label: '巡视单号', key: 'inspectNum' },
  { label: '开始时间', key: 'applyDate' },
  { label: '完成时间', key: 'inspectDate' },
  { label: '器具数量', key: 'applianceNum' },
  { label: '异常数量', key: 'badNum' },
]
export const sheetFields: Field<PatrolOrder>[] = [
  { label: '巡视单号', key: 'inspectNum', copies: true },
  { label: '巡视时间', key: 'applyDate' },
  { label: '巡视人', key: 'inspectByName' },
  { label: '试验单号', key: 'expOrder', when: ({ expOrder }) => expOrder },
]

/** What a reason means for the tool's `status`. */
const resultOf = (reason?: string): 0 | 1 => (reason === inspectReason[0] ? 0 : 1)
/** Whether the server has this result. */
export const isJudged = (row: PatrolToolRow, reason?: string): boolean =>
  same(row.status, resultOf(reason)) && row.reason === reason

export const toolHead: CardHead<PatrolToolRow> = {
  title: ({ categoryName }) => categoryName,
  where: ({ serialNum, specName }) => [serialNum, specName],
  state: ({ status, reason }) => {
    if (same(status, '0')) return { text: inspectReason[0]!, tone: 'good' }
    return same(status, '1') ? { text: `异常：${reason ?? ''}`, tone: 'bad' } : undefined
  },
}
/** In the words of the list, as 异常：外观破损. */
const resultText = (row: PatrolToolRow) => toolHead.state!(row)?.text ?? '未巡视'

export const toolFields: Field<PatrolToolRow>[] = [
  { label: '器具ID', key: 'applianceId' },
  stateField('器具状态', 'applianceNewStatus', toolState),
  { label: '标准', key: 'descStand' },
]

export const getPatrol = (inspectNum: string): Promise<Result<PatrolOrder>> =>
  wmqRequest.get<PatrolOrder | undefined>('/wmq/api/inspection/getInspection', { inspectNum }).then(foundOf)

export const toolsPath = '/wmq/api/inspection/pageToAppliance'
/** The tool among those of the order; nothing when it is none of them. */
export const findTool = (inspectNum: string, applianceId: string) =>
  wmqRequest.get<WmqPage<PatrolToolRow> | undefined>(toolsPath, {
    inspectNum,
    applianceId,
    page: 1,
    pageSize: 5,
  })

/** What was found about a tool; its `reason` says it. */
export const judging: Operation<PatrolToolRow> = {
  send: row => wmqRequest.post('/wmq/api/inspection/updateToAppliance', row),
  ...reached(
    ({ inspectNum, applianceId }: PatrolToolRow) => findTool(inspectNum, applianceId),
    (reply, { reason }) => reply?.records?.some(row => isJudged(row, reason)),
  ),
}
/**
 * The finding that goes out. Where a colleague has found something else since these states of the row were `seen`, the user
 * decides: gloves that he found damaged must not be fit again by a choice that is older.
 */
export async function judged(row: PatrolToolRow, seen: PatrolToolRow[]): Promise<Result<PatrolToolRow>> {
  const reply = await findTool(row.inspectNum, row.applianceId)
  if (!reply.success) return reply
  const now = reply.data?.records?.[0]
  const chosen = { ...row, status: asCode(resultOf(row.reason)) }
  const isNew = now && ![chosen, ...seen].some(each => resultText(each) === resultText(now))
  if (isNew) {
    const isMeant = await ask({
      title: `该器具已由他人巡视为“${resultText(now)}”`,
      content: `仍要改为“${resultText(chosen)}”吗？`,
      confirmText: `改为${row.reason}`,
      cancelText: '不改',
    })
    if (!isMeant) return failed('unsent', '')
  }
  seen.push(chosen, ...(now ? [now] : []))
  return done(chosen)
}

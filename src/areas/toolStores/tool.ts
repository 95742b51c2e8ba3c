/*
 * Fetches the record of one tool and describes how a card shows it. findTool takes the first entry
 * of the list that the server answers with. toolHead and toolLines turn such a record into a
 * heading, a state and labelled lines, each line read by its key or worked out by a function.
 */
import { toolServer } from '@/common/into/api'
import { timeText, type TimeValue } from '@/common/public/dates'
import { done, type Result } from '@/common/result'
import { stateOf } from '@/areas/toolMonitoring/toolStates'
import type { CardHead, Field } from '@/components/card/fields'
import type { StoreTool } from './rows'

/** A tool with all that the tool server tells of it. */
export interface ToolRecord extends StoreTool {
  orgName?: string
  departmentName?: string
  groupName?: string
  lastExpTime?: TimeValue
  nextExpTime?: TimeValue
  /** How it is to be used. */
  operating?: string
}

/** Nothing when the server knows no such tool. */
export async function findTool(id: string, query: object = {}): Promise<Result<ToolRecord | undefined>> {
  // An empty id counts as success without a tool, and no request is sent.
  if (!id) return done(undefined)
  const path = '/into/api/common/appliance/list'
  // The query is spread last, so an id inside it would replace the one given first.
  const reply = await toolServer.get<{ data?: ToolRecord[] | null } | null>(path, { id, ...query })
  // A failure is passed on as it is, which lets callers tell it from a success with undefined.
  return reply.success ? done(reply.data?.data?.[0]) : reply
}

export const toolHead: CardHead<ToolRecord> = {
  title: tool => [tool.categoryName, tool.specName].filter(Boolean).join(' '),
  // Without a serialNum the label is dropped along with the number.
  where: tool => [tool.stationName, tool.serialNum && `定置编号 ${tool.serialNum}`],
  state: tool => stateOf(tool.statusStr ?? ''),
}
export const toolLines: Field<ToolRecord>[] = [
  { label: '器具ID', key: 'id', copies: true },
  { label: '原器具ID', key: 'code' },
  { label: '组件数', key: 'pairCount' },
  { label: '所属单位', key: 'orgName' },
  { label: '所属部门', key: 'departmentName' },
  { label: '所属班组', key: 'groupName' },
  { label: '上次试验时间', value: tool => timeText(tool.lastExpTime) },
  { label: '下次试验时间', value: tool => timeText(tool.nextExpTime) },
]

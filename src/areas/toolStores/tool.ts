import { toolServer } from '@/common/into/api'
import { timeText, type TimeValue } from '@/common/public/dates'
import { done, type Result } from '@/common/result'
import type { Field } from '@/components/card/fields'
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
  if (!id) return done(undefined)
  const path = '/into/api/common/appliance/list'
  const reply = await toolServer.get<{ data?: ToolRecord[] | null } | null>(path, { id, ...query })
  return reply.success ? done(reply.data?.data?.[0]) : reply
}

export const toolLines: Field<ToolRecord>[] = [
  { label: '器具ID', key: 'id', copies: true },
  { label: '原器具ID', key: 'code' },
  { label: '器具类型', key: 'categoryName' },
  { label: '器具规格', key: 'specName' },
  { label: '组件数', key: 'pairCount' },
  { label: '器具状态', key: 'statusStr' },
  { label: '所属单位', key: 'orgName' },
  { label: '所属部门', key: 'departmentName' },
  { label: '所属班组', key: 'groupName' },
  { label: '所属库房', key: 'stationName' },
  { label: '定置编号', key: 'serialNum' },
  { label: '上次试验时间', value: tool => timeText(tool.lastExpTime) },
  { label: '下次试验时间', value: tool => timeText(tool.nextExpTime) },
]

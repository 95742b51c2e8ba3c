import { timeText } from '@/common/public/dates'
import type { Field } from '@/components/card/fields'
import type { StoreTool } from './rows'

/** What stands above the tools of an issue, told by the first of them. */
export const issueFields = (number: string, label = '流程号'): Field<Partial<StoreTool>>[] => [
  { label, value: () => number },
  { label: '领用人', key: 'chargePersonName' },
  { label: '领用时间', value: tool => timeText(tool.workStartTime) },
  { label: '所属库房', key: 'stationName' },
]

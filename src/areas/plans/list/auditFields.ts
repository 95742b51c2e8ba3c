import type { Field } from '@/components/card/fields'
import { timeSpan } from '@/common/public/dates'
import type { WorkflowTask } from '@/common/workflowTasks'

export type PlanTask = WorkflowTask<{
  beginTime?: string
  endTime?: string
  directorId?: string
  directorName?: string
  riskLevel?: string
}>

/** What an auditor sees of a plan. */
export const auditFields: Field<PlanTask>[] = [
  { label: '作业时间', value: ({ data }) => timeSpan(data, '至') },
  { label: '作业地点', key: 'data.location' },
  { label: '作业内容', key: 'data.content' },
  { label: '班组', key: 'data.declareGroupName' },
  {
    label: '负责人',
    half: true,
    people: ({ data }) => [{ id: data.directorId, name: data.directorName }],
  },
  { label: '作业风险', key: 'data.riskLevel', dict: 'RiskLevel', half: true },
  { label: '审核时间', key: 'myTaskEndTime', when: task => task.myTaskEndTime },
]

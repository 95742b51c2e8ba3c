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

const time = (label: string): Field<PlanTask> => ({ label, value: ({ data }) => timeSpan(data, '至') })
const place: Field<PlanTask>[] = [
  { label: '作业地点', key: 'data.location' },
  { label: '作业内容', key: 'data.content' },
]
const director: Field<PlanTask> = {
  label: '负责人',
  people: ({ data }) => [{ id: data.directorId, name: data.directorName }],
}

/** What an auditor sees of a plan before the decision, and after it. */
export const waitingFields = [
  time('作业时间'),
  ...place,
  { label: '班组', key: 'data.declareGroupName' },
  director,
]
export const auditedFields = [
  time('起始时间'),
  ...place,
  { label: '作业风险', key: 'data.riskLevel', dict: 'RiskLevel' },
  director,
  { label: '审核时间', key: 'myTaskEndTime' },
]

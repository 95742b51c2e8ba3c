/*
 * Describes as data how a plan under audit is drawn on a card: one head, and a list of fields for
 * each side of the decision. The lists share the director field and the builder of the time field,
 * so both read the plan alike from the task's data.
 */
import type { CardHead, Field } from '@/components/card/fields'
import { taskState } from '@/components/list/tasks'
import { timeSpan } from '@/common/public/dates'
import type { WorkflowTask } from '@/common/workflowTasks'

export type PlanTask = WorkflowTask<{
  beginTime?: string
  endTime?: string
  location?: string
  content?: string
  directorId?: string
  directorName?: string
  riskLevel?: string
}>

export const auditHead: CardHead<PlanTask> = {
  title: ({ data }) => data.content,
  where: ({ data }) => [data.location],
  risk: ({ data }) => data.riskLevel,
  state: taskState,
}

const time = (label: string): Field<PlanTask> => ({ label, value: ({ data }) => timeSpan(data, '至') })
const director: Field<PlanTask> = {
  label: '负责人',
  people: ({ data }) => [{ id: data.directorId, name: data.directorName }],
}

/** What an auditor sees of a plan before the decision, and after it. */
export const waitingFields = [time('作业时间'), { label: '班组', key: 'data.declareGroupName' }, director]
/**
 * The audit time lies on the task itself, not under its data.
 */
export const auditedFields = [time('起始时间'), director, { label: '审核时间', key: 'myTaskEndTime' }]

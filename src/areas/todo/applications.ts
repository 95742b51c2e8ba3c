import { getApplications, type Application } from '@/common/workflowTasks'
import { done, type Result } from '@/common/result'
import type { Rows } from '@/composables/usePagedList'
import { dataTime, type TodoItem } from './kinds'

/** Something that the user applied for. */
export interface ApplicationRow extends TodoItem {
  stateTxt: Application['auditType']
  time: string
  directorId?: string
  directorName?: string
}

/** The kinds that the list shows; a plan of the day keeps its form with the plans. */
const forms = {
  PLAN_PUBLISH: 'PLAN_PUBLISH',
  TIMELY_PLAN_PUBLISH: 'PLAN_PUBLISH',
  OUT_COMPANY_PERMIT: 'OUT_COMPANY_PERMIT',
}

export const applicationRow = ({ data, processDefineKey, ...task }: Application): ApplicationRow => {
  const isCompany = processDefineKey === 'OUT_COMPANY_PERMIT'
  return {
    ...data,
    $type: isCompany ? 'OUT_COMPANY_PERMIT2' : 'PLAN_PUBLISH',
    $title: isCompany ? '承包商准入' : '日作业审核',
    groupName: data.declareGroupName ?? data.groupName,
    id: task.id,
    processInstanceId: task.processInstanceId,
    stateTxt: task.auditType,
    time: dataTime(data as Partial<TodoItem>),
  }
}

export async function loadApplications(page: number, size: number): Promise<Result<Rows<ApplicationRow>>> {
  const reply = await getApplications(page, size, forms)
  return reply.success ? done({ rows: reply.data.items.map(applicationRow), last: reply.data.last }) : reply
}

/*
 * Reads the applications of the user and turns each workflow task into a row for a card.
 * `loadApplications` asks for a page of the kinds in `forms`, and `applicationRow` joins the task
 * and its data into one flat object. The `$type` set there then picks the row's fields from
 * `applicationFields`, so a new `$type` needs an entry in that table as well.
 */
import { getApplications, type Application } from '@/common/workflowTasks'
import { done, type Result } from '@/common/result'
import type { Field } from '@/components/card/fields'
import { eachRow, type Rows } from '@/composables/usePagedList'
import { dataTime, type TodoItem } from './kinds'

/** Something that the user applied for. */
export interface ApplicationRow extends TodoItem {
  stateTxt: Application['auditType']
  /**
   * Begin and end joined by `dataTime`, so that the card can show them as one field.
   */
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

/**
 * `data` is spread first, so that the members set after it win; the row's `id` is that of the
 * task, even if the data has its own.
 */
const applicationRow = ({ data, processDefineKey, ...task }: Application): ApplicationRow => {
  // A company gets a `$type` of its own, ending in 2, because the card of a waiting
  // `OUT_COMPANY_PERMIT` carries decisions. Everything else is shown as a plan.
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

/**
 * A failed reply is passed on unchanged, so the list can tell the reason.
 */
export async function loadApplications(page: number, size: number): Promise<Result<Rows<ApplicationRow>>> {
  const reply = await getApplications(page, size, forms)
  return reply.success
    ? done({ rows: eachRow(reply.data.items, applicationRow), last: reply.data.last })
    : reply
}

/** All that an application tells, by its `$type`. */
export const applicationFields: Record<string, Field<ApplicationRow>[]> = {
  PLAN_PUBLISH: [
    {
      label: '负责人',
      half: true,
      // Puts the two flat members together into the list of people that the field takes.
      people: ({ directorId, directorName }) => [{ id: directorId, name: directorName }],
    },
    { label: '风险等级', key: 'riskLevel', dict: 'OutCompanyUndertakeLevel', half: true },
    { label: '计划时间', key: 'time' },
    { label: '作业地点', key: 'location' },
    { label: '作业内容', key: 'content' },
  ],
  OUT_COMPANY_PERMIT2: [
    { label: '承包商', key: 'name' },
    { label: '企业法人', key: 'legalPerson', half: true },
    { label: '厂家类型', key: 'classification', dict: 'CompanyClassification', half: true },
    { label: '注册地', key: 'registeredRegion', half: true },
    { label: '简称', key: 'shortName', half: true },
    { label: '注册资本', key: 'registeredCapital', half: true },
    { label: '成立时间', key: 'establishDate', half: true },
    { label: '发起时间', key: 'createTime' },
  ],
}

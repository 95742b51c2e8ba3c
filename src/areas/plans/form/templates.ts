import { get, post, put, withQuery } from '@/common/httpServiceZQ'
import { uniqueArrByKey } from '@/common/public/lists'
import { listed, reached, type Operation } from '@/common/operation'
import { done, listOf, together, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import type { CardHead, Field } from '@/components/card/fields'
import type { Rows } from '@/composables/usePagedList'
import { holds } from '@/composables/useSend'
import { publishCommand } from './command'
import type { PlanData } from './record'
import { withDocuments, type Row } from './send'

/** What plans of one kind have in common, kept by the team that plans them again and again. */
export interface WorkPlanTemplate {
  id: string
  organizationId?: string
  enable?: boolean
  templateData: Record<string, unknown>
}

const path = '/quv-pla/template'

/** Templates belong to an organisation; a contractor's team has another id as a group. */
export async function loadTemplates(): Promise<Result<Rows<WorkPlanTemplate>>> {
  const { groupId, organizationId } = personInfo() ?? {}
  const owners = [...new Set([groupId, organizationId])].filter(Boolean)
  const replies = await together(
    ...owners.map(async id =>
      listOf(
        await get<WorkPlanTemplate[] | null>(withQuery(`${path}/organizationId/get`, { organizationId: id })),
      ),
    ),
  )
  return replies.success ? done({ rows: uniqueArrByKey(replies.data.flat(), 'id'), last: true }) : replies
}

const remove = (id: string) => post(withQuery(`${path}/id/delete`, { _method: 'delete', id }))
/** Deletes a template. */
export const removing = ({ id }: WorkPlanTemplate) => ({
  send: () => remove(id),
  ...reached(loadTemplates, ({ rows }) => !rows.some(each => each.id === id)),
})

/** Members that a template shares with a plan that is sent. Its times and days are not kept. */
const kept =
  'directorId declareGroupId location content speciality workType workCharacter ticketCategory voltage electricMode environmentRisk gridRiskLevel remark projectName plaAbstract risks workers equipmentOwnerPathName equipmentOwnerId rushRepair relocation otherExternalPlan signerId cameras managementUnitId managementUnitName constructionUnitId constructionUnitName subOrganizationId subOrganizationName supervisionUnitId supervisionUnitName'.split(
    ' ',
  )

/** Keeps what was written as a new template, or as the one of this id. It names who has made it. */
export const keeping = (id: string): Operation<Row> => ({
  send(templateData) {
    const template = { organizationId: personInfo()?.organizationId, enable: true, templateData }
    return id ? put(`${path}/update`, { ...template, id }) : post(`${path}/add`, template)
  },
  async traces(sent) {
    const known = await loadTemplates()
    const isMeant = (each: WorkPlanTemplate) => (!id || each.id === id) && holds(each.templateData, sent)
    return listed(known.success ? done(known.data.rows) : known, each => each.id, isMeant)
  },
  ...(id ? { before: () => [] } : { makes: true, doubles: { remove } }),
})

/** What a template keeps of a plan. */
export async function templateOf(plan: PlanData): Promise<Result<Row>> {
  const command = publishCommand(plan, '0')
  return withDocuments(plan, {
    ...Object.fromEntries(kept.map(member => [member, command[member]])),
    directorName: plan.directorName,
    riskLevel: plan.directorId ? command.riskLevel : '',
    signerName: plan.signerTxt,
    businessType: false,
    creatorId: personInfo()?.id,
  })
}

export const templateHead: CardHead<WorkPlanTemplate> = {
  title: ({ templateData }) => String(templateData.content || '未填作业内容'),
  where: ({ templateData }) => [String(templateData.location ?? '')],
  risk: ({ templateData }) => templateData.riskLevel as string,
}
export const templateFields: Field<WorkPlanTemplate>[] = [
  {
    label: '负责人',
    when: ({ templateData }) => templateData.directorName,
    people: ({ templateData }) => [
      { id: String(templateData.directorId), name: String(templateData.directorName) },
    ],
  },
]

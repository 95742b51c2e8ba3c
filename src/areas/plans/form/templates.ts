import { get, post, put, withQuery } from '@/common/httpServiceZQ'
import { uniqueArrByKey } from '@/common/public/lists'
import { done, listOf, says, together, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import type { CardHead, Field } from '@/components/card/fields'
import type { Rows } from '@/composables/usePagedList'
import { publishCommand } from './command'
import type { PlanData } from './record'
import { holds, withDocuments, type Row } from './send'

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

/** An action that deletes a template. */
export const removing = ({ id }: WorkPlanTemplate) => ({
  send: () => post(withQuery(`${path}/id/delete`, { _method: 'delete', id })),
  isDone: async () => says(await loadTemplates(), ({ rows }) => !rows.some(each => each.id === id)),
})

/** Members that a template shares with a plan that is sent. Its times and days are not kept. */
const kept =
  'directorId declareGroupId location content speciality workType workCharacter ticketCategory voltage electricMode environmentRisk gridRiskLevel remark projectName plaAbstract risks workers equipmentOwnerPathName equipmentOwnerId rushRepair relocation otherExternalPlan signerId cameras managementUnitId managementUnitName constructionUnitId constructionUnitName subOrganizationId subOrganizationName supervisionUnitId supervisionUnitName'.split(
    ' ',
  )

/** An action that keeps a plan as a new template, or as the one of this id anew. */
export function saving(plan: PlanData, id: string) {
  let sent: Row | undefined
  return {
    async send(): Promise<Result<unknown>> {
      const data = await dataOf(plan)
      if (!data.success) return data
      sent = data.data
      const template = { organizationId: personInfo()?.organizationId, enable: true, templateData: sent }
      return id ? put(`${path}/update`, { ...template, id }) : post(`${path}/add`, template)
    },
    isDone: async () =>
      says(await loadTemplates(), ({ rows }) =>
        rows.some(each => (!id || each.id === id) && !!sent && holds(each.templateData, sent)),
      ),
    content: plan,
    outdated: () => undefined,
  }
}

async function dataOf(plan: PlanData): Promise<Result<Row>> {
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

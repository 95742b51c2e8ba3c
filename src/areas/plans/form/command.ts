import { personInfo } from '@/common/session'
import { formatDate } from '@/common/public/dates'
import { today } from '@/platform/clock'
import { levelOf } from './days'
import { isAudit, type Mode, type PlanData } from './record'

export const shownTime = (time: string): string => `${time}:59`

/** What the plan service is sent, but for the ids of the documents, which have to be uploaded first. */
export function publishCommand(
  plan: PlanData,
  mode: Mode,
  loaded: { begin?: string; storedBegin?: string } = {},
): Record<string, unknown> {
  const date = formatDate(today())
  const isNew = mode === '0' || mode === '4'
  const me = personInfo()?.id
  const keepsBegin = mode === '1' && plan.beginTime === loaded.begin
  return {
    declareGroupId: plan.declareGroupId,
    directorId: plan.directorId,
    location: plan.location,
    content: plan.content,
    speciality: plan.speciality,
    workType: plan.workType,
    voltage: plan.voltage,
    riskLevel: levelOf(plan.dailyRisks),
    remark: plan.remark,
    electricMode: plan.electricMode,
    environmentRisk: plan.environmentRisk,
    risks: plan.riskIds.map(riskId => ({ riskId })),
    workers: plan.personNameList.map(({ id, name }) => ({ id, personId: id, name })),
    dataSource: 'QUV',
    equipmentOwnerPathName: plan.equipmentOwnerPathName,
    equipmentOwnerId: plan.equipmentOwnerId,
    rushRepair: plan.rushRepair,
    relocation: plan.relocation,
    otherExternalPlan: plan.otherExternalPlan,
    signerId: plan.signerId,
    workCharacter: plan.workCharacter || (plan.speciality === '08' ? '01' : ''),
    ticketCategory: plan.ticketCategory,
    cameras: plan.cameras.map(camera => ({ ...camera, dataSource: 'quv-app' })),
    projectName: plan.projectName,
    dailyRisks: plan.dailyRisks.map(day => ({ ...day, effectiveTime: `${day.effectiveTime} 00:00:00` })),
    inspectors: isAudit(mode) ? plan.inspectors.filter(each => each.inspectDate >= date) : [],
    gridRiskLevel: plan.gridRiskLevel,
    managementUnitId: plan.managementUnitId,
    managementUnitName: plan.managementUnitName,
    constructionUnitId: plan.constructionUnitId,
    constructionUnitName: plan.constructionUnitName,
    subOrganizationId: plan.subOrganizationId,
    subOrganizationName: plan.subOrganizationName,
    supervisionUnitId: plan.supervisionUnitId,
    supervisionUnitName: plan.supervisionUnitName,
    plaAbstract: plan.plaAbstract,
    projectType: plan.projectType,
    projectCode: plan.projectCode,
    // A repair gets its hours when it goes out.
    ...(mode !== '4' && {
      beginTime: keepsBegin ? loaded.storedBegin : shownTime(plan.beginTime),
      endTime: shownTime(plan.endTime),
    }),
    ...(isNew && { creatorId: me, periodType: 'WEEKLY', createBy: 'WEEK' }),
    ...(isAudit(mode) && { creatorId: plan.creatorId || me }),
  }
}

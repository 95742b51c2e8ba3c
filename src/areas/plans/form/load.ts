import { getPlanCamera } from '@/common/businessServiceZQ/equipment'
import {
  getDailyRisks,
  getPlanRisks,
  getPlanState,
  getPlanWorkers,
  type DailyRisk as StoredDay,
} from '@/common/businessServiceZQ/queries'
import { codeText, type CodeLike } from '@/common/code'
import { get, withQuery } from '@/common/httpServiceZQ'
import type { PersonPickItem } from '@/common/records'
import { storedItem } from '@/common/util/storedMedia'
import { done, together, type Result } from '@/common/result'
import { getCommand } from '@/common/commands'
import { getNewItem, type PickedPerson } from '@/components/pickers/people'
import { dayList, levelOf, storedDays } from './days'
import { newPlan, ownUnits } from './presets'
import type { WorkPlanTemplate } from './templates'
import { fileIdsOf, planOf, type DailyRisk, type Inspector, type Named, type PlanData } from './record'

export interface Loaded {
  plan: PlanData
  /** As the form shows it, and as the server has it. */
  begin?: string
  storedBegin?: string
  /** Of a published plan. */
  level?: number
  /** The process that decides about it. */
  processInstanceId?: string
  director?: PickedPerson
}

const shown = (time: string) => time.slice(0, 16)

/** A person with qualifications and team, as a choice from the list of directors has them. */
export async function getPersonData(personId: string): Promise<Result<PickedPerson | undefined>> {
  if (!personId) return done(undefined)
  const path = withQuery('/quv-otp/extra/full_worker_persons/personId', { personId })
  const reply = await get<PersonPickItem | undefined>(path)
  return reply.success ? done(reply.data && getNewItem(reply.data)) : reply
}

/** Where a person works; each list tells it in its own way. */
export function groupOf({ all, groupId, guroupName }: PickedPerson): Named {
  const of = all as { groupId?: string; groupDeptName?: string; group?: { id?: string; pathName?: string } }
  return {
    id: of.groupId || of.group?.id || groupId,
    name: of.groupDeptName || of.group?.pathName || all.groupPathName || guroupName,
  }
}

async function documentsOf(record: Record<string, unknown>) {
  const items = (value: unknown) => Promise.all(fileIdsOf(value).map(id => storedItem(id)))
  const [tmopId, surveyRecordId] = await Promise.all([items(record.tmopId), items(record.surveyRecordId)])
  return { tmopId, surveyRecordId }
}

/** The days as stored, or those between begin and end when none were. */
function daysOf(plan: PlanData, days: Partial<StoredDay>[] = [], riskLevel: unknown): DailyRisk[] {
  const level = Number(riskLevel) || 5
  return days.length ? storedDays(days, level) : dayList(plan.beginTime, plan.endTime, [], level)
}

/** A published plan with all that belongs to it. It is loaded whole or not at all: what is missing would be deleted. */
export async function initEdit(planId: string): Promise<Result<Loaded>> {
  const found = await getPlanState(planId)
  if (!found.success) return found
  const plan = planOf(found.data)
  const documents = documentsOf(found.data)
  const parts = await together(
    getPersonData(plan.directorId),
    getPlanRisks(planId),
    getPlanWorkers(planId),
    getPlanCamera(planId),
    getDailyRisks(planId),
  )
  if (!parts.success) return parts
  const [director, risks, workers, cameras, days] = parts.data
  const [storedBegin, storedEnd] = [plan.beginTime, plan.endTime]
  Object.assign(plan, {
    ...(await documents),
    beginTime: shown(storedBegin),
    endTime: shown(storedEnd),
    declareGroupId: codeText(found.data.groupId),
    declareGroupName: codeText(found.data.groupPathName),
    signerTxt: codeText(found.data.signerName as CodeLike),
    riskIds: risks.map(risk => risk.riskId),
    personNameList: workers.map(({ personId, personName }) => ({ id: personId, name: personName })),
    cameras,
    dailyRisks: daysOf(plan, days, found.data.riskLevel),
  })
  const level = levelOf(plan.dailyRisks)
  return done({ plan: ownUnits(plan), begin: plan.beginTime, storedBegin, level, director })
}

interface StoredWorker {
  personId: string
  name: string
}
const memberOf = ({ personId, name }: StoredWorker) => ({ id: personId, name })

/** A new plan, of today, with what its template holds. */
export async function initTemplate({ templateData }: WorkPlanTemplate): Promise<Result<Loaded>> {
  const held = planOf(templateData)
  const [director, documents] = await Promise.all([getPersonData(held.directorId), documentsOf(templateData)])
  if (!director.success) return director
  const { beginTime, endTime, dailyRisks } = newPlan(Number(templateData.riskLevel) || 5)
  const plan = {
    ...held,
    ...documents,
    beginTime,
    endTime,
    dailyRisks,
    // The director's team may be another one by now.
    declareGroupId: '',
    signerTxt: codeText(templateData.signerName as CodeLike),
    riskIds: ((templateData.risks ?? []) as { riskId: string }[]).map(risk => risk.riskId),
    personNameList: ((templateData.workers ?? []) as StoredWorker[]).map(memberOf),
  }
  return done({ plan: ownUnits(plan), director: director.data })
}

/** A plan, or a change of one, that waits for a decision. */
export async function initExamine(commandId: string): Promise<Result<Loaded>> {
  const found = await getCommand('PLAN_PUBLISH', commandId)
  if (!found.success) return found
  const { command = {}, viewMap = {} } = found.data
  const plan = planOf({ ...viewMap, ...command })
  const [director, documents] = await Promise.all([getPersonData(plan.directorId), documentsOf(command)])
  if (!director.success) return director
  const [begin, end] = [shown(plan.beginTime), shown(plan.endTime)]
  Object.assign(plan, {
    ...documents,
    id: commandId,
    beginTime: begin,
    endTime: end,
    equipmentOwnerPathName: codeText(viewMap.equipmentOwnerPathName as CodeLike),
    equipmentOwnerId: codeText(viewMap.equipmentOwnerPath as CodeLike)
      .split('/')
      .at(-1),
    signerTxt: codeText(viewMap.signerName as CodeLike),
    riskIds: ((command.risks ?? []) as { riskId: string }[]).map(risk => risk.riskId),
    personNameList: ((command.workers ?? []) as StoredWorker[]).map(memberOf),
    dailyRisks: daysOf(plan, command.dailyRisks as Partial<StoredDay>[] | undefined, command.riskLevel),
    inspectors: ((command.inspectors ?? []) as Inspector[]).map(each => ({
      ...each,
      inspectDate: each.inspectDate.slice(0, 10),
    })),
  })
  const processInstanceId = codeText(found.data.processInstanceId as CodeLike)
  return done({ plan: ownUnits(plan), begin, processInstanceId, director: director.data })
}

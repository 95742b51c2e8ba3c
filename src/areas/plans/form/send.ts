import { post, withQuery } from '@/common/httpServiceZQ'
import { done, type Result } from '@/common/result'
import { uploadNew } from '@/common/util/uploads'
import {
  commitCommand,
  createCommand,
  getCommand,
  updatePlanPublishCommand,
  type Unanswered,
} from '@/common/commands'
import { publishCommand } from './command'
import type { Mode, PlanData } from './record'

const documents = [
  ['tmopId', 'PLAN_TMOC'],
  ['surveyRecordId', 'PLAN_RECON'],
] as const

/** The ids of the documents; new ones are uploaded first, each once however often the plan is sent. */
export async function withDocuments(
  plan: PlanData,
  command: Record<string, unknown>,
): Promise<Result<typeof command>> {
  const all = { ...command }
  for (const [member, kind] of documents) {
    if (!plan[member].length) continue
    const ids = await uploadNew(plan[member], kind, { plain: true })
    if (!ids.success) return ids
    all[member] = ids.data
  }
  return { success: true, data: all }
}

const defineKey = 'PLAN_PUBLISH'

async function publish(command: object, unanswered: Unanswered): Promise<Result<unknown>> {
  let { commandId } = unanswered
  if (commandId) {
    const known = await getCommand(defineKey, commandId)
    if (!known.success) return known
    const { processInstanceId, endTime } = known.data
    // What was approved meanwhile can't be changed any more.
    const updated = endTime ? done() : await updatePlanPublishCommand(commandId, command)
    if (updated.success && processInstanceId) unanswered.commandId = undefined
    if (!updated.success || processInstanceId) return updated
  } else {
    const created = await createCommand(defineKey, command)
    if (!created.success) return created
    commandId = created.data
  }
  const committed = await commitCommand(defineKey, commandId, { defineKey, commandId, _method: 'put' })
  unanswered.commandId = !committed.success && committed.why === 'unanswered' ? commandId : undefined
  return committed
}

export async function sendPlan(
  plan: PlanData,
  mode: Mode,
  loaded: { begin?: string; storedBegin?: string },
  unanswered: Unanswered,
): Promise<Result<unknown>> {
  const body = await withDocuments(plan, publishCommand(plan, mode, loaded))
  if (!body.success) return body
  if (mode === '0' || mode === '4') return publish(body.data, unanswered)
  if (mode === '1')
    return post(withQuery('/quv-pla/plans/planId', { planId: plan.id, _method: 'put' }), body.data)
  return updatePlanPublishCommand(plan.id, body.data)
}

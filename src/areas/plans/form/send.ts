import { codeText, type CodeLike } from '@/common/code'
import { post, withQuery } from '@/common/httpServiceZQ'
import { done, failed, says, type Result } from '@/common/result'
import { uploadNew } from '@/common/util/uploads'
import { toast } from '@/platform/ui'
import {
  commitCommand,
  createCommand,
  flatCommand,
  getCommand,
  updatePlanPublishCommand,
  type Command,
  type Unanswered,
} from '@/common/commands'
import { isApplied } from '@/common/workflowTasks'
import { publishCommand } from './command'
import { initEdit } from './load'
import type { Mode, PlanData } from './record'

export type Row = Record<string, unknown>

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

/** What has gone out of a plan, and under which id. */
export interface PlanNote extends Unanswered {
  body?: Row
  /** It waited for its auditor already when this went out. */
  changes?: boolean
}

async function publish(command: Row, note: PlanNote): Promise<Result<unknown>> {
  let { commandId } = note
  if (commandId) {
    const known = await getCommand(defineKey, commandId)
    if (!known.success) return known
    const { processInstanceId, endTime } = known.data
    note.changes = !!processInstanceId
    if (endTime) {
      if (holds(flatCommand(known.data), command)) return done()
      toast('计划已审核，修改的内容没有提交')
      return failed('refused', '')
    }
    const updated = await updatePlanPublishCommand(commandId, command)
    if (!updated.success || processInstanceId) return updated
  } else {
    const created = await createCommand(defineKey, command)
    if (!created.success) return created
    commandId = created.data
  }
  note.commandId = commandId
  const committed = await commitCommand(defineKey, commandId, { defineKey, commandId, _method: 'put' })
  // The next plan is another one.
  if (committed.success) note.commandId = undefined
  return committed
}

/** Lists are known by the ids in them. */
const told = (value: unknown): string => {
  if (!Array.isArray(value)) return codeText(value as CodeLike)
  const idOf = ({ personId, riskId, cameraId, effectiveTime, riskLevel }: Row) =>
    codeText((personId ?? riskId ?? cameraId ?? `${String(effectiveTime)} ${String(riskLevel)}`) as CodeLike)
  return value.map(each => (typeof each === 'object' ? idOf(each as Row) : String(each))).join()
}
/** Whether a record has what was sent. */
export const holds = (known: Row, sent: Row) =>
  Object.keys(sent).every(key => told(known[key]) === told(sent[key]))

/** Whether a published plan is as it was sent, or its change waits for an auditor. */
async function isChanged(planId: string, sent: Row): Promise<boolean | undefined> {
  const stored = await initEdit(planId)
  if (!stored.success) return says(stored, () => false)
  const { plan } = stored.data
  const known = await withDocuments(plan, publishCommand(plan, '1', stored.data))
  if (known.success && holds(known.data, sent)) return true
  return isApplied('PLAN_RISKLEVEL_CHANGES', record => holds(record, sent))
}

/** Whether the server has what was sent last. */
export async function isPlanSent(
  { id }: PlanData,
  mode: Mode,
  { commandId, body, changes }: PlanNote,
): Promise<boolean | undefined> {
  if (mode === '1') return !!body && isChanged(id, body)
  const hasBody = (found: Command) => !!body && holds(flatCommand(found), body)
  if (mode !== '0' && mode !== '4') return says(await getCommand(defineKey, id), hasBody)
  const isThere = (found: Command) => found.processInstanceId && (!changes || hasBody(found))
  return !!commandId && says(await getCommand(defineKey, commandId), isThere)
}

export async function sendPlan(
  plan: PlanData,
  mode: Mode,
  loaded: { begin?: string; storedBegin?: string },
  note: PlanNote,
): Promise<Result<unknown>> {
  const body = await withDocuments(plan, publishCommand(plan, mode, loaded))
  if (!body.success) return body
  note.body = body.data
  if (mode === '0' || mode === '4') return publish(body.data, note)
  if (mode === '1')
    return post(withQuery('/quv-pla/plans/planId', { planId: plan.id, _method: 'put' }), body.data)
  return updatePlanPublishCommand(plan.id, body.data)
}

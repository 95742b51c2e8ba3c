import { getCommand, starting, updatePlanPublishCommand } from '@/common/commands'
import { post, withQuery } from '@/common/httpServiceZQ'
import { listed, type Operation } from '@/common/operation'
import { done, failed, refusalIn, type Result } from '@/common/result'
import { uploadNew } from '@/common/util/uploads'
import { getApplications, type deciding } from '@/common/workflowTasks'
import { holds } from '@/composables/useSend'
import { publishCommand, shownTime } from './command'
import { initEdit, initExamine, type Loaded } from './load'
import { repairHours } from './presets'
import type { Mode, PlanData } from './record'

export type Row = Record<string, unknown>

const documents = [
  ['tmopId', 'PLAN_TMOC'],
  ['surveyRecordId', 'PLAN_RECON'],
] as const

/** The ids of the documents; new ones are uploaded first, each once however often the plan is sent. */
export async function withDocuments(plan: PlanData, command: Row): Promise<Result<Row>> {
  const all = { ...command }
  const among = documents.flatMap(([member]) => plan[member])
  for (const [member, kind] of documents) {
    if (!plan[member].length) continue
    const ids = await uploadNew(plan[member], kind, { plain: true, among })
    if (!ids.success) return ids
    all[member] = ids.data
  }
  return done(all)
}

// --- the roads of a plan to the server. Each is given what goes out of the form -----------------------------------------

const defineKey = 'PLAN_PUBLISH'
const bodyOf = (_: Row, commandId: string) => ({ defineKey, commandId, _method: 'put' })

/** A new plan, which waits for its auditor. */
export const planning = starting<Row>(defineKey, { bodyOf })
/** It begins when it is sent. */
export const repairing = starting<Row>(defineKey, {
  bodyOf,
  recordOf(body) {
    const { beginTime, endTime } = repairHours()
    return { ...body, beginTime: shownTime(beginTime), endTime: shownTime(endTime) }
  },
})

/** By these members two elements of a list are told apart: the form adds more for itself. */
const known: Record<string, string[]> = {
  dailyRisks: ['effectiveTime', 'riskLevel', 'proceduresIds'],
  inspectors: ['personId', 'inspectDate'],
  workers: ['personId'],
  cameras: ['cameraId'],
}
/** Whether a record has all that was sent. */
function hasAll(record: Row, sent: Row): boolean {
  const told = Object.entries(sent).map(([member, value]) => {
    const names = known[member]
    const only = (each: Row) => Object.fromEntries(names!.map(name => [name, each[name]]))
    return [member, names ? (value as Row[]).map(only) : value]
  })
  return holds(record, Object.fromEntries(told))
}
/** Whether a plan on the server has all that was sent: it is read as the form would read it. */
async function isStored(stored: Result<Loaded>, mode: Mode, sent: Row): Promise<Result<boolean>> {
  if (!stored.success) return stored
  const { plan } = stored.data
  const body = await withDocuments(plan, publishCommand(plan, mode, stored.data))
  return body.success ? done(hasAll(body.data, sent)) : body
}

/** A published plan is changed, or its change waits for an auditor. */
export const changing = (planId: string): Operation<Row> => ({
  send: body => post(withQuery('/quv-pla/plans/planId', { planId, _method: 'put' }), body),
  async traces(body) {
    const there = await isStored(await initEdit(planId), '1', body)
    if (!there.success) return there
    if (there.data) return done([planId])
    const kind = 'PLAN_RISKLEVEL_CHANGES'
    const own = await getApplications(1, 20, { [kind]: kind })
    return listed(
      own.success ? done(own.data.items) : own,
      ({ id }) => id,
      ({ auditType, data }) => auditType === '审核中' && hasAll(data, body),
    )
  },
})

/** A plan is changed that waits for its auditor. */
export const amending = (commandId: string, mode: Mode): Operation<Row> => ({
  async send(body) {
    const command = await getCommand(defineKey, commandId)
    if (!command.success) return command
    if (command.data.confirmTime) return failed('refused', '计划已审核，修改的内容没有提交')
    return updatePlanPublishCommand(commandId, body)
  },
  async traces(body) {
    const there = await isStored(await initExamine(commandId), mode, body)
    return there.success ? done(there.data ? [commandId] : []) : there
  },
})

/** It is changed and approved in one: neither counts without the other. */
export const approving = (change: Operation<Row>, decision: ReturnType<typeof deciding>): Operation<Row> => ({
  async send(body, learn) {
    const changed = refusalIn(await change.send(body, learn))
    if (!changed.success) {
      const there = await change.traces!(body, {})
      // Its answer can get lost, and a refusal can be meant for the second copy.
      if (!there.success || !there.data.length) return changed
    }
    const decided = decision.build()
    return decided.success ? decision.send(decided.data) : decided
  },
  async traces(body, trail) {
    const there = await change.traces!(body, trail)
    return there.success && there.data.length ? decision.traces() : there
  },
})

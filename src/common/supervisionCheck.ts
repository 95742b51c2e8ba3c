import { get, withQuery } from './httpServiceZQ'
import { done, failed, type Result } from './result'
import { ask, toast } from '@/platform/ui'

/** Whether a leader's visit to this day of a plan may still be recorded; the refusal tells why not. */
export async function checkPlan(planId?: string, supervisionDate?: string): Promise<Result> {
  const path = withQuery('/quv-pla/supervisionCommand/checkPlan/planId', { planId, supervisionDate })
  const reply = await get<{ result?: boolean; message?: string }>(path)
  if (!reply.success) return reply
  return reply.data?.result ? done() : failed('refused', reply.data?.message ?? '该作业不能督导')
}

/** After a refusal: the record that the plan made can go. True when it is deleted. */
export async function offerDeletion(message: string, recordId?: string): Promise<boolean> {
  if (!recordId || !(await ask({ content: `${message},是否删除领导检查记录？` }))) return false
  const reply = await get(
    withQuery('/quv-pla/supervisionCommand/deleteSupervisionRecord/id', { id: recordId }),
  )
  if (reply.success) toast('删除成功')
  return reply.success
}

import { getPlanState, getPlanWorkers } from '@/common/businessServiceZQ/queries'
import { codeText, same, type CodeLike } from '@/common/code'
import type { DailyPlan, Plan } from '@/common/records'
import { levelNamed } from './kinds'
import type { InspectionForm } from './record'

/** Work that was open when the inspector signed in counts as open, though it is over by now. */
function stateAt(signInTime: string, { state, startTime, completeTime }: DailyPlan) {
  const wasOpen = !!startTime && !!completeTime && startTime <= signInTime && signInTime < completeTime
  return state === 'COMPLETED' && wasOpen ? 'FINISHED' : state
}

/** The inspected day tells where, what and whom. What the inspector wrote over it stays when it is read again. */
export function takePlan(form: InspectionForm, plan: Plan): void {
  const { groupPathName, groupName, groupId, groupPath } = plan
  const { id, riskLevel, beginTime, endTime, directorName } = plan
  const state = stateAt(form.signInTime, plan)
  const isKnown = same(id, form.plan.id)
  form.plan = { id, groupId, riskLevel, beginTime, endTime, directorName, state }
  if (isKnown && !form.isAssigned) return
  // A plan without a team leaves the unit to the inspector.
  if (groupId || id !== form.planId)
    Object.assign(form, {
      coverGroupName: groupPathName || groupName || '',
      coverGroupId: groupId ?? '',
      coveGroupPath: codeText(groupPath as CodeLike),
    })
  Object.assign(form, {
    planId: id,
    speciality: codeText(plan.speciality),
    content: plan.content ?? '',
    location: plan.location ?? '',
  })
  if (isKnown) return
  form.workers = undefined
  form.showsLevel = same(plan.dataSource as CodeLike, 'ZYLEXTWO') && form.type === 'BY_SELF'
  if (form.showsLevel && same(plan.constructionUnitId as CodeLike, form.personUnitId))
    form.inspectionLevel = levelNamed('施工') ?? form.inspectionLevel
}

/** False when the server did not tell what is inspected. */
export async function loadPlan(form: InspectionForm): Promise<boolean> {
  const { planId } = form
  if (!planId) return true
  const [reply, workers] = await Promise.all([getPlanState(planId), getPlanWorkers(planId)])
  // Meanwhile the inspector has chosen another day.
  if (planId !== form.planId) return true
  if (reply.success) takePlan(form, reply.data)
  if (workers.success)
    form.workers = workers.data.map(({ personId, personName }) => ({ personId, personName }))
  return reply.success
}

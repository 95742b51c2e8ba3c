import { codeText, same, type CodeLike } from '@/common/code'
import { post } from '@/common/httpServiceZQ'
import { uniqueArrByKey } from '@/common/public/lists'
import { done, says, together, type Result } from '@/common/result'
import { getApplications, getTodoList } from '@/common/workflowTasks'
import { getMembers } from './stored'

// Who works already changes teams at once. Everybody else is admitted first, and no member until then.

/** Somebody who waits to be admitted. */
export interface Joining {
  personId: string
  personName: string
}

const admission = 'OUT_WORKER_PERMIT'
/** The server tells of those whom the user has added, and of those about whom he decides. */
export async function getJoining(teamId: string): Promise<Result<Joining[]>> {
  const reply = await together(
    getApplications(1, 100, { [admission]: admission }),
    getTodoList({ processDefineKey: admission, page: 1, size: 100 }),
  )
  if (!reply.success) return reply
  const [applied, tasks] = reply.data
  const open = [...applied.items.filter(({ auditType }) => auditType === '审核中'), ...tasks.items]
  const joining = open
    .filter(({ data }) => same(data.teamId as CodeLike, teamId))
    .map(({ data }) => ({
      personId: codeText(data.personId as CodeLike),
      personName: codeText((data.personName ?? data.name) as CodeLike),
    }))
  return done(uniqueArrByKey(joining, 'personId'))
}

/** An action that adds persons to a team. */
export const joiningTeam = (
  teamId: string,
  items: { personId: string; [member: string]: unknown }[],
  more: { byLeader: boolean; groupId?: string },
) => ({
  send: () => post('/quv-otp/team_workers/_batch', { teamId, ...more, items }),
  isDone: async () =>
    says(await together(getMembers(teamId), getJoining(teamId)), ([members, joining]) => {
      const there = [...members.map(({ person }) => person?.id), ...joining.map(each => each.personId)]
      return items.every(({ personId }) => there.some(id => same(id, personId)))
    }),
})

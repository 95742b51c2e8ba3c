import { codeText, same, type CodeLike } from '@/common/code'
import { post } from '@/common/httpServiceZQ'
import { valued, type Operation } from '@/common/operation'
import { uniqueArrByKey } from '@/common/public/lists'
import { done, together, type Result } from '@/common/result'
import { getApplications, getTodoList } from '@/common/workflowTasks'
import { getMembers } from './stored'

// Who works already changes teams at once. Everybody else is admitted first, and no member until then.

/** Somebody who waits to be admitted. */
export interface Joining {
  personId: string
  personName: string
  job?: string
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
      job: codeText(data.job as CodeLike),
    }))
  return done(uniqueArrByKey(joining, 'personId'))
}

interface Entry {
  teamId: string
  items: { personId: string; job?: string; [member: string]: unknown }[]
  byLeader: boolean
  groupId?: string
}
/** Persons come to a team. A colleague may have brought them in, but not with another job or into another group. */
export const entering: Operation<Entry> = {
  send: entry => post('/quv-otp/team_workers/_batch', { ...entry }),
  before: () => [],
  traces: async ({ teamId, items, groupId }) =>
    valued(await together(getMembers(teamId), getJoining(teamId)), ([members, joining]) =>
      items.every(({ personId, job }) => {
        const isMeant = (known: CodeLike, sent: CodeLike) => sent === undefined || same(known, sent)
        const isMember = members.some(
          ({ person, worker }) =>
            same(person?.id, personId) && isMeant(worker.job, job) && isMeant(worker.groupId, groupId),
        )
        // Not every application tells the job.
        const waits = (each: Joining) =>
          same(each.personId, personId) && (!each.job || isMeant(each.job, job))
        return isMember || joining.some(waits)
      }),
    ),
}

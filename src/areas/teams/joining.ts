import { codeText, same, type CodeLike } from '@/common/code'
import { post } from '@/common/httpServiceZQ'
import { valued, type Operation } from '@/common/operation'
import { uniqueArrByKey } from '@/common/public/lists'
import { done, together, type Result } from '@/common/result'
import { getApplications, getTodoList } from '@/common/workflowTasks'
import { getAllRows } from '@/composables/getRows'
import { getMembers } from './stored'

// Who works already changes teams at once. Everybody else is admitted first, and no member until then.

/** Somebody who waits to be admitted. */
export interface Joining {
  personId: string
  personName: string
  job?: string
  groupId?: string
}

const admission = 'OUT_WORKER_PERMIT'
/** The server tells of those whom the user has added, and of those about whom he decides. */
async function getAdmissions(teamId: string): Promise<Result<Joining[]>> {
  const most = { size: 100, pages: 10 }
  const reply = await together(
    getAllRows(async ({ page, size }) => {
      const applied = await getApplications(page, size, { [admission]: admission }, [admission])
      return applied.success ? done({ rows: applied.data.items, last: applied.data.last }) : applied
    }, most),
    getAllRows(async ({ page, size }) => {
      const tasks = await getTodoList({ processDefineKey: admission, page, size })
      return tasks.success ? done({ rows: tasks.data.items, total: tasks.data.total }) : tasks
    }, most),
  )
  if (!reply.success) return reply
  const [applied, tasks] = reply.data
  const open = [...applied.filter(({ auditType }) => auditType === '审核中'), ...tasks]
  return done(
    open
      .filter(({ data }) => same(data.teamId as CodeLike, teamId))
      .map(({ data }) => ({
        personId: codeText(data.personId as CodeLike),
        personName: codeText((data.personName ?? data.name) as CodeLike),
        job: codeText(data.job as CodeLike),
        groupId: codeText(data.groupId as CodeLike),
      })),
  )
}
export async function getJoining(teamId: string): Promise<Result<Joining[]>> {
  const admissions = await getAdmissions(teamId)
  return admissions.success ? done(uniqueArrByKey(admissions.data, 'personId')) : admissions
}

interface Entry {
  teamId: string
  items: { personId: string; job?: string; [member: string]: unknown }[]
  byLeader: boolean
  groupId?: string
}
const untold = 'not told'
/** Persons come to a team. A colleague may have brought them in, but not with another job or into another group. */
export const entering: Operation<Entry> = {
  send: entry => post('/quv-otp/team_workers/_batch', { ...entry }),
  before: () => [],
  traces: async ({ teamId, items, groupId }) =>
    valued(await together(getMembers(teamId), getAdmissions(teamId)), ([members, joining]) => {
      const workers = members.map(({ person, worker }) => ({ ...worker, personId: person?.id }))
      type Told = Partial<Omit<Joining, 'personName'>>
      type Agrees = (told: CodeLike, sent: CodeLike) => unknown
      const isAmong = (all: Told[], { personId, job }: Entry['items'][number], agrees: Agrees) =>
        all.some(
          told =>
            same(told.personId, personId) &&
            (job === undefined || agrees(told.job, job)) &&
            (groupId === undefined || agrees(told.groupId, groupId)),
        )
      const areIn = (agrees: Agrees) =>
        items.every(item => isAmong(workers, item, same) || isAmong(joining, item, agrees))
      if (areIn(same)) return 'whole'
      return areIn((told, sent) => !told || same(told, sent)) && untold
    }),
  // Not every application tells the job and the group: it may have been made without them.
  tellsLess: (_, found) => found.includes(untold),
}

import { same } from '@/common/code'
import type { StoredGroup, StoredMember } from './stored'
import type { Team } from './team'

const jobs = ['SKILLED_WORKER', 'ANCILLARY_OFFICER', 'SAFETY_OFFICER', 'MATERIAL_HANDLER'] as const

/** How many people of which role a group has. */
export type GroupCard = { name: string; leader: string; count: number } & Record<
  (typeof jobs)[number],
  number
>

interface Worker {
  job?: string
}
const cardOf = (name: string, workers: Worker[], leader = ''): GroupCard => ({
  name,
  leader,
  count: workers.length,
  ...(Object.fromEntries(
    jobs.map(job => [job, workers.filter(worker => worker.job === job).length]),
  ) as Record<(typeof jobs)[number], number>),
})
const others = '不存在班组人员'

export const groupCards = {
  ofTeam(groups: StoredGroup[], members: StoredMember[]): GroupCard[] {
    const workersOf = (isMeant: (groupId?: string) => boolean) =>
      members.filter(({ worker }) => isMeant(worker.groupId))
    return [
      ...groups.map(({ id, name }) => {
        const own = workersOf(groupId => same(groupId, id))
        const led = own.find(({ worker }) => worker.manager)
        return cardOf(
          name,
          own.map(({ worker }) => worker),
          led?.team?.leaderName,
        )
      }),
      cardOf(
        others,
        workersOf(groupId => !groupId).map(({ worker }) => worker),
      ),
    ]
  },
  /** Groups that don't exist yet bring their people along. */
  ofApplication({ groups = [], workers = [] }: Partial<Team>): GroupCard[] {
    const grouped = groups.flatMap(group => group.children ?? []).map(({ personId }) => personId)
    return [
      ...groups.map(({ name, children = [] }) =>
        cardOf(name, children, children.find(member => member.monitor)?.personName),
      ),
      cardOf(
        others,
        workers.filter(({ personId }) => !grouped.includes(personId)),
      ),
    ]
  },
}

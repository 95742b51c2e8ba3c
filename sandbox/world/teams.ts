import type { World } from '.'
import { workerPower, type Person } from './people'
import type { Row } from './workflow'

const outside: [name: string, companyId: string, companyName: string, leader: string, pool: string][] = [
  ['恒立电力施工一队', 'K1', '恒立电力工程公司', 'outside', 'WORKING'],
  ['宏远电力施工二队', 'K2', '宏远电力建设公司', 'crew1', 'FREELY'],
]
/** Teams of outside companies. The second has no groups. */
export const outsideTeamsOf = (world: World): Row[] =>
  world.part('outsideTeams', () =>
    outside.map(([name, companyId, companyName, account, pool], at) => {
      const leader = world.people.find(person => person.account === account)
      const id = `T${String(at + 1).padStart(31, '0')}`
      const groups = at ? [] : ['杆塔班', '电缆班']
      return {
        id,
        name,
        shortName: name.slice(0, 2),
        companyId,
        companyName,
        character: 'PROFESSIONAL',
        specialities: ['03'],
        pool,
        leaderId: leader?.id,
        leaderName: leader?.name,
        groups: groups.map((group, number) => ({ id: `G${number + 1}`, name: group, teamId: id })),
      }
    }),
  )

/** From now on the person works in this team. */
export function enter(person: Person, team: Row, membership: Row = {}): void {
  const { id, name, companyId, companyName } = team as Record<string, string>
  Object.assign(person, {
    pool: 'WORKING',
    power: workerPower,
    team: { id, name, companyId, companyName },
    membership,
  })
}

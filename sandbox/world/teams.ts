import type { World } from '.'
import type { Row } from './workflow'

const outside: [name: string, companyId: string, companyName: string, leader: string, pool: string][] = [
  ['恒立电力施工一队', 'K1', '恒立电力工程公司', 'outside', 'WORKING'],
  ['宏远电力施工二队', 'K2', '宏远电力建设公司', 'crew1', 'FREELY'],
]
/** Teams of outside companies. */
export const outsideTeamsOf = (world: World): Row[] =>
  world.part('outsideTeams', () =>
    outside.map(([name, companyId, companyName, account, pool], at) => {
      const leader = world.people.find(person => person.account === account)
      return {
        id: `T${String(at + 1).padStart(31, '0')}`,
        name,
        shortName: name.slice(0, 2),
        companyId,
        companyName,
        character: 'PROFESSIONAL',
        specialities: ['03'],
        pool,
        leaderId: leader?.id,
        leaderName: leader?.name,
      }
    }),
  )

import type { World } from '.'
import { addDictionaries } from './dictionaries'
import { workerPower, type Person } from './people'
import type { Row } from './workflow'

addDictionaries('person', {
  TeamWorkerProjectJob: 'PROJECT_MANAGER 项目经理;PROJECT_SAFETY 项目安全员',
  TeamWorkerNotProjectJob: 'SKILLED_WORKER 技术工人;ANCILLARY_OFFICER 辅助人员',
  TeamCheckItem: 'CONTRACT_EXPIRED 合同过期;NO_WORKERS 没有工作人员',
  CertificateType: 'ELECTRICIAN_HIGH 高压电工;ELECTRICIAN_LOW 低压电工;HEIGHT 登高作业',
})
/** Only a safety department that a forbidden team works for can release it. */
const outside = [
  ['恒立电力施工一队', 'K1', '恒立电力工程公司', 'outside', 'WORKING', '配电运检部'],
  ['宏远电力施工二队', 'K2', '宏远电力建设公司', 'crew1', 'FREELY', '配电运检部'],
  ['恒立电力施工三队', 'K1', '恒立电力工程公司', 'outside', 'FORBIDDEN', '安全监察部'],
] as const

/** For whom a team works, in words. */
export function placesOf(world: World, { ownerOrganizationId, subOrganizationId }: Row): Row {
  const placeOf = (id: unknown) => world.organisations.find(each => each.id === id)
  const owner = placeOf(ownerOrganizationId)
  return {
    ownerOrganizationPathName: owner?.pathName,
    organizationPathName: owner?.pathName,
    organizationPath: owner?.path,
    subOrganizationPathName: placeOf(subOrganizationId)?.pathName,
  }
}

/** Teams of outside companies. Only the first has groups. */
export const outsideTeamsOf = (world: World): Row[] =>
  world.part('outsideTeams', () =>
    outside.map(([name, companyId, companyName, account, pool, department], at) => {
      const leader = world.people.find(person => person.account === account)
      const id = `T${String(at + 1).padStart(31, '0')}`
      const groups = at ? [] : ['杆塔班', '电缆班']
      const owner = world.organisations.find(each => each.pathName.endsWith(`云溪供电公司/${department}`))
      return {
        id,
        name,
        shortName: name.slice(0, 2),
        companyId,
        companyName,
        character: 'CONTRACT',
        specialities: ['03'],
        pool,
        leaderId: leader?.id,
        leaderName: leader?.name,
        leaderAttachmentId: `a8${'0'.repeat(30)}`,
        supervisionCompanyId: 'J1',
        supervisionCompanyName: '正信工程监理公司',
        ownerOrganizationId: owner?.id,
        ...placesOf(world, { ownerOrganizationId: owner?.id }),
        contracts: [
          {
            name: '中标合同 2026-01-01',
            beginDate: '2026-01-01',
            endDate: '2028-12-31',
            attachmentId: `a8${'0'.repeat(29)}1`,
          },
        ],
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

/** The organisation that a plan counts for: an outside team works for its owner. */
export const workplaceOf = (world: World, { groupPath, groupId }: Row): string =>
  String(groupPath ?? outsideTeamsOf(world).find(each => each.id === groupId)?.organizationPath ?? '')

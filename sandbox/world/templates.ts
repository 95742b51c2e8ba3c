import type { World } from '.'
import { byAccount, newId, type Row } from './workflow'

/** A plan's form as a team keeps it for the next time. */
export interface Template extends Row {
  id: string
  organizationId: string
  templateData: Row
}

export const templatesOf = (world: World): Template[] =>
  world.part('templates', () => {
    const [director, member] = ['director', 'member'].map(account => byAccount(world, account))
    const group = director!.organisation!
    const shared = {
      directorId: director!.id,
      directorName: director!.name,
      declareGroupId: group.id,
      speciality: '03',
      workType: '0301',
      voltage: '08',
      electricMode: 'NON_ELECTRICITY_RELATED',
      gridRiskLevel: '09',
      workers: [{ id: member!.id, personId: member!.id, name: member!.name }],
      creatorId: director!.id,
    }
    const kinds: Row[] = [
      {
        content: '台区设备季度巡视',
        location: '云溪镇河口村 1 至 3 号台区',
        workCharacter: '02',
        riskLevel: 5,
      },
      {
        content: '更换台区漏电保护器',
        location: '云溪镇新城小区配电室',
        workCharacter: '03',
        riskLevel: 4,
      },
    ]
    return kinds.map(kind => ({
      id: newId('M'),
      organizationId: group.id,
      enable: true,
      templateData: { ...shared, ...kind },
    }))
  })

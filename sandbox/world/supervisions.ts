import type { World } from '.'
import { byAccount, type Row } from './workflow'

/** A leader who may visit sites and teams. */
interface Cadre extends Row {
  id: string
  personId: string
  name: string
  /** Ids of the own organisation, from the province down. */
  path: string
}

const sketches = [
  ['leader', '分管生产副总经理', '1', '01;02'],
  ['auditor', '配电运检部主任', '2', '01'],
  ['supervisor', '安全监察部主任', '2', '01;04'],
] as const

export const cadresOf = (world: World): Cadre[] =>
  world.part('cadres', () =>
    sketches.map(([account, job, position, work], at) => {
      const { id, name, sex, organisation } = byAccount(world, account)
      return {
        id: `A4${String(at + 1).padStart(30, '0')}`,
        personId: id,
        name,
        sex,
        status: '1',
        path: organisation!.path,
        personOrganizationPathName: organisation!.pathName,
        job,
        position,
        work,
      }
    }),
  )

import { codeText, same, type CodeLike } from '@/common/code'
import { post } from '@/common/httpServiceZQ'
import { valued, type Operation } from '@/common/operation'
import { getOne, isMain, partOf, type Person, type Row } from '../person'
import { isUnable } from '../pool'
import type { ArchiveSection } from './sections'

const getCompanyOf = getOne(partOf('company_workers/_current'))

/** Somebody works for another company from now on. Of the present one only the name is known. */
export const moving = (personId: string): Operation<{ id: string; name: string }> => ({
  send: ({ id: companyId }) => post('/quv-otp/company_workers', { personId, companyId }),
  before: () => [],
  traces: async ({ name }) =>
    valued(await getCompanyOf(personId), ([now]) => !!now && same(now.companyName as CodeLike, name)),
})

/** For whom an outside person works: the company of a service person, the team of everybody else. */
const company: ArchiveSection = {
  title: '所属承包商',
  icon: 'cbszr',
  load: getCompanyOf,
  fields: [{ label: '承包商名称', key: 'companyName' }],
}
const teamOf = (openTeams?: () => unknown): ArchiveSection => ({
  title: '工作队伍',
  icon: 'dwcx',
  load: getOne('/quv-otp/extra/persons/personId/team_workers/_current'),
  fields: [
    { label: '社会承包商', key: 'team.companyName' },
    { label: '所属队伍', key: 'team.name', tap: openTeams },
    { label: '所属班组', key: 'worker.groupName' },
    { label: '入场时间', key: 'worker.entryDate' },
    { label: '职务', key: 'worker.job', dict: 'TeamWorkerJob' },
    { label: '管理人员', value: row => ((row.worker as Row | undefined)?.manager === true ? '是' : '否') },
  ],
})
export const isServing = ({ discriminator }: Person): boolean => discriminator === 'SERVICE_PERSON'
/** Somebody's own team leads on to its groups and figures. */
export const membershipSection = (person: Person, openTeams?: () => unknown): ArchiveSection | undefined =>
  isMain(person) ? undefined : isServing(person) ? company : teamOf(openTeams)

/** The company or team may itself be kept from working. */
export const isHeldBack = (person: Person, membership: Row | undefined): boolean =>
  !!membership &&
  isUnable(
    person,
    codeText((isServing(person) ? membership.state : (membership.team as Row | undefined)?.pool) as CodeLike),
  )

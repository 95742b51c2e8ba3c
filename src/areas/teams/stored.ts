import type { Company } from '@/areas/contractors/companies'
import { codeText, same, type CodeLike } from '@/common/code'
import { getCommand } from '@/common/commands'
import { get, post, withQuery } from '@/common/httpServiceZQ'
import { valued, type Operation } from '@/common/operation'
import { done, foundOf, listOf, together, type Result } from '@/common/result'
import { isSame } from '@/composables/changes'
import { baseOf, changesOf, newTeam, photosOf, teamOf, type TeamForm } from './form'
import { noGroup, type Team, type TeamContract, type TeamMember } from './team'

/** A team as the server has it. */
export interface StoredTeam extends Record<string, unknown> {
  id: string
  name?: string
  character?: string
  specialities?: string[]
  leaderName?: string
  companyId?: string
  companyName?: string
  /** The company exists as an application only, and `companyId` is that of the application. */
  useCompanyCommandId?: boolean
  ownerOrganizationId?: string
  ownerOrganizationPathName?: string
  organizationPathName?: string
  subOrganizationPathName?: string
  supervisionCompanyName?: string
  leaderAttachmentId?: string
  /** The process by which it was admitted. */
  permitKey?: string
  isProject?: boolean
}
export interface StoredContract {
  name: string
  beginDate: string
  endDate: string
  valid?: boolean
  /** Several are joined by ",". */
  attachmentId?: string
}
export interface StoredGroup {
  id: string
  name: string
  project?: boolean
}
export interface StoredMember {
  person?: { id: string; name?: string; discriminator?: string }
  worker: { id?: string; groupId?: string; job?: string; manager?: boolean; groupsProject?: boolean }
  team?: { leaderName?: string }
  credentialTypes?: string[]
}

const of = (path: string, teamId: string) => withQuery(path, { teamId })
const listOfTeam =
  <R>(path: string) =>
  async (teamId: string): Promise<Result<R[]>> =>
    listOf(await get<R[] | undefined>(of(path, teamId), {}, { loading: true }))

export const getTeam = async (teamId: string): Promise<Result<StoredTeam>> =>
  foundOf(await get<StoredTeam | undefined>(of('/quv-otp/teams/teamId', teamId), {}, { loading: true }))
export const getContracts = listOfTeam<StoredContract>('/quv-otp/teams/teamId/contracts')
export const getGroups = listOfTeam<StoredGroup>('/quv-otp/teams/teamId/groups')
export const getMembers = listOfTeam<StoredMember>('/quv-otp/extra/teams/teamId/team_worker_persons')

/** A team at work has won more contracts: their papers tell them apart. */
export const addingContracts = (teamId: string): Operation<TeamContract[]> => ({
  send: contracts =>
    post(withQuery('/quv-otp/teams/teamId/materials', { teamId, _method: 'put' }), { contracts }),
  before: () => [],
  traces: async contracts =>
    valued(await getContracts(teamId), all => {
      const papers = all.flatMap(({ attachmentId = '' }) => attachmentId.split(','))
      return contracts.every(({ attachmentIds }) => attachmentIds.every(id => papers.includes(id)))
    }),
  makes: true,
})

/** The unit above a department, whose short name the teams bear. */
export async function unitNameOf(organizationId: string): Promise<Result<string>> {
  const path = withQuery('/quv-otp/organizations/organizationId/_parent', {
    organizationId,
    classification: 'UNIT',
  })
  const unit = foundOf(await get<{ shortName?: string } | undefined>(path, {}, { loading: true }))
  return unit.success ? done(unit.data.shortName ?? '') : unit
}

/** Without it the team keeps the name that it has. */
async function companyNameOf({ companyId, useCompanyCommandId }: StoredTeam): Promise<Result<string>> {
  if (!companyId) return done('')
  if (useCompanyCommandId) {
    const application = await getCommand('OUT_COMPANY_PERMIT', companyId)
    return done(application.success ? codeText(application.data.command?.shortName as CodeLike) : '')
  }
  const path = withQuery('/quv-otp/companies/companyId', { companyId })
  const company = await get<Company | undefined>(path, {}, { quiet: true })
  return done((company.success && company.data?.shortName) || '')
}

export const membersIn = (members: StoredMember[], groupOf: (groupId?: string) => number): TeamMember[] =>
  members.map(({ person, worker }) => ({
    personId: person?.id ?? '',
    personName: person?.name ?? '',
    job: worker.job ?? '',
    groupIndex: groupOf(worker.groupId),
    manager: worker.manager,
    monitor: '',
    groupsProject: worker.groupsProject ?? '',
    discriminator: person?.discriminator ?? '',
    workerId: worker.id,
  }))

/** All of a team that is at work, to be changed or admitted again. Without any part of it the form doesn't open. */
export async function storedTeam(teamId: string): Promise<Result<TeamForm>> {
  const reply = await together(getTeam(teamId), getContracts(teamId), getGroups(teamId), getMembers(teamId))
  if (!reply.success) return reply
  const [team, contracts, groups, members] = reply.data
  const owner = team.ownerOrganizationId
  const names = await together(companyNameOf(team), owner ? unitNameOf(owner) : Promise.resolve(done('')))
  if (!names.success) return names
  const [csbShortName, shortName] = names.data
  return done({
    ...newTeam({
      ...baseOf(team),
      supervisionName: team.supervisionCompanyName,
      ownerName: team.ownerOrganizationPathName,
      subOrganizationName: team.subOrganizationPathName,
      csbShortName,
      shortName,
    }),
    character: team.character ?? '',
    specialities: (team.specialities ?? []).join(),
    isProject: !!team.isProject,
    letter: photosOf((team.leaderAttachmentId ?? '').split(',')),
    contracts: contracts.map(({ name, beginDate, endDate, attachmentId = '' }) => ({
      name,
      beginDate,
      endDate,
      photos: photosOf(attachmentId.split(',')),
    })),
    groups: groups.map(({ name, project }, groupIndex) => ({ name, groupIndex, project: !!project })),
    members: membersIn(members, groupId => {
      const at = groups.findIndex(group => !!groupId && same(group.id, groupId))
      return at < 0 ? noGroup : at
    }),
    old: team,
  })
}

/** What can be changed of a team at work. Contracts are known by what they say, in any order. */
const changed = (team: Team) => {
  const { contracts, ...rest } = changesOf(team)
  return { ...rest, contracts: (contracts as TeamContract[]).map(each => JSON.stringify(each)).sort() }
}
export const changing = (teamId: string): Operation<Team> => ({
  send: team => post(withQuery('/quv-otp/teams/teamId', { teamId, _method: 'put' }), changesOf(team)),
  before: () => [],
  async traces(team) {
    const stored = await storedTeam(teamId)
    const now = stored.success ? await teamOf(stored.data, 'edit') : stored
    return valued(now, known => isSame(changed(known), changed(team)))
  },
})

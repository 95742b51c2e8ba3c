import type { CodeLike } from '@/common/code'
import { partOf } from '@/composables/useDraft'
import type { PageHandle } from '@/platform/pages'

/** A winning-bid contract: on its strength a team is admitted. */
export interface TeamContract {
  name: string
  /** yyyy-MM-dd */
  beginDate: string
  endDate: string
  attachmentIds: string[]
}

/** Of whom no group has taken care. */
export const noGroup = -1

export interface TeamMember {
  personId: string
  personName: string
  /** A code of the roles that the team has; empty without one. */
  job: string
  /** The `groupIndex` of the own group, or `noGroup`. */
  groupIndex: number
  /** Leads the group. */
  monitor?: boolean | ''
  /** As it is stored; "false" for somebody new. */
  manager?: CodeLike
  /** Belongs to a project department. */
  groupsProject?: boolean | ''
  discriminator?: string
  /** The membership of somebody whom the stored team has. */
  workerId?: string
}

export interface TeamGroup {
  name: string
  groupIndex: number
  /** The project department's own group. */
  project: boolean
  children: TeamMember[]
}

/** What the form shows beside the record's ids, kept so that the team can be opened again. */
export interface TeamBase {
  supervisionCompanyId: string
  supervisionName: string
  ownerOrganizationId: string
  ownerName: string
  /** Of the unit above the owner. */
  shortName: string
  subOrganizationId: string
  subOrganizationName: string
  companyId: string
  companyName: string
  /** Of the contractor. */
  csbShortName: string
  leaderId: string
  leaderName: string
}

/** An outside work team as it is sent into admission. */
export interface Team extends Pick<
  TeamBase,
  | 'supervisionCompanyId'
  | 'ownerOrganizationId'
  | 'shortName'
  | 'leaderId'
  | 'leaderName'
  | 'companyId'
  | 'subOrganizationId'
> {
  character: string
  specialities: string[]
  name: string
  /** The contractor's short name, or that of the team. */
  jcName: string
  contracts: TeamContract[]
  groups: TeamGroup[]
  /** Ids of the letter of authorisation, joined by ",". */
  leaderAttachmentId: string
  /** Everybody once: those of the groups, then those without one. */
  workers: TeamMember[]
  /** `companyId` names the application of a company that does not exist yet. */
  useCompanyCommandId: boolean
  /** A project that renews the distribution network. */
  isProject: boolean
  projectName: string
  /** The team that this one replaces. */
  originalId?: string
  form: TeamBase & {
    personnel: TeamMember[]
    imageList: string[]
    isProject: boolean
    projectName: string
    /** Where the team stands in the list of its company; empty for a new one. */
    perIndex: string
    [member: string]: unknown
  }
}

/** Names are made of the contractor's, the owner's and the leader's. */
export function teamNames({
  csbShortName,
  shortName,
  leaderName,
}: Pick<TeamBase, 'csbShortName' | 'shortName' | 'leaderName'>) {
  const base = `${csbShortName}${shortName}`
  return { name: `${base}${leaderName}队`, projectName: `${base}项目部`, projectGroup: `${base}本部` }
}

/** The same team after its company has got another short name. */
export function renamedTeam(team: Team, csbShortName: string): Team {
  const { name, projectName, projectGroup } = teamNames({ ...team.form, csbShortName })
  const project = { projectName: team.isProject ? projectName : team.projectName }
  return {
    ...team,
    ...project,
    name,
    jcName: csbShortName,
    groups: team.groups.map(group => (group.project ? { ...group, name: projectGroup } : group)),
    form: { ...team.form, ...project, csbShortName },
  }
}

/** What is begun on a team of a company that is being registered. Nobody leads two of them for the same owner. */
export const draftOfTeam = (draft: string, team?: Pick<Team, 'leaderId' | 'ownerOrganizationId'>) =>
  partOf(draft, `team ${team ? `${team.leaderId} ${team.ownerOrganizationId}` : ''}`)

/** A team of a company that is being registered: a new one, or one of its list. Nothing when the page was left. */
export async function putTogetherTeam(
  page: PageHandle,
  asked: {
    company: { shortName: string }
    /** The name of the registration's draft: what is begun here is kept, and given up, with it. */
    draft: string
    team?: Team
    index?: number
  },
): Promise<Team | undefined> {
  const { team, index } = asked
  return page.open<Team>('pages/comm/ranksEstablish', {
    type: 1,
    contractorData: { shortName: asked.company.shortName },
    param: team,
    index,
    draft: draftOfTeam(asked.draft, team),
  })
}

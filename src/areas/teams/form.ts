import type { MemberChanges, PersonSelectItem } from '@/areas/people/members'
import { dictionary } from '@/common/businessServiceZQ/dictionary'
import { codeText, type CodeLike } from '@/common/code'
import { mediaTypes, type MediaItem } from '@/common/media'
import { done, type Result } from '@/common/result'
import { uploadNew } from '@/common/util/uploads'
import { partOf } from '@/composables/useDraft'
import {
  noGroup,
  teamNames,
  type Team,
  type TeamBase,
  type TeamContract,
  type TeamGroup,
  type TeamMember,
} from './team'

/** A contract on the form, with its pictures. */
export interface Contract {
  name: string
  beginDate: string
  endDate: string
  photos: MediaItem[]
}

export type Group = Omit<TeamGroup, 'children'>

export interface TeamForm extends TeamBase {
  character: string
  /** Joined by ",". */
  specialities: string
  isProject: boolean
  letter: MediaItem[]
  contracts: Contract[]
  groups: Group[]
  /** Everybody once; each tells his group. */
  members: TeamMember[]
  /** The record of the team that is changed or replaced. */
  old: { id?: string; name?: string } & Record<string, unknown>
}

/** What a form is opened for: a team of its own, one of a company that registers, one that is admitted again, a change. */
export type Mode = 'new' | 'company' | 'again' | 'edit'

const bases =
  'supervisionCompanyId supervisionName ownerOrganizationId ownerName shortName subOrganizationId subOrganizationName companyId companyName csbShortName leaderId leaderName'.split(
    ' ',
  ) as (keyof TeamBase)[]
export const baseOf = (record: object): TeamBase =>
  Object.fromEntries(
    bases.map(name => [name, codeText((record as Record<string, CodeLike>)[name])]),
  ) as unknown as TeamBase

export const newTeam = (base: Partial<TeamBase> = {}): TeamForm => ({
  ...baseOf(base),
  character: '',
  specialities: '',
  isProject: false,
  letter: [],
  contracts: [],
  groups: [],
  members: [],
  old: {},
})

export const photosOf = (ids: readonly string[]): MediaItem[] =>
  ids.filter(Boolean).map(fileId => ({ fileId, type: mediaTypes.photo }))

/** A team that was put together before, with the short name that its company has now. */
export const reopened = (team: Team, csbShortName: string): TeamForm => ({
  ...newTeam({ ...team.form, csbShortName }),
  character: team.character,
  specialities: team.specialities.join(),
  isProject: team.isProject,
  letter: photosOf(team.leaderAttachmentId.split(',')),
  contracts: team.contracts.map(({ attachmentIds, ...contract }) => ({
    ...contract,
    photos: photosOf(attachmentIds),
  })),
  groups: team.groups.map(({ children: _, ...group }) => group),
  members: team.workers,
})

// --- what depends on what ------------------------------------------------------------------------------------------------

/** The company's own people: it picks their leader elsewhere, and there is no contractor. */
export const isInternal = ({ character }: TeamForm): boolean => character === 'INTERNAL'
export const asksCompany = (form: TeamForm, mode: Mode): boolean => !isInternal(form) && mode !== 'company'
export const asksUnit = ({ character }: TeamForm): boolean => character !== 'CONTRACT'
/** Only the distribution network has such projects. */
export const offersProject = (form: TeamForm): boolean =>
  !isInternal(form) && form.specialities.split(',').includes('03')

export const projectOf = (form: TeamForm): string =>
  form.csbShortName ? teamNames(form).projectName : codeText(form.old.projectName as CodeLike)
export const nameOf = (form: TeamForm): string =>
  form.csbShortName ? teamNames(form).name : (form.old.name ?? '')

// --- persons and groups ----------------------------------------------------------------------------------------------------

export const membersOf = (members: TeamMember[], { groupIndex }: Pick<Group, 'groupIndex'>): TeamMember[] =>
  members.filter(member => member.groupIndex === groupIndex)
export const ungrouped = (members: TeamMember[]): TeamMember[] => membersOf(members, { groupIndex: noGroup })
export const withMembers = (groups: Group[], members: TeamMember[]): TeamGroup[] =>
  groups.map(group => ({ ...group, children: membersOf(members, group) }))

/** What is being changed on the page of a group, within the draft of its team. */
export const draftOfGroup = (draft: string, { groupIndex, name }: Group): string =>
  partOf(draft, `group ${groupIndex} ${name}`)

export function addGroup({ groups }: TeamForm, name: string, project = false): void {
  const groupIndex = Math.max(noGroup, ...groups.map(group => group.groupIndex)) + 1
  groups.push({ name, groupIndex, project })
}

/** A project has a group of its own, and other roles. */
export function setProject(form: TeamForm, isProject: boolean): void {
  form.isProject = isProject
  for (const member of form.members) member.job = ''
  if (isProject) addGroup(form, teamNames(form).projectGroup, true)
  else for (const group of form.groups.filter(each => each.project)) removeGroup(form, group)
}
export function renameProject(form: TeamForm): void {
  for (const group of form.groups) if (group.project) group.name = teamNames(form).projectGroup
}
export function removeGroup(form: TeamForm, group: Group): void {
  moveTo(membersOf(form.members, group), noGroup)
  form.groups = form.groups.filter(each => each.groupIndex !== group.groupIndex)
}
export function moveTo(members: TeamMember[], groupIndex: number): void {
  for (const member of members) Object.assign(member, { groupIndex, monitor: '' })
}

/** The roles that somebody can have in this team. */
export const rolesOf = ({ groupsProject }: TeamMember, isProject: boolean): string => {
  if (!isProject) return 'TeamWorkerJob'
  return groupsProject ? 'TeamWorkerProjectJob' : 'TeamWorkerNotProjectJob'
}

/** Whoever has a certificate begins as a skilled worker. */
const memberOf = (
  { id, name, credentialTypes = [], groupsProject, discriminator = '' }: PersonSelectItem,
  isProject: boolean,
  groupIndex: number,
): TeamMember => ({
  personId: id,
  personName: name,
  job: !isProject && credentialTypes.length ? 'SKILLED_WORKER' : '',
  groupIndex,
  manager: 'false',
  monitor: '',
  groupsProject: groupsProject ?? '',
  discriminator,
})

/** Who was picked comes in, who was unticked goes; everybody else stays as he is. */
export const changeMembers = (
  members: TeamMember[],
  { added, removed }: MemberChanges,
  isProject: boolean,
  groupIndex = noGroup,
): TeamMember[] => [
  ...members.filter(({ personId }) => !removed.includes(personId)),
  ...added.map(person => memberOf(person, isProject, groupIndex)),
]

// --- the record ------------------------------------------------------------------------------------------------------------

const sentMember =
  (isProject: boolean) =>
  (member: TeamMember): TeamMember => {
    const at = dictionary(rolesOf(member, isProject)).findIndex(({ value }) => value === member.job)
    return { ...member, jobIndex: at < 0 ? '' : at, managerIndex: 1, isSelect: false } as TeamMember
  }

const photosIn = (contracts: Contract[]) => contracts.flatMap(({ photos }) => photos)

export async function sentContracts(
  contracts: Contract[],
  among = photosIn(contracts),
): Promise<Result<TeamContract[]>> {
  const sent: TeamContract[] = []
  for (const { photos, name, beginDate, endDate } of contracts) {
    const files = await uploadNew(photos, 'CONTRATOR_SELECTED', { plain: true, among })
    if (!files.success) return files
    sent.push({ name, attachmentIds: files.data, beginDate, endDate })
  }
  return done(sent)
}

/** Uploads what is new and gives the record as the server takes it. */
export async function teamOf(form: TeamForm, mode: Mode, perIndex = ''): Promise<Result<Team>> {
  const among = [...photosIn(form.contracts), ...form.letter]
  const contracts = await sentContracts(form.contracts, among)
  if (!contracts.success) return contracts
  const letter = await uploadNew(form.letter, 'CONTRATOR_ENTRUST', { plain: true, among })
  if (!letter.success) return letter

  const { character, isProject, old } = form
  const base = baseOf(form)
  const { csbShortName, companyId } = base
  const name = nameOf(form)
  const projectName = isProject ? projectOf(form) : ''
  const members = form.members.map(sentMember(isProject))
  const groups = withMembers(form.groups, members)
  const leaderAttachmentId = letter.data.join()
  const { supervisionCompanyId, ownerOrganizationId, shortName, leaderId, leaderName, subOrganizationId } =
    base
  return done({
    character,
    specialities: form.specialities.split(',').filter(Boolean),
    supervisionCompanyId,
    ownerOrganizationId,
    name,
    shortName,
    jcName: csbShortName || name,
    leaderId,
    leaderName,
    companyId: mode === 'company' || isInternal(form) ? '' : companyId,
    contracts: contracts.data,
    groups: groups.map(group => ({ ...group, speciality: '', loading: false })),
    leaderAttachmentId,
    workers: [...groups.flatMap(group => group.children), ...ungrouped(members)],
    // A company that came in together with the team is still known by its application.
    useCompanyCommandId: mode === 'company' || (!!old.useCompanyCommandId && old.companyId === companyId),
    subOrganizationId: asksUnit(form) ? subOrganizationId : '',
    isProject,
    projectName,
    ...(old.id && { originalId: old.id }),
    form: {
      ...old,
      ...base,
      leaderAttachmentId,
      personnel: ungrouped(members),
      imageList: letter.data,
      perIndex,
      isProject,
      projectName,
    },
  })
}

/** What can be changed of a team that is at work. */
export const changesOf = (team: Team): Record<string, unknown> => {
  const {
    specialities,
    supervisionCompanyId,
    contracts,
    leaderAttachmentId,
    isProject,
    projectName,
    useCompanyCommandId,
  } = team
  return {
    specialities,
    supervisionCompanyId,
    contracts,
    leaderAttachmentId,
    useCompanyCommandId,
    isProject,
    projectName,
    teamId: team.originalId,
  }
}

import type { Code } from '@/common/code'
import { settings } from '@/settings'

interface Organisation {
  id?: string
  name?: string
  classification?: string
  unitLevel?: Code
  root?: unknown
  character?: string
  deptCharacter?: string
  testCenterName?: string
  teamId?: string
  teamName?: string
}

interface Person {
  id: string
  name: string
  photoId?: string
  sex?: Code
  pool?: string
  politicalStatus?: string
  discriminator?: string
  speciality?: string
  positionCategory?: string
  oauthCheckItems?: string[]
  checkItems?: string[]
}

/** What the person service tells about the account that is signed in. */
export interface LoginUser {
  person?: Person & { contactPhone?: string }
  organizationWorker?: {
    roles?: string[]
    organizationId?: string
    organizationPath?: string
    organizationPathName?: string
    collectiveOrganizationPath?: string
    collectiveOrganizationPathName?: string
  }
  teamWorker?: {
    team?: { id: string; name: string; organizationId?: string; path?: string; pathName?: string }
  }
  organizationViewList?: Organisation[]
  organizationView?: { id?: string }
}

/** Where a person belongs; the organisation switch replaces these and keeps copies to restore. */
export interface Place {
  organizationId?: string
  organizationPath?: string
  organizationPathName?: string
  unitId?: string
  unitName?: string
  deptId?: string
  deptName?: string
  groupId?: string
  groupName?: string
  teamId?: string
  teamName?: string
}
type InitialPlace = { [K in keyof Place as `init${Capitalize<K>}`]?: Place[K] }

export interface PersonInfo extends Person, Place, InitialPlace {
  phone?: string
  roles: string[]
  collectiveOrganizationPath?: string
  collectiveOrganizationPathName?: string
  unitRoot?: unknown
  character?: string
  provinceId?: string
  provinceName?: string
  cityId?: string
  cityName?: string
  deptCharacter?: string
  baseCharacter?: string
  collectiveUnitId?: string
  isMainGroup?: boolean
  isTeamPeople?: boolean
  isTestCenter?: boolean
  isSafetyDept?: boolean
  isSafetyRole?: boolean
  isZYGeneral?: boolean
  isFinishMessage?: boolean
  userOrg?: 'province' | 'city' | 'other'
  userRole?: string[]
  currentOrgId?: string
  currentOrgName?: string
  changeOrg?: boolean
}

const safetyDepartments = ['SAFETY_DEPT', 'ENTERPRISE_SAFETY_DEPT']
const leadingRoles = ['MAIN_MANAGER', 'MAIN_DIRECTOR', 'MAIN_SAFETY_OFFICER', 'MAIN_MONITOR', 'MAIN_LEADER']

const orgKind = (unitId: string | undefined): PersonInfo['userOrg'] =>
  unitId === settings.provinceOrganizationId
    ? 'province'
    : unitId && settings.cityOrganizationIds.includes(unitId)
      ? 'city'
      : 'other'

/** The record that almost every page reads. Nothing when the reply names no person. */
export function personInfoOf(user: LoginUser, roleCodes: string[]): PersonInfo | undefined {
  const { person, organizationWorker: worker, organizationViewList: views = [] } = user
  if (!person?.id) return undefined
  const { contactPhone, ...own } = person
  const team = user.teamWorker?.team
  const info: PersonInfo = {
    ...own,
    phone: contactPhone,
    roles: worker?.roles ?? [],
    organizationId: team?.organizationId ?? worker?.organizationId,
    organizationPath: team?.path ?? worker?.organizationPath,
    organizationPathName: team?.pathName ?? worker?.organizationPathName,
    collectiveOrganizationPath: worker?.collectiveOrganizationPath,
    collectiveOrganizationPathName: worker?.collectiveOrganizationPathName,
  }
  if (!info.organizationId) return info

  const units = views.filter(view => view.classification === 'UNIT')
  const level = (wanted: number) => units.find(unit => Number(unit.unitLevel) === wanted)
  const [unit] = units
  const province = level(1)
  const city = level(2)
  const department = views.find(view => view.classification === 'DEPT')
  const [first] = views
  const isSafetyRole = roleCodes.some(code => code.includes('SAFETY_DEPT'))
  const isSafetyDept =
    isSafetyRole || (!!department && views.some(view => safetyDepartments.includes(view.deptCharacter ?? '')))

  return {
    ...info,
    unitId: unit?.id,
    unitName: unit?.name,
    unitRoot: unit?.root,
    character: unit?.character,
    provinceId: province?.id,
    provinceName: province?.name,
    cityId: city?.id,
    cityName: city?.name,
    deptId: department?.id,
    deptName: department?.name,
    deptCharacter: department?.deptCharacter,
    groupId: team?.id ?? first?.id,
    groupName: team?.name ?? first?.name,
    teamId: team?.id ?? (first?.teamId || first?.id),
    teamName: team?.name ?? (first?.teamName || first?.name),
    baseCharacter: first?.character ?? '',
    collectiveUnitId: user.organizationView?.id,
    isMainGroup: person.discriminator === 'MAIN_PERSON',
    isTeamPeople: first?.classification === 'TEAM',
    isTestCenter: views.some(view => view.testCenterName),
    isSafetyDept,
    isSafetyRole,
    isZYGeneral: !isSafetyDept && !info.roles.some(role => leadingRoles.includes(role)),
    isFinishMessage: !!(person.photoId && person.politicalStatus && person.speciality),
    userOrg: orgKind(unit?.id),
    userRole: roleCodes,
    currentOrgId: unit?.id,
    currentOrgName: unit?.name,
  }
}

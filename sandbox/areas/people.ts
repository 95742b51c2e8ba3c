import { rsaEncryptWithKey } from '../../src/common/cipher/rsa'
import { refuse, route, type Call, type Json } from '../server/routes'
import type { World } from '../world'
import type { Organisation } from '../world/organisations'
import type { Person } from '../world/people'
import { inForce, papersOf, personRecord, titlesOf } from '../world/personRecords'
import { outsideTeamsOf } from '../world/teams'

export const pageOf = <T>(rows: T[], { page = '1', size = '10' }: Record<string, string>) => {
  const [at, count] = [Number(page) || 1, Number(size) || 10]
  return { total: rows.length, items: rows.slice((at - 1) * count, at * count) }
}

export const personOf = (world: World, id: string | undefined): Person =>
  world.people.find(person => person.id === id) ?? refuse(404, '人员不存在', 'BUS/PERSON_NOT_FOUND')

// --- organisations -------------------------------------------------------------------------------------------------

export function organisationRecord(world: World, each: Organisation): Json {
  const chain = each.path.split('/').map(id => world.organisations.find(other => other.id === id)!)
  const last = (kind: Organisation['classification']) =>
    chain.findLast(other => other.classification === kind)
  const [unit, department, team] = [last('UNIT'), last('DEPT'), last('TEAM')]
  return {
    ...each,
    parentPathName: chain.at(-2)?.pathName,
    hasChildren: world.organisations.some(other => other.parentId === each.id),
    unitId: unit?.id,
    unitName: unit?.name,
    dept: department?.id,
    deptName: department?.name,
    groupId: each.id,
    groupName: each.name,
    teamId: team?.id,
    teamName: team?.name,
  }
}

const children = ({ world, query, body }: Call) => {
  const above = String(query.organizationId ?? body.organizationId ?? '0')
  const parent = above === '0' ? '' : above
  return world.organisations
    .filter(each => each.parentId === parent)
    .map(each => organisationRecord(world, each))
}
route('GET', '/quv-otp/extra_organ_select/organizations/organizationId/children/code', children)
route('GET', '/quv-otp/organizations/organizationId/children/_filter', children)
route('GET', '/quv-otp/root_organizations', ({ world }) =>
  world.organisations.filter(each => !each.parentId).map(each => organisationRecord(world, each)),
)

// --- people --------------------------------------------------------------------------------------------------------

/** A person as the lists for choosing have them. */
const pickRecord = (world: World, person: Person): Json => {
  const { organisation, team } = person
  const tctps = titlesOf(world, person)
  const { birthDate, currentYearDeducted } = papersOf(world, person).more
  return {
    id: person.id,
    name: person.name,
    sex: person.sex,
    birthDate,
    userAccount: person.account,
    discriminator: person.discriminator,
    pool: person.pool,
    productive: true,
    speciality: person.speciality,
    credentialTypes: inForce(papersOf(world, person).credentials, world.since)
      .filter(credential => credential.valid)
      .map(credential => credential.type),
    currentDeducted: currentYearDeducted,
    currentYearDeducted,
    groupName: organisation?.name ?? team?.name,
    groupId: organisation?.id ?? team?.id,
    groupPathName: organisation?.pathName ?? team?.name,
    path: organisation?.path ?? team?.id,
    pathName: organisation?.pathName ?? team?.name,
    teamId: team?.id,
    tctpTitles: tctps.map(tctp => tctp.title),
    tctps,
    specialities: [person.speciality],
  }
}
const fullRecord = (world: World, person: Person): Json => {
  const { organisation, team } = person
  return {
    ...pickRecord(world, person),
    person: { ...personRecord(world, person), ucUserId: person.userId },
    organization: organisation,
    group: organisation && organisationRecord(world, organisation),
    team: team?.id ? { ...team, ...outsideTeamsOf(world).find(each => each.id === team.id) } : undefined,
    companyWorker: team && !team.id ? { companyName: team.companyName, state: 'WORKING' } : undefined,
    worker: {
      groupId: organisation?.id ?? team?.id,
      groupName: organisation?.name ?? team?.name,
      organizationPathName: organisation?.pathName ?? team?.name,
    },
  }
}

export const anyOf = (value: unknown, wanted: string | undefined) =>
  !wanted || [value].flat().some(each => wanted.split(',').includes(String(each)))

function listed({ world, query }: Call): Person[] {
  const { name, userAccount, groupId, organizationId, companyName = '', teamName = '' } = query
  return world.people.filter(person => {
    const { tctpTitles, speciality } = pickRecord(world, person)
    const { classification } = papersOf(world, person).more
    const leads = outsideTeamsOf(world).some(team => team.leaderId === person.id)
    return (
      (!name || person.name.includes(name)) &&
      (!userAccount || person.account.includes(userAccount) || person.phone.includes(userAccount)) &&
      anyOf(person.pool, query.pools) &&
      anyOf(person.discriminator, query.discriminators) &&
      anyOf(tctpTitles, query.tctpTitle) &&
      anyOf(speciality, query.speciality) &&
      anyOf(classification, query.character) &&
      anyOf(person.positionCategory, query.positionCategory) &&
      anyOf(leads, query.leader) &&
      (person.team?.companyName ?? '').includes(companyName) &&
      (person.team?.name ?? '').includes(teamName) &&
      (!groupId || person.organisation?.path.includes(groupId) || person.team?.id === groupId) &&
      // All outside people of this world work for whoever asks.
      (!organizationId || !person.organisation || person.organisation.path.includes(organizationId))
    )
  })
}
route('GET', '/quv-otp/extra_person_select/persons/code', call =>
  pageOf(
    listed(call).map(person => pickRecord(call.world, person)),
    call.query,
  ),
)
for (const list of ['full_worker_persons', 'organization_worker_persons'])
  route('GET', `/quv-otp/extra/${list}/_query`, call =>
    pageOf(
      listed(call).map(person => fullRecord(call.world, person)),
      call.query,
    ),
  )
route('GET', '/quv-otp/extra/full_worker_persons/personId', ({ world, query }) =>
  fullRecord(world, personOf(world, query.personId)),
)
route('GET', '/quv-otp/persons/personId/_encrypted_phone', ({ world, query }) =>
  rsaEncryptWithKey(personOf(world, query.personId).phone, process.env.SANDBOX_PHONE_RSA_PUBLIC!),
)

/** The code on a person's card: "RY:" and the account, or the phone number. */
const scanned = ({ world }: Call, code = '') =>
  world.people.find(person => [`RY:${person.account}`, person.phone, person.id].includes(code))
route('GET', '/quv-otp/extra/persons/qr_code/_scan', call => {
  const person = scanned(call, call.query.code)
  return person ? { personId: person.id, name: person.name } : {}
})
route('GET', '/quv-otp/persons/_qr_code/qrCode', call => {
  const person = scanned(call, call.query.qrCode) ?? refuse(404, '未找到该人员')
  return fullRecord(call.world, person)
})
route('GET', '/commons-upm/user/role/names', ({ person }) => ({
  data: person.roles.map(role => roleNames[role] ?? role),
}))
const roleNames: Record<string, string> = {
  MAIN_DIRECTOR: '工作负责人',
  MAIN_WORKER: '作业人员',
  MAIN_SAFETY_OFFICER: '安全监察人员',
  MAIN_LEADER: '单位领导',
  MAIN_MANAGER: '管理人员',
}

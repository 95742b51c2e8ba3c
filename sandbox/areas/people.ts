import { rsaEncryptWithKey } from '../../src/common/cipher/rsa'
import { refuse, route, type Call, type Json } from '../server/routes'
import type { World } from '../world'
import type { Organisation } from '../world/organisations'
import type { Person } from '../world/people'

export const pageOf = <T>(rows: T[], { page = '1', size = '10' }: Record<string, string>) => {
  const [at, count] = [Number(page) || 1, Number(size) || 10]
  return { total: rows.length, items: rows.slice((at - 1) * count, at * count) }
}

export const personOf = (world: World, id: string | undefined): Person =>
  world.people.find(person => person.id === id) ?? refuse(404, '人员不存在')

// --- organisations -------------------------------------------------------------------------------------------------

export function organisationRecord(world: World, each: Organisation): Json {
  const chain = each.path.split('/').map(id => world.organisations.find(other => other.id === id)!)
  const last = (kind: Organisation['classification']) =>
    chain.findLast(other => other.classification === kind)
  const [unit, department, team] = [last('UNIT'), last('DEPT'), last('TEAM')]
  return {
    ...each,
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

const directs = ['director', 'leader', 'auditor', 'worker3', 'worker5', 'outside']

/** A person as the lists for choosing have them. */
const pickRecord = (person: Person): Json => {
  const { organisation, team } = person
  const titles = [...(directs.includes(person.account) ? ['DIRECTOR', 'SIGNER'] : []), 'WORKER']
  return {
    id: person.id,
    name: person.name,
    userAccount: person.account,
    discriminator: person.discriminator,
    pool: person.pool,
    productive: true,
    speciality: person.speciality,
    groupId: organisation?.id ?? team?.id,
    groupPathName: organisation?.pathName ?? team?.name,
    path: organisation?.path ?? team?.id,
    pathName: organisation?.pathName ?? team?.name,
    teamId: team?.id,
    tctpTitles: titles,
    tctps: directs.includes(person.account) ? [{ title: 'DIRECTOR', specialities: ['03', '02'] }] : [],
    specialities: [person.speciality],
  }
}
const fullRecord = (person: Person): Json => {
  const { organisation, team } = person
  return {
    ...pickRecord(person),
    person: { ...person, userAccount: person.account, password: undefined, organisation: undefined },
    organization: organisation,
    team,
    worker: {
      groupId: organisation?.id ?? team?.id,
      groupName: organisation?.name ?? team?.name,
      organizationPathName: organisation?.pathName ?? team?.name,
    },
  }
}

function listed({ world, query }: Call): Person[] {
  const { name, userAccount, groupId, tctpTitle, pools } = query
  return world.people.filter(
    person =>
      (!name || person.name.includes(name)) &&
      (!userAccount || person.account.includes(userAccount) || person.phone.includes(userAccount)) &&
      (!pools || pools.split(',').includes(person.pool)) &&
      (!tctpTitle || (pickRecord(person).tctpTitles as string[]).includes(tctpTitle)) &&
      (!groupId || person.organisation?.path.includes(groupId) || person.team?.id === groupId),
  )
}
route('GET', '/quv-otp/extra_person_select/persons/code', call =>
  pageOf(listed(call).map(pickRecord), call.query),
)
route('GET', '/quv-otp/extra/full_worker_persons/_query', call =>
  pageOf(listed(call).map(fullRecord), call.query),
)
route('GET', '/quv-otp/extra/full_worker_persons/personId', ({ world, query }) => {
  return fullRecord(personOf(world, query.personId))
})
route('GET', '/quv-otp/persons/personId', ({ world, query }) => {
  const { password: _, organisation, ...person } = personOf(world, query.personId)
  return { ...person, organizationPathName: organisation?.pathName }
})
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
  return fullRecord(person)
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

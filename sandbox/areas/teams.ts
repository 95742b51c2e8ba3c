import { refuse, route, type Call } from '../server/routes'
import { admission } from '../world/personRecords'
import { enter, outsideTeamsOf } from '../world/teams'
import { papersOf } from '../world/personRecords'
import { draft, type Row } from '../world/workflow'
import { pageOf, personOf } from './people'
import { classOf } from './teamFigures'
import { carsOf } from './vehicles'
import { submit } from './workflow'

route('GET', '/quv-otp/teams/teamId', ({ world, query }) => {
  return outsideTeamsOf(world).find(each => each.id === query.teamId) ?? refuse(404, '队伍不存在')
})

route('GET', '/quv-otp/extra_team_select/teams/_query/code', ({ world, query }) => {
  const found = outsideTeamsOf(world).filter(
    team =>
      String(team.companyName).includes(query.companyName ?? '') &&
      String(team.name).includes(query.name ?? ''),
  )
  return pageOf(
    found.map(team => ({ team })),
    query,
  )
})
route(
  'GET',
  '/quv-otp/teams/teamId/groups',
  ({ world, query }) => outsideTeamsOf(world).find(each => each.id === query.teamId)?.groups,
)

const rows = (list: unknown) => (list ?? []) as Row[]
const teamOf = ({ world, query }: Pick<Call, 'world' | 'query'>) =>
  outsideTeamsOf(world).find(each => each.id === query.teamId) ?? refuse(404, '队伍不存在')
const crewOf = ({ world }: Pick<Call, 'world'>, team: Row) =>
  world.people.filter(person => person.team?.id === team.id)

const contractsOf = (call: Call) =>
  rows(teamOf(call).contracts).map(contract => ({
    ...contract,
    teamId: call.query.teamId,
    valid: String(contract.endDate) >= new Date(call.now).toISOString().slice(0, 10),
  }))
route('GET', '/quv-otp/teams/teamId/contracts', contractsOf)
route('GET', '/quv-otp/out_teams/teamId/contracts', contractsOf)

/** Members of a team, as lists and the form have them. */
const membersOf = (call: Call, team: Row) =>
  crewOf(call, team).map(person => {
    const { job, groupId } = person.membership ?? {}
    const { credentials, more } = papersOf(call.world, person)
    return {
      person: { id: person.id, name: person.name, discriminator: person.discriminator },
      worker: {
        id: `W${person.id.slice(1)}`,
        groupId,
        job: job ?? 'SKILLED_WORKER',
        manager: person.id === team.leaderId,
      },
      team: { name: team.name, leaderName: team.leaderName, isProject: team.isProject },
      credentialTypes: credentials.map(credential => credential.type),
      currentDeducted: more.currentYearDeducted,
      currentYearDeducted: more.currentYearDeducted,
    }
  })
route('GET', '/quv-otp/extra/teams/teamId/team_worker_persons', call => membersOf(call, teamOf(call)))
const groupsOf = (call: Call, team: Row) =>
  rows(team.groups).map(group => ({
    ...group,
    specialities: team.specialities,
    group,
    team: { name: team.name },
    workerCount: crewOf(call, team).filter(person => person.membership?.groupId === group.id).length,
  }))
route('GET', '/quv-otp/extra/out_teams/teamId/out_groups', call => groupsOf(call, teamOf(call)))

/** Of all teams of a company. */
const ofCompany = (listed: (call: Call, team: Row) => unknown[]) => (call: Call) =>
  outsideTeamsOf(call.world)
    .filter(team => team.companyId === call.query.companyId && team.pool !== 'RETIRED')
    .flatMap(team => listed(call, team))
route('GET', '/quv-otp/extra/companies/companyId/team_groups', ofCompany(groupsOf))
route('GET', '/quv-otp/extra/companies/companyId/team_worker_persons', ofCompany(membersOf))
route('GET', '/quv-otp/extra/companies/companyId/full_worker_persons', ({ world, query }) =>
  world.people
    .filter(person => person.team?.companyId === query.companyId)
    .map(({ name, account, sex }) => ({ person: { name, userAccount: account, sex } })),
)

const countsOf = (call: Call, team: Row) => ({
  currentDeducted: 0,
  illegalCount: 0,
  groupCount: rows(team.groups).length,
  workerCount: crewOf(call, team).length,
})
route('GET', '/quv-otp/extra/teams/_query', call => {
  const { pools, name = '', companyName = '', leaderName = '', character } = call.query
  const { organizationId = '', speciality, companyClassification, hasCar } = call.query
  const found = outsideTeamsOf(call.world).filter(
    team =>
      (!pools || pools.split(',').includes(String(team.pool))) &&
      String(team.name).includes(name) &&
      String(team.companyName).includes(companyName) &&
      String(team.leaderName).includes(leaderName) &&
      (!character || team.character === character) &&
      String(team.organizationPath).includes(organizationId) &&
      (!speciality || rows(team.specialities).map(String).includes(speciality)) &&
      (!companyClassification || classOf(call, team) === companyClassification) &&
      (!hasCar || String(carsOf(call.world).some(({ ownerId }) => ownerId === team.id)) === hasCar),
  )
  return pageOf(
    found.map(team => ({ team, ...countsOf(call, team) })),
    call.query,
  )
})
const own = (isMeant: (team: Row, call: Call) => boolean) => (call: Call) =>
  outsideTeamsOf(call.world)
    .filter(team => team.pool !== 'RETIRED' && isMeant(team, call))
    .map(team => ({ ...team, ...countsOf(call, team) }))
route(
  'GET',
  '/quv-otp/extra/out_team_leaders/leaderId/out_teams',
  own((team, { query }) => team.leaderId === query.leaderId),
)
route(
  'GET',
  '/quv-otp/extra/out_persons/personId/out_teams',
  own((team, call) => personOf(call.world, call.query.personId).team?.id === team.id),
)

/** A change of a team says nothing about its people and groups. */
route('POST', '/quv-otp/teams/teamId', call => {
  const { contracts, teamId: _, ...record } = call.body
  Object.assign(teamOf(call), record, { contracts: stored(contracts) })
  return { success: true, message: '保存成功' }
})
route('POST', '/quv-otp/teams/teamId/materials', call => {
  const team = teamOf(call)
  team.contracts = [...rows(team.contracts), ...stored(call.body.contracts)]
  return { success: true, message: '保存成功' }
})
const stored = (contracts: unknown) =>
  rows(contracts).map(({ attachmentIds, ...contract }) => ({
    ...contract,
    attachmentId: [attachmentIds].flat().join(),
  }))

/** The nearest one above that is of this kind. */
route('GET', '/quv-otp/organizations/organizationId/_parent', ({ world, query }) => {
  const start = world.organisations.find(each => each.id === query.organizationId)
  const above = start?.path
    .split('/')
    .map(id => world.organisations.find(each => each.id === id)!)
    .findLast(each => each !== start && each.classification === query.classification)
  return above && { ...above, shortName: above.name.replace('供电公司', '') }
})

/** Who works already changes teams at once; everybody else is admitted first. */
route('POST', '/quv-otp/team_workers/_batch', ({ world, body, person, now }) => {
  const team = outsideTeamsOf(world).find(each => each.id === body.teamId) ?? refuse(404, '队伍不存在')
  for (const { personId, ...more } of body.items as Row[]) {
    const member = personOf(world, String(personId))
    if (member.pool === 'WORKING') enter(member, team, { ...more, groupId: body.groupId })
    else {
      const form = admission(world, member, team, { ...more, groupId: body.groupId })
      submit(world, draft(world, 'OUT_WORKER_PERMIT', form, {}, person.id, now), now)
    }
  }
  return { success: true, message: '操作成功' }
})
route('POST', '/quv-otp/team_workers/_batch/_delete', ({ world, body }) => {
  const ids = body.workerIds as string[]
  const leaving = world.people.filter(person => ids.includes(`W${person.id.slice(1)}`) && person.team)
  if (!leaving.length) refuse(404, '队伍人员不存在')
  for (const person of leaving) Object.assign(person, { team: undefined, pool: 'FREELY' })
  return { success: true, message: '操作成功' }
})

import type { World } from '.'
import { outsideCompaniesOf, supervisionCompaniesOf } from './companies'
import { enter, outsideTeamsOf, placesOf } from './teams'
import { commandsOf, newId, personBy, type Command, type Row } from './workflow'

// What approved applications of contractors bring into being.

const rows = (list: unknown) => (list ?? []) as Row[]

/** Teams that came with the application of their company wait for its approval, and have none of their own. */
const teamsWith = (world: World, company: Command): Command[] =>
  commandsOf(world).filter(
    each => each.defineKey === 'OUT_TEAM_PERMIT' && each.command.companyId === company.id,
  )

/** What reviewers read besides the form. */
export const companyTexts = (world: World, company: Command): Row => {
  const teams = teamsWith(world, company)
  const people = teams.reduce((sum, team) => sum + rows(team.command.workers).length, 0)
  return teams.length ? { teamNum: teams.length, personNum: people } : {}
}
export const teamTexts = (world: World, { command }: Command): Row => {
  const company = outsideCompaniesOf(world).find(each => each.id === command.companyId)
  return {
    ...(company && { companyName: company.name }),
    ...(command.workers ? { personNum: rows(command.workers).length } : {}),
    ...(command.specialities ? { speciality: command.specialities } : {}),
  }
}

/** The team and its members. A team that is admitted again takes the place of the former one. */
export function admitTeam(world: World, { command }: Command, companyId = command.companyId): void {
  const { originalId, workers, groups, contracts, form: _form, ...record } = command
  const teams = outsideTeamsOf(world)
  const former = teams.find(each => each.id === originalId)
  if (former) former.pool = 'RETIRED'

  const id = newId('T')
  const made = rows(groups).map(({ name, project, children }) => ({
    group: { id: newId('G'), teamId: id, name, project: !!project },
    members: rows(children).map(member => member.personId),
  }))
  const team: Row = {
    ...record,
    ...placesOf(world, record),
    id,
    companyId,
    companyName: outsideCompaniesOf(world).find(each => each.id === companyId)?.name ?? record.companyName,
    supervisionCompanyName: supervisionCompaniesOf(world).find(
      each => each.id === record.supervisionCompanyId,
    )?.name,
    useCompanyCommandId: false,
    pool: 'WORKING',
    groups: made.map(({ group }) => group),
    contracts: rows(contracts).map(({ attachmentIds, ...contract }) => ({
      ...contract,
      id: newId('H'),
      attachmentId: [attachmentIds].flat().join(),
    })),
  }
  teams.push(team)
  const leader = { personId: record.leaderId, job: '', manager: true }
  for (const { personId, job, manager } of [leader, ...rows(workers)]) {
    const person = personBy(world, String(personId))
    const group = made.find(each => each.members.includes(personId))?.group
    const leads = personId === record.leaderId || String(manager) === 'true'
    if (person) enter(person, team, { job, manager: leads, groupId: group?.id })
  }
}

/** A new company, or one that is admitted again. */
export function admitCompany(world: World, application: Command): void {
  const { useCompanyCommandId: _, submissionControl: _tap, originalId, ...record } = application.command
  const companies = outsideCompaniesOf(world)
  const former = companies.find(each => each.id === originalId)
  if (former) return void Object.assign(former, record, { id: former.id, pool: 'WORKING' })
  const id = newId('K')
  companies.push({ ...record, id, pool: 'WORKING' })
  for (const team of teamsWith(world, application)) admitTeam(world, team, id)
}

/** New papers join those that the company has. */
export function alterCompany(world: World, { command }: Command): void {
  const company = outsideCompaniesOf(world).find(each => each.id === command.id)
  if (!company) return
  for (const list of ['credentials', 'insurances', 'trainings'])
    company[list] = [...rows(company[list]), ...rows(command[list])]
  Object.assign(company, { ownerOrganizationId: command.ownerOrganizationId })
}

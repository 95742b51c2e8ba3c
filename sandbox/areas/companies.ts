/*
 * Serves companies, their projects, papers and teams, and takes in requests to admit or alter a
 * company. Lookups by id go through companyOf, which refuses an unknown company. The lists are
 * filtered first and then cut into pages by pageOf. Applications do not touch the company itself:
 * apply drafts a workflow command from the form and submits it.
 */
import { refuse, route, type Call } from '../server/routes'
import { outsideCompaniesOf, projectsOf, supervisionCompaniesOf } from '../world/companies'
import { inForce } from '../world/personRecords'
import { namesOf } from '../world/publishing'
import { outsideTeamsOf } from '../world/teams'
import { draft, type Row } from '../world/workflow'
import { checkFiles } from './files'
import { fits } from './library'
import { pageOf, personOf } from './people'
import { submit } from './workflow'

route('GET', '/quv-otp/supervision_companies/_filter', ({ world, query }) =>
  pageOf(
    supervisionCompaniesOf(world).filter(company => fits(company, query, ['name'])),
    query,
  ),
)
route('GET', '/quv-otp/out_companies/_filter', ({ world, query }) => {
  // Several classifications may come separated by commas; without the parameter every kind passes.
  const kinds = query.filterClassification?.split(',')
  return pageOf(
    outsideCompaniesOf(world).filter(
      company => fits(company, query, ['name']) && (!kinds || kinds.includes(String(company.classification))),
    ),
    query,
  )
})
route('POST', '/quv-otp/company_workers', ({ world, body }) => {
  // The team is replaced by one with an empty id, which keeps the tie to the company but to no
  // team. The company query relies on this: such a person counts in workerCount and not in
  // teamWorkerCount.
  const person = personOf(world, String(body.personId))
  const company = outsideCompaniesOf(world).find(each => each.id === body.companyId)
  if (!company) refuse(404, '承包商不存在')
  const [companyId, companyName] = [String(company.id), String(company.name)]
  // Whoever changes the company leaves the team.
  person.team = { id: '', name: '', companyId, companyName }
  return { success: true, message: '操作成功' }
})
// The unit name may match the primary or the minor unit, as both are searched as one text.
route('GET', '/quv-pla/engineeringData/get', ({ world, query }) =>
  pageOf(
    projectsOf(world).filter(
      project =>
        fits(project, query, ['projectName', 'projectCode', 'completionTime', 'type']) &&
        `${project.primaryUnit}${project.minorUnit}`.includes(query.unitName ?? ''),
    ),
    query,
  ),
)

// --- a company and its papers ----------------------------------------------------------------------------------------

const companyOf = ({ world, query }: Call): Row =>
  outsideCompaniesOf(world).find(each => each.id === query.companyId) ?? refuse(404, '承包商不存在')
/**
 * Keeps the first three and last four characters, so 13812345678 becomes 138****5678. A text of
 * fewer than seven characters does not match and comes back whole.
 */
const masked = (text: unknown) => String(text).replace(/^(.{3}).*(.{4})$/, '$1****$2')

route('GET', '/quv-otp/companies/companyId', call => {
  // The papers are left out here, since they have routes of their own below.
  const { credentials: _, insurances: _i, trainings: _t, ...company } = companyOf(call)
  const { legalPersonIdNumber, legalPersonPhone } = company
  return {
    ...company,
    legalPersonIdNumber: masked(legalPersonIdNumber),
    legalPersonPhone: masked(legalPersonPhone),
  }
})
route('GET', '/quv-otp/companies/NotEncrypt/data', companyOf)
for (const [path, list] of Object.entries({
  credentials: 'credentials',
  insurances: 'insurances',
  training: 'trainings',
}))
  route('GET', `/quv-otp/companies/companyId/${path}`, call =>
    inForce((companyOf(call)[list] ?? []) as Row[], call.now),
  )

/**
 * Retired teams are left out, so they count neither in the team list nor in the totals of the
 * company query.
 */
const teamsOf = ({ world }: Pick<Call, 'world'>, companyId: unknown) =>
  outsideTeamsOf(world).filter(team => team.companyId === companyId && team.pool !== 'RETIRED')
route('GET', '/quv-otp/extra/companies/companyId/teams', call =>
  teamsOf(call, call.query.companyId).map(team => ({ team })),
)
route('GET', '/quv-otp/extra/companies/_query', call => {
  const { world, query } = call
  const found = outsideCompaniesOf(world).filter(
    company =>
      fits(company, query, ['name', 'classification']) &&
      (!query.pools || query.pools.split(',').includes(String(company.pool))),
  )
  // The page is cut before the counting, so teams and people are looked up just for the companies
  // on it.
  const { items, total } = pageOf(found, query)
  return {
    total,
    items: items.map(company => {
      const teams = teamsOf(call, company.id)
      // These are the people tied to the company, with or without a team. With five people of whom
      // two have an empty team id, workerCount is 5 and teamWorkerCount 3.
      const people = world.people.filter(person => person.team?.companyId === company.id)
      return {
        company,
        teamCount: teams.length,
        teamGroupCount: teams.reduce((sum, team) => sum + ((team.groups ?? []) as Row[]).length, 0),
        teamWorkerCount: people.filter(person => person.team?.id).length,
        workerCount: people.length,
        currentDeducted: 0,
        illegalCount: 0,
      }
    }),
  }
})

/**
 * Shared by admission and alteration, which differ in the define key and the form. The papers are
 * always read from the request body, not from the form.
 */
const apply = (call: Call, defineKey: string, form: Row) => {
  const { world, person, now, body } = call
  const papers = ['credentials', 'insurances', 'trainings'].flatMap(list => (body[list] ?? []) as Row[])
  // A paper names its files as a list or as a single id; flatMap brings both into one flat list.
  const known = papers.flatMap(paper => paper.attachmentIds ?? paper.attachmentId)
  // Ids that begin with a7 are not passed to checkFiles. The check comes before the draft, so if
  // it throws, no command is created.
  checkFiles(
    call,
    known.filter(id => !String(id).startsWith('a7')),
  )
  submit(world, draft(world, defineKey, form, namesOf(world, form), person.id, now), now)
  return { success: true, message: '提交成功' }
}
route('POST', '/quv-otp/companies/reAccess', call => {
  // Called just for its refusal: an unknown company ends the request before anything is drafted.
  companyOf(call)
  return apply(call, 'OUT_COMPANY_PERMIT', call.body)
})
route('POST', '/quv-otp/companies/companyId/materials', call => {
  // The company's present values fill the form first and the body is spread over them, so what was
  // sent wins.
  const { id, name, classification, creditCode } = companyOf(call)
  return apply(call, 'COMPANY_ALTER', { id, name, classification, creditCode, ...call.body })
})

import { refuse, route } from '../server/routes'
import { outsideCompaniesOf, projectsOf, supervisionCompaniesOf } from '../world/companies'
import { fits } from './library'
import { pageOf, personOf } from './people'

route('GET', '/quv-otp/supervision_companies/_filter', ({ world, query }) =>
  pageOf(
    supervisionCompaniesOf(world).filter(company => fits(company, query, ['name'])),
    query,
  ),
)
route('GET', '/quv-otp/out_companies/_filter', ({ world, query }) => {
  const kinds = query.filterClassification?.split(',')
  return pageOf(
    outsideCompaniesOf(world).filter(
      company => fits(company, query, ['name']) && (!kinds || kinds.includes(String(company.classification))),
    ),
    query,
  )
})
route('POST', '/quv-otp/company_workers', ({ world, body }) => {
  const person = personOf(world, String(body.personId))
  const company = outsideCompaniesOf(world).find(each => each.id === body.companyId)
  if (!company) refuse(404, '承包商不存在')
  const [companyId, companyName] = [String(company.id), String(company.name)]
  // Whoever changes the company leaves the team.
  person.team = { id: '', name: '', companyId, companyName }
  return { success: true, message: '操作成功' }
})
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

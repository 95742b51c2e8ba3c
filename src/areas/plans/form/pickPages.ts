import type { PageHandle } from '@/platform/pages'
import type { EngineeringProject } from '../projects'
import type { Named, PlanData } from './record'
import { needsContractors } from './rules'

// Members of a plan that are chosen on a page of their own. An empty choice takes the former one back, where the plan
// can do without.

export async function pickContractor(page: PageHandle, plan: PlanData): Promise<void> {
  const filterClassification = 'MANUFACTURER,SUPERVISION'
  const company = await page.open<Partial<Named>>('pages/comm/selectContractor', {
    operType: 0,
    filterClassification,
    current: plan.subOrganizationId,
    must: needsContractors(plan) ? 1 : undefined,
  })
  if (company)
    Object.assign(plan, { subOrganizationId: company.id ?? '', subOrganizationName: company.name ?? '' })
}

export async function pickSupervisor(page: PageHandle, plan: PlanData): Promise<void> {
  const company = await page.open<Partial<Named>>('pages/comm/selectSupervisor', {
    current: plan.supervisionUnitId,
    must: needsContractors(plan) ? 1 : undefined,
  })
  if (company)
    Object.assign(plan, { supervisionUnitId: company.id ?? '', supervisionUnitName: company.name ?? '' })
}

export async function pickProject(page: PageHandle, plan: PlanData): Promise<void> {
  const { projectCode } = plan
  const path = 'pages/quorlin/daily/dailyAddNewSelProjectNum'
  const project = await page.open<EngineeringProject>(path, { projectCode })
  if (!project) return
  plan.projectCode = project.projectCode
  plan.plaAbstract = project.plaAbstract || plan.plaAbstract
}

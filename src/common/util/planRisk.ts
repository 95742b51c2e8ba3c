import { same, type CodeLike } from '@/common/code'

interface RiskyPlan {
  speciality?: CodeLike
  riskLevel?: CodeLike
  dailyRisks?: readonly { riskLevel: CodeLike; isHighRisk?: boolean }[]
}

const judgedByProcedures = ['01', '02', '03', '19']

/** Whether the plan's risk is told by its work procedures, not by a level alone. */
export const getIsShowRiskProcess = ({ speciality }: Pick<RiskyPlan, 'speciality'>): boolean =>
  judgedByProcedures.some(code => same(code, speciality))

/** The class that colours the plan's day, or the whole plan when it has no levels of days. */
export function getRiskColor(plan: RiskyPlan, index: number): string {
  const day = plan.dailyRisks?.[index]
  if (day && getIsShowRiskProcess(plan)) return day.isHighRisk ? 'risk-1' : 'risk-5'
  return `risk-${(day ?? plan).riskLevel ?? ''}`
}

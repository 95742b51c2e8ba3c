import { getProcedures, type RiskProcedure } from '@/common/businessServiceZQ/procedures'
import { getDailyRisks } from '@/common/businessServiceZQ/queries'
import { formatDate } from '@/common/public/dates'
import { today } from '@/platform/clock'

/** The dangerous steps that were chosen for today. */
export async function todaysProcedures(planId: string): Promise<RiskProcedure[]> {
  const risks = await getDailyRisks(planId)
  const date = formatDate(today())
  const ids = risks.success
    ? (risks.data?.find(risk => risk.effectiveTime.startsWith(date))?.proceduresIds ?? [])
    : []
  if (!ids.length) return []
  const reply = await getProcedures(ids)
  return reply.success ? reply.data : []
}

/*
 * Finds the dangerous steps chosen for today and sets out how one is shown on a card. The ids come
 * from the first risk whose effective time begins with today's date; without ids no request goes
 * out.
 */
import { getProcedures, type RiskProcedure } from '@/common/businessServiceZQ/procedures'
import type { DailyRisk } from '@/common/businessServiceZQ/queries'
import { formatDate } from '@/common/public/dates'
import type { Field } from '@/components/card/fields'
import { today } from '@/platform/clock'

/** The dangerous steps that were chosen for today. */
export async function todaysProcedures(risks: DailyRisk[]): Promise<RiskProcedure[]> {
  const date = formatDate(today())
  const ids = risks.find(risk => risk.effectiveTime.startsWith(date))?.proceduresIds ?? []
  if (!ids.length) return []
  const reply = await getProcedures(ids)
  // A failed reply looks to the caller like a day without steps.
  return reply.success ? reply.data : []
}

export const procedureFields: Field<RiskProcedure>[] = [
  { label: '工序设备', key: 'deviceName' },
  { label: '工序内容', key: 'context' },
  { label: '常规后果', key: 'generalResult', dict: 'GeneralResults' },
  { label: '风险等级', key: 'riskLevel', dict: 'ProceduresRiskLevel', none: '低' },
  { label: '其他后果', key: 'otherResult' },
]

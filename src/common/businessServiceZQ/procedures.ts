import type { Code } from '@/common/code'
import { get } from '@/common/httpServiceZQ'
import { done, type Result } from '@/common/result'

/** A dangerous step of a job, as the library has it. */
export interface RiskProcedure {
  id: string
  code?: string
  context?: string
  deviceName?: string
  specialityCode?: Code
  /** "01" high, "02" medium, "03" low. */
  riskLevel?: Code
  /** Codes joined by ";". */
  generalResult?: string
  otherResult?: string
  preventionMeasures?: string
  controlMeasures?: string
}

export const procedureLibrary = '/quv-pla/proceduresQuery/page'

export async function getProcedures(ids: string[]): Promise<Result<RiskProcedure[]>> {
  const reply = await get<{ items?: RiskProcedure[] }>(procedureLibrary, {
    page: 1,
    size: ids.length,
    isSelect: true,
    proceduresIds: ids,
  })
  return reply.success ? done(reply.data?.items ?? []) : reply
}

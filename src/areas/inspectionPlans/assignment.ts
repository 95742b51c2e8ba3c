import { dictionary, type DictionaryEntry } from '@/common/businessServiceZQ/dictionary'
import { havePowerPC } from '@/common/businessServiceZQ/permissions'
import { emit } from '@/common/events'
import { post, withQuery } from '@/common/httpServiceZQ'
import type { PersonPickItem } from '@/common/records'
import { refusalIn, type Result } from '@/common/result'

/** Somebody who is to inspect a day. */
export interface PlanInspector {
  personId: string
  personName: string
  personGroupPathName?: string
  /** In which role. */
  inspectionType?: string
  planId?: string
}

/** These persons are all who inspect the day in this role: who is not among them need not come any more. */
export async function assignInspectors(
  planId: string,
  inspectionType: string,
  inspectDate: string,
  people: readonly Pick<PlanInspector, 'personId'>[],
): Promise<Result<unknown>> {
  const reply = refusalIn(
    await post(withQuery('/quv-pla/plans/planId/inspections', { planId, _method: 'put' }), {
      inspectionType,
      inspectors: people.map(({ personId }) => ({ inspectDate, personId })),
    }),
  )
  if (reply.success) {
    emit('inspectUpLoad')
    emit('refreshHomeOnDutys')
  }
  return reply
}

const rights: Record<string, string> = { BY_SELF: 'DAILYPLA:NEW', BY_SAFETY: 'DAYINSPECTOR:NEW' }
/** The roles that the signed-in person may fill. */
export const rolesToFill = (): DictionaryEntry[] =>
  dictionary('InspectionType').filter(({ value }) => rights[value] && havePowerPC(rights[value]))

/** Whom the server offers for a role. */
export const codeOfRole = (type: string): string =>
  type === 'BY_SAFETY' ? 'CODE_SAFETY_PERSON' : 'CODE_SELF_PERSON'

export const inspectorFrom = (item: PersonPickItem): PlanInspector => ({
  personId: item.person?.id ?? item.personId ?? item.id ?? '',
  personName: item.person?.name ?? item.personName ?? item.name ?? '',
  personGroupPathName:
    item.personGroupPathName ?? item.groupPathName ?? item.worker?.organizationPathName ?? item.pathName,
})

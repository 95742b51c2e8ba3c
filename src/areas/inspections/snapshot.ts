import type { MediaItem } from '@/common/media'
import { write } from '@/common/storage'
import type { PageHandle } from '@/platform/pages'
import { remoteSource } from './kinds'

const forms = {
  inspection: ['pages/quorlin/onDuty/dealDutyPlan', { type: 1 }],
  problem: ['pages/quorlin/onDuty/findProblem', {}],
} as const

/** A picture from the live video of a day's work becomes an inspection, or the report of a problem. */
export async function openWithSnapshot(
  page: PageHandle,
  form: keyof typeof forms,
  planId: string,
  snapshot: MediaItem,
): Promise<void> {
  await write('inspectionData', { planId })
  await write('checkedPhoto', [{ ...snapshot, InspectionSource: remoteSource }])
  const [path, query] = forms[form]
  await page.open(path, { ...query, InspectionSource: remoteSource })
}

import type { Worker } from '@/common/businessServiceZQ/queries'
import type { Problem, Violation } from '@/common/findings'
import { useAppStore } from '@/common/store/appStore'
import { partOf } from '@/composables/useDraft'
import type { PageHandle } from '@/platform/pages'

/** What a finding's page learns of the record that it is written for. */
interface Opener {
  id?: string
  /** Under which name the record is kept while it is being written. */
  draft?: string
  type?: string
  speciality?: string
  /** Who works there, as far as it was known when the network went. */
  workers?: Worker[]
  /** Recorded already. */
  violations?: Violation[]
}
/** Has a violation written down for a record; a filed one gets it at once. */
export function askViolation(
  page: PageHandle,
  context: Opener,
  query: { planId?: string; supervisionRecordId?: string },
): Promise<Violation | undefined> {
  useAppStore().addDutyQuesData = { ...context }
  return page.open('pages/quorlin/onDuty/addDutyQuestion', { pageType: 1, ...query })
}
export const opener = (): Opener => useAppStore().addDutyQuesData as Opener

export const draftOfFinding = ({ draft, id = '' }: Opener, kind: 'problem' | 'violation'): string =>
  partOf(draft ?? id, kind)

/** Hands the finding back. Its draft goes only when the opener has it. */
export function handBack(page: PageHandle, finding: Problem | Violation, forget: () => unknown): void {
  page.answer(finding)
  setTimeout(forget)
}

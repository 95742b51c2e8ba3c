import { draftOf, dropDraft } from '@/composables/useDraft'
import { actionSheet } from '@/platform/ui'
import type { InspectionForm } from './record'

/** The draft of an inspection that was begun without an assignment. */
export const unassigned = 'inspection new'

export const draftOfAssigned = (id: string): string => `inspection ${id}`

/** Photos are of one site: do they belong to the inspection that is still unfinished? False when nobody said. */
export async function settleUnfinished(): Promise<boolean> {
  const begun = draftOf<InspectionForm>(unassigned)
  if (!begun) return true
  const chosen = await actionSheet(
    ['新建检查，删除上次填写的内容', '放进上次的检查'],
    `上次的检查还没有提交：${begun.content || begun.location || begun.signInTime}`,
  )
  if (chosen === 0) await dropDraft(unassigned)
  return chosen !== undefined
}

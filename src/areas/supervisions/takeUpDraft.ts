/*
 * Settles what a draft still holds once its visit is filed. The draft goes if the last try already
 * brought all of it to the server; otherwise the user adds it to the filed record or deletes it. A
 * failed move is told and the whole round starts again from the draft, until it succeeds, is
 * deleted or the sheet is left without a choice.
 */
import type { Request } from '@/common/locationSaveHelper/queue/kinds'
import { newAmong } from '@/common/operation'
import { done } from '@/common/result'
import { draftOf, dropDraft, formerOf, keepDraft } from '@/composables/useDraft'
import { lastTry, unsent } from '@/composables/useSend'
import type { PageHandle } from '@/platform/pages'
import { actionSheet, busy } from '@/platform/ui'
import { moveToFiled, openFiled, visitDraft } from './filedVisit'
import { entryOf, newRecord, withoutViolation, type SupervisionForm } from './record'
import { supervisionRoad } from './supervisionRoad'

/**
 * What was written of a visit on this phone, and is filed by now. The visit is no task any more, so that nothing else leads
 * to it than the filed record.
 */
export async function takeUpDraft(page: PageHandle, recordId: string): Promise<void> {
  const name = visitDraft(recordId)
  const begun = draftOf<Partial<SupervisionForm>>(name)
  if (!begun?.record) return
  const empty = { imageList: [], violations: [], sharers: [] }
  const form: SupervisionForm = { ...empty, ...begun, record: newRecord(begun.record) }
  const visit = () => entryOf(form, false)

  const last = lastTry<Request>(name)
  const found = last ? await supervisionRoad.traces(last.what) : done([])
  if (!found.success) return
  // Without a last try there are no traces, so nothing counts as sent and the draft can't be
  // dropped unasked.
  const sent = newAmong(found.data, last?.before).length ? last?.what : undefined
  if (sent && (await supervisionRoad.isAsSent({ ...visit(), queueId: '' }, sent))) return dropDraft(name)

  const chosen = await actionSheet(['补充到该督导记录', '删除这些内容'], '此前在本机填写的内容没有提交')
  if (chosen === 1) return dropDraft(name)
  if (chosen !== 0) return
  const moved = await busy('提交中...', () =>
    moveToFiled(recordId, visit(), sent, violation => {
      // A violation handed over here leaves the form and the kept draft, so the next round begins
      // without it.
      Object.assign(form, withoutViolation(form, violation))
      return keepDraft(name, form, { ...empty, ...formerOf(name) })
    }),
  )
  if (!moved.success) {
    unsent(moved.message)
    return takeUpDraft(page, recordId)
  }
  await dropDraft(name)
  openFiled(page.replace, recordId)
}

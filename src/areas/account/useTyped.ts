import { draftOf, useDraft } from '@/composables/useDraft'
import { useLeaveQuestion } from '@/composables/useLeaveQuestion'
import { now } from '@/platform/clock'
import { toast } from '@/platform/ui'

/** Later, whoever holds the phone may be somebody else. */
const patience = 15 * 60_000

/**
 * A phone may end the app while its user looks up the code in another one: what was typed is there again, but for
 * passwords. Answers how it is given up.
 */
export function useTyped(
  name: string,
  form: Record<string, unknown>,
  question: { isSent: () => boolean; content?: string },
): () => Promise<void> {
  const typed = () => {
    const { password: _, again: __, ...others } = form
    return others
  }
  const [empty, untyped] = [JSON.stringify(form), JSON.stringify(typed())]
  const begun = draftOf<{ typed: object; time: number }>(name)
  if (begun && Math.abs(now() - begun.time) < patience) {
    Object.assign(form, begun.typed)
    toast('已恢复上次未提交的内容')
  }
  const { forget } = useDraft(
    name,
    () => ({ typed: typed(), time: now() }),
    () => JSON.stringify(typed()) !== untyped,
  )
  useLeaveQuestion(() => !question.isSent() && JSON.stringify(form) !== empty, {
    ...question,
    leaving: forget,
  })
  return forget
}

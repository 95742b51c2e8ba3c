import { ref, type Ref } from 'vue'
import { draftOf, useDraft } from '@/composables/useDraft'
import { useLeaveQuestion } from '@/composables/useLeaveQuestion'
import { now } from '@/platform/clock'

/** Later, whoever holds the phone may be somebody else. */
const patience = 15 * 60_000

export interface Typed {
  forget: () => Promise<void>
  restored: Ref<boolean>
  clear: () => void
}

/**
 * A phone may end the app while its user looks up the code in another one: what was typed is there again, but for
 * passwords. `forget` gives it up. Whoever finds something of another person takes it away with `clear`.
 */
export function useTyped(
  name: string,
  form: Record<string, unknown>,
  question: { isSent: () => boolean; content?: string },
): Typed {
  const typed = () => {
    const { password: _, again: __, ...others } = form
    return others
  }
  const start = { ...form }
  const restored = ref(false)
  const [empty, untyped] = [JSON.stringify(form), JSON.stringify(typed())]
  const begun = draftOf<{ typed: object; time: number }>(name)
  if (begun && Math.abs(now() - begun.time) < patience) {
    Object.assign(form, begun.typed)
    restored.value = true
  }
  const { forget } = useDraft(
    name,
    () => ({ typed: typed(), time: now() }),
    () => JSON.stringify(typed()) !== untyped,
    undefined,
    () => true,
  )
  useLeaveQuestion(() => !question.isSent() && JSON.stringify(form) !== empty, {
    ...question,
    leaving: forget,
  })
  function clear() {
    Object.assign(form, start)
    restored.value = false
  }
  return { forget, restored, clear }
}

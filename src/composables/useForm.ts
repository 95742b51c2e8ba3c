import { reactive } from 'vue'
import { done, type Result } from '@/common/result'
import { toast } from '@/platform/ui'
import { draftOf, dropDraft, useDraft } from './useDraft'
import { useLeaveQuestion } from './useLeaveQuestion'
import { useLoaded } from './useLoaded'

/** A record on a form: a copy to work on, there as soon as all of it is loaded. Going back never loses what was typed. */
export function useForm<F extends object>(
  ask: () => Promise<Result<F>>,
  {
    draft = '',
  }: {
    /** Under this name it outlives the app, until it is saved or given up. */
    draft?: string
  } = {},
) {
  let before = ''
  const loaded = useLoaded<F>(async () => {
    const reply = await ask()
    if (!reply.success) return reply
    before = JSON.stringify(reply.data)
    const begun = draft && draftOf<F>(draft)
    if (begun) toast('已恢复上次未提交的内容')
    return done(reactive({ ...(JSON.parse(before) as F), ...begun }) as F)
  })
  const isChanged = () => loaded.phase === 'ready' && JSON.stringify(loaded.data) !== before
  const kept = draft ? useDraft<F>(draft, () => loaded.data!, isChanged) : undefined
  const { mayLeave } = useLeaveQuestion(isChanged, { leaving: () => kept?.forget() })
  return Object.assign(loaded, {
    isChanged,
    /** For a form in a tab that is out of view: whoever leaves the page is asked all the same. */
    mayLeave,
    /** The server has what the form shows. */
    async saved(): Promise<void> {
      before = JSON.stringify(loaded.data)
      if (draft) await dropDraft(draft)
    },
  })
}

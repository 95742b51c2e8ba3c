import { toValue, watch, type MaybeRefOrGetter } from 'vue'
import { done, failed, type Result } from '@/common/result'
import { usePage } from '@/platform/pages'
import { toast } from '@/platform/ui'
import { copy, isSame, startSince, type Change, type Rules } from './changes'
import { broughtUp, settled } from './disputes'
import { dropDraft, useDraft, withDraft } from './useDraft'
import { useLeaveQuestion } from './useLeaveQuestion'
import { useLoaded } from './useLoaded'

/** A record on a form: a copy to work on, there as soon as all of it is loaded. Going back never loses what was typed. */
export function useForm<F extends object>(
  ask: () => Promise<Result<F>>,
  {
    draft = '',
    ...rules
  }: {
    /** Under this name, made from the record's id, its changes outlive the app, until they are saved or given up. */
    draft?: MaybeRefOrGetter<string>
  } & Rules = {},
) {
  const page = usePage()
  let before = ''
  /** What went out last: it may have arrived without an answer. */
  let tried: F | undefined
  let disputed: Change[][] = []
  const loaded = useLoaded<F>(async () => {
    const reply = await ask()
    if (!reply.success) return reply
    before = JSON.stringify(reply.data)
    const begun = withDraft(toValue(draft), reply.data, rules)
    disputed = begun.disputed
    return done(begun.form)
  })
  const isThere = () => loaded.phase === 'ready' && !disputed.length
  const isChanged = () => isThere() && JSON.stringify(loaded.data) !== before
  const kept = draft
    ? useDraft<F>(
        draft,
        () => loaded.data!,
        isChanged,
        () => JSON.parse(before) as F,
        isThere,
      )
    : undefined
  watch(
    () => loaded.data,
    async () => {
      if (disputed.length) {
        if (!(await settled(page, disputed))) return
        disputed = []
        await kept?.save().catch(() => undefined)
      }
      if (isChanged()) toast('已恢复上次未提交的内容')
    },
  )
  const { mayLeave } = useLeaveQuestion(isChanged, {
    // Whoever goes back before the record is there has given up nothing.
    leaving: () => isThere() && kept?.forget(),
  })
  return Object.assign(loaded, {
    isChanged,
    /** Nothing of it is new to the server. */
    isUntouched: () => !rules.isNew && isSame(loaded.data, JSON.parse(before)),
    /** For a form in a tab that is out of view: whoever leaves the page is asked all the same. */
    mayLeave,
    draftName: () => toValue(draft),
    /**
     * The record as it is now, with the own changes laid over it: nothing that somebody else has written meanwhile is
     * undone. Where both changed the same, the user chooses.
     */
    async merged(): Promise<Result<F>> {
      if (rules.isNew) return done(loaded.data!)
      const reply = await ask()
      if (!reply.success) return reply
      const now = copy(reply.data)
      const start = startSince(JSON.parse(before) as F, now, tried)
      before = JSON.stringify(start)
      tried = copy(loaded.data!)
      if (isSame(start, now)) return done(loaded.data!)
      if (!(await broughtUp(page, loaded.data!, start, now, kept?.bundles(), rules)))
        return failed('unsent', '')
      before = JSON.stringify(reply.data)
      tried = copy(loaded.data!)
      return done(loaded.data!)
    },
    /** The server has what the form shows. */
    async saved(): Promise<void> {
      before = JSON.stringify(loaded.data)
      if (draft) await dropDraft(toValue(draft))
    },
  })
}

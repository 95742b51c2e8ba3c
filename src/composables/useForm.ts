import { reactive } from 'vue'
import { done, type Result } from '@/common/result'
import { useLeaveQuestion } from './useLeaveQuestion'
import { useLoaded } from './useLoaded'

/** A record on a form: a copy to work on, there as soon as all of it is loaded. Going back never loses what was typed. */
export function useForm<F extends object>(
  ask: () => Promise<Result<F>>,
  /** The user gives up what was typed. */
  leaving?: () => unknown,
) {
  let before = ''
  const loaded = useLoaded<F>(async () => {
    const reply = await ask()
    if (!reply.success) return reply
    before = JSON.stringify(reply.data)
    return done(reactive(JSON.parse(before) as F) as F)
  })
  const isChanged = () => loaded.phase === 'ready' && JSON.stringify(loaded.data) !== before
  useLeaveQuestion(isChanged, { leaving })
  return Object.assign(loaded, {
    isChanged,
    /** The server has what the form shows. */
    saved: () => void (before = JSON.stringify(loaded.data)),
  })
}

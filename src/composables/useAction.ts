import { ref } from 'vue'
import type { Failure, Result } from '@/common/result'
import { topPage } from '@/platform/pages/stack'
import { ask, busy, clearToast, holdToasts, lastRefusal, toast, type Question } from '@/platform/ui'
import { markField } from './useMark'

export interface Check {
  when: unknown
  toast: string
  /** The label of the field that is wrong: the page goes there and marks it. */
  field?: string
  /** Nothing is wrong yet, something is only missing. */
  lacks?: true
}

/** The first thing that is wrong, told to the user. */
export function foundProblem(checks: Check[]): boolean {
  const problem = checks.find(check => check.when)
  markField(problem?.field ?? '', problem?.toast ?? '')
  if (problem) toast(problem.toast, { icon: 'fail' })
  return !!problem
}

export interface Action<T> {
  checks?: () => Check[]
  question?: () => Question | undefined
  mask?: string
  send: () => Promise<Result<T>>
  done?: string
  /** The page stays, with another action under the same button: it rests for a moment, and `rests` tells so. */
  pauses?: boolean
  /** Reload, close the page, or whatever comes next. The action stays locked until it settles. */
  then?: (data: T) => unknown
  /** The client has told the user already; this is for what the page must do. */
  refused?: (failure: Failure) => unknown
}

/**
 * Checks, asks, sends and tells. A second tap does nothing; after a failure everything typed is still there. What changes
 * the server is sent by `useSend`, which also knows what became of it when the answer got lost.
 */
export function useAction<T, A extends unknown[]>(describe: (...given: A) => Action<T>) {
  const running = ref(false)
  const rests = ref(false)

  const run = async (...given: A): Promise<void> => {
    if (running.value) return
    running.value = true
    try {
      const action = describe(...given)
      if (foundProblem(action.checks?.() ?? [])) return
      const question = action.question?.()
      if (question && !(await ask(question))) return
      // What the last try was refused for.
      clearToast()
      const page = topPage()
      if (page) page.refusal = ''
      // A list that couldn't be read anew meanwhile would look like a failure of this.
      const { result, tell } = await busy(action.mask ?? '提交中...', () => holdToasts(action.send, true))
      if (!result.success) {
        // The client tells what a server refused, not that a record is missing. Something else may have failed beside.
        const reason = result.message || lastRefusal()
        tell()
        if (reason && reason !== lastRefusal()) toast(reason, { icon: 'fail' })
        await action.refused?.(result)
        if (page) page.refusal = lastRefusal()
        return
      }
      if (action.done) toast(action.done, { icon: 'success' })
      rests.value = !!action.pauses
      await action.then?.(result.data)
      if (action.pauses) await new Promise(resolve => setTimeout(resolve, 2000))
    } finally {
      running.value = rests.value = false
    }
  }
  return Object.assign(run, { running, rests })
}

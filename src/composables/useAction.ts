import { ref } from 'vue'
import { done, failed, type Failure, type Result } from '@/common/result'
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
  if (problem) toast(problem.toast)
  return !!problem
}

type Asks = () => Promise<boolean | undefined>

interface Action<T, Q extends Asks | undefined> {
  checks?: () => Check[]
  question?: () => Question | undefined
  mask?: string
  send: () => Promise<Result<T>>
  /**
   * Whether the server has what this action wants, nothing when it can't be asked. Answers get lost, and networks
   * repeat requests by themselves, so it is asked after a failure that the first copy may have caused. It goes by what
   * was sent: the user may write on before the next try.
   */
  isDone?: Q
  /** What was written. Who changes it before an earlier try proves to have arrived is told so. */
  content?: unknown
  done?: string
  /**
   * Reload, close the page, or whatever comes next. The action stays locked until it settles. There are no data when
   * only `isDone` told that it worked.
   */
  then?: (data: Q extends Asks ? T | undefined : T) => unknown
  /** The client has told the user already; this is for what the page must do. */
  refused?: (failure: Failure) => unknown
}

/** Checks, asks, sends and tells. A second tap does nothing; after a failure everything typed is still there. */
export function useAction<T, A extends unknown[], Q extends Asks | undefined = undefined>(
  describe: (...given: A) => Action<T, Q>,
) {
  const running = ref(false)
  /** The last try whose answer never came. */
  let lost: { given: A; isDone: Asks; text: string } | undefined

  /** Nothing when there was no such try, or when it has not arrived. */
  async function earlierTry(given: A, text: string): Promise<Result<undefined> | undefined> {
    if (!lost || given.some((each, at) => each !== lost?.given[at])) return undefined
    const { isDone, text: sent } = lost
    const { result: there, tell } = await holdToasts(isDone)
    if (there === undefined) {
      tell()
      return failed('unanswered', '')
    }
    lost = undefined
    if (there && sent !== text)
      await ask({ content: '此前已提交成功，之后修改的内容没有提交', showCancel: false })
    return there ? done() : undefined
  }

  async function sendOnce({ send, isDone, content }: Action<T, Q>, given: A): Promise<Result<unknown>> {
    if (!isDone) return send()
    const text = JSON.stringify(content) ?? ''
    const earlier = await earlierTry(given, text)
    if (earlier) return earlier
    const { result, tell } = await holdToasts(send)
    const isOpen = !result.success && (result.why === 'refused' || result.why === 'unanswered')
    if (isOpen && (await holdToasts(isDone)).result) return done()
    // It may still be under way.
    if (isOpen && result.why === 'unanswered') lost = { given, isDone, text }
    tell()
    return result
  }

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
      const result = await busy(action.mask ?? '提交中...', () => sendOnce(action, given))
      if (!result.success) {
        await action.refused?.(result)
        if (page) page.refusal = lastRefusal()
        return
      }
      if (action.done) toast(action.done, { icon: 'success' })
      await action.then?.(result.data as Parameters<NonNullable<typeof action.then>>[0])
    } finally {
      running.value = false
    }
  }
  return Object.assign(run, { running })
}

import { ref } from 'vue'
import { sendingOnce } from '@/common/httpServiceZQ/repeats'
import { done, failed, type Failure, type Result, type SentNote } from '@/common/result'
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

/** The same text as long as nobody writes on. Sending leaves its own marks on the photos. */
export const textOf = (written: unknown): string =>
  JSON.stringify(written, (member, value: unknown) =>
    ['fileId', 'address'].includes(member) ? undefined : value,
  ) ?? ''

/** What was chosen anew is the same when it says the same; the tap itself says nothing. */
const isSameGiven = (one: unknown, other: unknown) =>
  one === other || one instanceof Event || textOf(one) === textOf(other)

type Asks = () => Promise<boolean | undefined>

export interface Action<T, Q extends Asks | undefined> {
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
  /** What the user wrote. Who changes it before an earlier try proves to have arrived is told so. */
  content?: unknown
  /** What comes next, in place of `then`, when an earlier try has arrived but not what was changed since. */
  outdated?: () => unknown
  /** Where it is noted that something went out. A form keeps it in its draft, so that it outlives the app. */
  memory?: SentNote
  done?: string
  /** The page stays, with another action under the same button: it rests for a moment, and `rests` tells so. */
  pauses?: boolean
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
  const rests = ref(false)
  /** The last try, as long as it may still arrive. */
  let last: { given: A; memory: SentNote; isDone: Asks; outdated?: () => unknown } | undefined
  const own: SentNote = {}

  /** Whether an earlier try has arrived, and what was written then; nothing when there was none. */
  async function earlierTry(given: A, isDone: Asks, memory: SentNote, isWatched: boolean) {
    const { sent } = memory
    const isOther =
      !!last && (last.memory !== memory || last.given.some((each, at) => !isSameGiven(each, given[at])))
    // A note of one's own is of the last try alone.
    if (sent === undefined || (isOther && memory === own)) return undefined
    const asked = (!isOther && last?.isDone) || isDone
    let { result: there, tell } = await holdToasts(asked)
    // Where nobody watches the content, it may have been changed since, and is still to be sent.
    if (there && !isWatched && asked !== isDone) ({ result: there, tell } = await holdToasts(isDone))
    if (there === undefined) tell()
    else memory.sent = undefined
    return { there, sent }
  }

  async function sendOnce({ send, isDone, content, memory = own, outdated }: Action<T, Q>, given: A) {
    if (!isDone) return { result: await send() }
    const text = textOf(content)
    const earlier = await earlierTry(given, isDone, memory, content !== undefined)
    if (earlier?.there) return { result: done(), isOutdated: earlier.sent !== text }
    if (earlier && earlier.there === undefined) return { result: failed('unanswered', '') }
    last = { given, memory, isDone, outdated }
    memory.sent = text
    const { result, tell } = await holdToasts(() => sendingOnce(isDone, send))
    const why = result.success ? '' : result.why
    const asks = why === 'refused' || why === 'unanswered'
    const there = asks && (await holdToasts(isDone)).result
    // It may still be under way.
    if (there || !(why === 'unanswered' || there === undefined)) memory.sent = undefined
    if (there) return { result: done() }
    tell()
    return { result }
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
      const { result, isOutdated } = await busy(action.mask ?? '提交中...', () => sendOnce(action, given))
      if (isOutdated) {
        await ask({ content: '此前已提交成功，之后修改的内容没有提交', showCancel: false })
        // After a new start of the app there is no last try.
        const { outdated } = last ?? action
        if (outdated) return void (await outdated())
      }
      if (!result.success) {
        await action.refused?.(result)
        if (page) page.refusal = lastRefusal()
        return
      }
      if (action.done) toast(action.done, { icon: 'success' })
      rests.value = !!action.pauses
      await action.then?.(result.data as Parameters<NonNullable<typeof action.then>>[0])
      if (action.pauses) await new Promise(resolve => setTimeout(resolve, 2000))
    } finally {
      running.value = rests.value = false
    }
  }
  return Object.assign(run, { running, rests })
}

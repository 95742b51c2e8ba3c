import { sendingOnce } from '@/common/httpServiceZQ/repeats'
import { verdictOn } from '@/common/locationSaveHelper/queue/verdict'
import {
  fateOf,
  makesRecord,
  newAmong,
  orStay,
  type Operation,
  type Reply,
  type Rest,
  type Sent,
  type Trail,
} from '@/common/operation'
import { done, failed, gotNoAnswer, refusalIn, type Failure, type Result } from '@/common/result'
import { ask, holdToasts, toast } from '@/platform/ui'
import { copy, isSame } from './changes'
import { useAction, type Action } from './useAction'
import { draftOf, dropDraft, keepDraft, noteArrival, partOf } from './useDraft'

/** Where it is noted: with a draft it outlives the app. */
interface Note<W> {
  read: () => Sent<W> | undefined
  write: (sent?: Sent<W>) => Promise<void>
}
function noteOf<W>(draft: string): Note<W> {
  const name = partOf(draft, 'sent')
  return {
    read: () => draftOf<Sent<W>>(name),
    async write(sent) {
      if (sent) await keepDraft(name, sent).catch(() => undefined)
      else if (draftOf(name)) await dropDraft(name)
    },
  }
}
/**
 * What went out under this name, as long as its answer is missing. A form begins with it: proposals made anew would look
 * like changes.
 */
export function lastTry<W>(draft: string): Sent<W> | undefined {
  const sent = noteOf<W>(draft).read()
  return sent?.isOver ? undefined : sent
}

function ownNote<W>(): Note<W> {
  let own: Sent<W> | undefined
  return { read: () => own, write: async sent => void (own = sent) }
}

export { holds } from './changes'

/** What has become of it, and its new traces. */
async function lookUp<W>(operation: Operation<W, unknown>, sent: Sent<W>, reply?: Reply) {
  const { traces, about, tellsLess } = operation
  const { what, before, trail } = sent
  const isAsked = traces && (before || reply !== 'refused')
  const found = isAsked ? await traces(copy(what), { ...trail }) : done([])
  const since = found.success ? newAmong(found.data, before) : []
  const tried = { before, found, reply, isNobodys: !!about, tellsLess: tellsLess?.(copy(what), since) }
  return { fate: fateOf(tried), found: since }
}

/** The same, once the server had its time and the user was asked: what is found then is his. */
async function findFate<W>(operation: Operation<W, unknown>, sent: Sent<W>, answer?: Failure) {
  const reply = answer && (answer.why === 'refused' ? 'refused' : 'unanswered')
  let { fate, found } = await lookUp(operation, sent, reply)
  if (fate === 'send' && !reply && (await operation.untilDone?.(sent.trail)))
    ({ fate, found } = await lookUp(operation, sent))
  if (fate !== 'ask') return { fate, found }
  const isOwn = await ask({
    title: operation.about?.(copy(sent.what), found) ?? '',
    content: `${reply === 'refused' && answer?.message ? `${answer.message}\n` : ''}服务器上有一条相同的记录，是刚才提交的吗？`,
    confirmText: '是',
    cancelText: '不是',
  })
  if (isOwn) return { fate: 'done' as const, found }
  sent.before = [...(sent.before ?? []), ...found]
  return { fate: reply === 'unanswered' ? ('wait' as const) : ('send' as const), found }
}

/** Two records where one was made. */
async function noticeDoubles<W>(operation: Operation<W, unknown>, sent: Sent<W>) {
  const { found } = (await holdToasts(() => lookUp(operation, sent))).result
  if (found.length < 2) return
  const remove = operation.doubles!.remove
  const title = operation.about?.(copy(sent.what), found) ?? ''
  const content = `服务器上有 ${found.length} 条相同的新记录，可能是网络重复提交`
  if (!remove) return void (await ask({ title, content: `${content}，请核对`, showCancel: false }))
  if (!(await ask({ title, content, confirmText: '删除重复的', cancelText: '都保留' }))) return
  for (const each of found.slice(1)) if (!(await remove(each)).success) return
  toast('已删除重复的记录', { icon: 'success' })
}

export interface Arrived<W, T> {
  what: W
  /** What the server answered; nothing when only its traces tell that it has arrived. */
  data?: T
  /** These traces. */
  found?: string[]
  /** It was changed after it had arrived, and what was changed has not gone out. */
  isOutdated?: boolean
}

/** Nothing has gone out: it couldn't be asked what is there, or that forbids it. */
export function unsent(message = ''): Failure {
  const text = message || '请求失败，请稍后再试'
  toast(text, { icon: 'fail' })
  return failed('unsent', text)
}

/** Where somebody in between has answered, the server may still be at work on it. */
function judged<T>(given: Result<T>): Result<T> {
  const reply = refusalIn(given)
  return !reply.success && reply.status && verdictOn(reply) === 'open'
    ? { ...reply, why: 'unanswered' }
    : reply
}

/** The note of what has arrived stays: until its form is given up as well, nothing else keeps it from going out again. */
async function sendOnce<W, T>(
  operation: Operation<W, T>,
  note: Note<W>,
  build: () => Promise<Result<W>> | Result<W>,
): Promise<Result<Arrived<W, T>>> {
  const built = await build()
  if (!built.success) return built
  const what = copy(built.data)
  const earlier = note.read()
  if (earlier && !earlier.isOver) {
    const { fate, found } = (await holdToasts(() => findFate(operation, earlier))).result
    if (fate === 'wait') return unsent()
    if (fate === 'done') {
      const isOutdated = !isSame(what, earlier.what)
      const question = operation.another?.(what, earlier.what)
      if (question && !(await ask(question))) return failed('unsent', '')
      if (!question && (!isOutdated || makesRecord(operation, earlier.what)))
        return done({ what: earlier.what, found, isOutdated })
    }
  }

  const { traces } = operation
  const known = operation.before?.(what)
  const asked = known || !traces ? undefined : (await holdToasts(() => traces(what, {}))).result
  // Nobody could tell later whether it has arrived.
  if (asked?.success === false && gotNoAnswer(asked)) return unsent(asked.message)
  const there = asked ? (asked.success ? asked.data : undefined) : (known ?? [])
  const past = earlier?.isOver ? earlier.before : earlier?.past
  const before = there && [...there, ...(past ?? [])]
  const sent: Sent<W> = { what, before, trail: {}, ...(past && { past }) }
  await note.write(sent)
  const learn = (learned: Trail) => {
    Object.assign(sent.trail, learned)
    return note.write(sent)
  }
  const isThere = async () => !!sent.before && !!(await lookUp(operation, sent)).found.length
  const { result, tell } = await holdToasts(() =>
    sendingOnce(isThere, async () => judged(await operation.send(copy(what), learn))),
  )
  if (result.success) {
    if (operation.doubles) await noticeDoubles(operation, sent)
    return done({ what, data: result.data })
  }
  const mayHold = result.why === 'refused' || result.why === 'unanswered'
  const { fate, found } = mayHold
    ? (await holdToasts(() => findFate(operation, sent, result))).result
    : { fate: 'send' }
  if (fate === 'done') return done({ what, found })
  // It may still be under way.
  const over = past && { ...sent, before: past, isOver: true }
  await note.write(fate === 'wait' ? sent : over)
  const theirs = result.why === 'refused' && (await holdToasts(async () => operation.others?.(what))).result
  if (!theirs) tell()
  else toast(theirs, { icon: 'fail' })
  return theirs ? { ...result, message: theirs } : result
}

/** One step of an action of several: sent as by `useSend`, and noted under this name until `writeDown` is through. */
export async function sendStep<W, T>(
  operation: Operation<W, T>,
  draft: string,
  build: () => Promise<Result<W>>,
  writeDown?: () => Promise<unknown>,
): Promise<Result<Arrived<W, T>>> {
  const note = noteOf<W>(draft)
  const reply = await sendOnce(operation, note, build)
  if (!reply.success) return reply
  await writeDown?.()
  await note.write()
  return reply
}

/** Whether it has arrived since. The app ended, or the page was left, before the answer came. */
export async function arrivedSince<W>(operation: Operation<W, unknown>, draft: string): Promise<boolean> {
  const sent = lastTry<W>(draft)
  return !!sent && (await holdToasts(() => findFate(operation, sent))).result.fate === 'done'
}

/** A form, as `useForm` gives it. */
interface SentForm<F> {
  draftName: () => string
  merged: () => Promise<Result<F>>
  saved: () => Promise<void>
  isUntouched?: () => boolean
}

export type Sending<W, T, F> = Operation<W, T> &
  Pick<Action<unknown>, 'checks' | 'question' | 'mask' | 'done' | 'pauses' | 'refused'> & {
    /**
     * The form that it comes from: `build` gets its record, with the own changes laid over what the server has by now.
     * What went out is noted in its draft, which is given up when the server has it.
     */
    form?: SentForm<F>
    /**
     * Under this name it outlives the app that something went out. Made from the id of what it is about; a second step of a
     * form has a part of its draft.
     */
    draft?: string
    /** What goes out; a step has nothing to say. Files go up here, each once; the time of sending is no part of it. */
    build?: (record: F) => Promise<Result<W>> | Result<W>
    /** Reload, close the page, or whatever comes next. There are no data when only a trace tells that it worked. */
    then?: (data: T | undefined, arrived: Arrived<W, T>) => unknown
    /** In place of `then`, when an earlier try has arrived but not what was changed since: that rest stays on the form. */
    keepRest?: (arrived: Arrived<W, T>) => unknown
    /** The same where it depends on what was changed. Nothing when it has seen to all: then what went out stays noted. */
    rest?: (arrived: Arrived<W, T>) => Promise<Rest<() => unknown> | undefined>
  }

/**
 * Checks, asks, sends and tells, as `useAction`, and says "done" only of what this person sent. After a refusal the user
 * reads the server's words; without an answer the next tap first asks what became of this one.
 */
export function useSend<W, T, A extends unknown[], F = undefined>(
  describe: (...given: A) => Sending<W, T, F>,
) {
  const own = ownNote<W>()
  return useAction((...given: A) => {
    const { form, draft, build, then, keepRest, rest, done: told, ...action } = describe(...given)
    const { checks, question, mask, pauses, refused } = action
    // What nobody has changed, or a colleague too, is there before it goes out.
    const before = (what: W) => (form?.isUntouched?.() ? undefined : action.before?.(what))
    let note = own
    let name = ''
    return {
      ...{ checks, question, mask, pauses, refused },
      async send() {
        name = draft || form?.draftName() || ''
        if (name) note = noteOf(name)
        return sendOnce({ ...action, before }, note, async () => {
          const record = form ? await form.merged() : done(undefined as F)
          return record.success ? (build?.(record.data) ?? done(undefined as W)) : record
        })
      },
      async then(arrived: Arrived<W, T>) {
        if (arrived.isOutdated) {
          const content = '此前已提交成功，之后修改的内容没有提交'
          const plain = keepRest ? { here: () => keepRest(arrived) } : { none: orStay(content) }
          const left = rest ? await rest(arrived) : plain
          if (!left) return
          if ('here' in left) {
            await ask({ content, showCancel: false })
            // Of the form's next try the former one is no trace.
            const { before = [], ...sent } = note.read()!
            await note.write({ ...sent, before: [...before, ...arrived.found!], isOver: true })
            return left.here()
          }
          // It never goes out as a second record.
          if (!(await ask(left.none))) return
        } else if (told) toast(told, { icon: 'success' })
        noteArrival(name)
        await form?.saved()
        await note.write()
        return then?.(arrived.data, arrived)
      },
    }
  })
}

import type { Question } from '@/platform/ui'
import { codeText, type CodeLike } from './code'
import { done, gotNoAnswer, isGone, refusalIn, type Result } from './result'

/** What an operation learned on its way, as the id of a command that it has created. It is noted with what went out. */
export type Trail = Record<string, string>

/**
 * Something that changes the server. It sees nothing but `what`: what goes out, as it was at the tap.
 *
 * Answers get lost, networks repeat requests, and a refusal can be meant for the second copy. What proves that this try
 * has arrived is a trace that is there now and was not there before.
 */
export interface Operation<W, T = unknown> {
  send: (what: W, learn: (learned: Trail) => Promise<void>) => Promise<Result<T>>
  /**
   * What may have come of it on the server: the ids of records that hold all that was sent, or the value that a step
   * sets together with who set it. `listed` and `valued` say nearly all of them.
   */
  traces?: (what: W, trail: Trail) => Promise<Result<string[]>>
  /**
   * Where a server takes its time: no trace of an earlier try proves that it won't come. Waits until it would be there, and
   * tells whether it had to.
   */
  untilDone?: (trail: Trail) => Promise<boolean>
  /** The traces that the page knows already; none where only this try can leave one. Else they are asked for. */
  before?: (what: W) => string[] | undefined
  /** It makes a record: what is written after a try that has arrived doesn't go out as a second one. */
  makes?: boolean | ((what: W) => boolean)
  /** Asked where what is written now can be another record, beside the `former` one that has arrived. */
  another?: (what: W, former: W) => Question | undefined
  /**
   * For records that don't tell whose they are. The user reads this about one, made of what was sent and of the traces
   * that are new, and says whether it is his.
   */
  about?: (what: W, found: string[]) => string
  /**
   * These new traces tell less than what was sent, or not by whom: after a refusal they can be somebody else's, and the user
   * is asked. Ids of files that were uploaded for this try alone leave no doubt.
   */
  tellsLess?: (what: W, found: string[]) => boolean
  /** What a colleague did in its place, told after a refusal, as 已由他人处理. */
  others?: (what: W) => Promise<string | undefined>
  /**
   * No service tells a repeated request from a second one: two new records are told of. `remove` takes the second one
   * away, where no colleague can have made it.
   */
  doubles?: { remove?: (trace: string) => Promise<Result<unknown>> }
}

/** What went out, until its fate is known. */
export interface Sent<W> {
  what: W
  /** What was there before; nothing where the server wouldn't say. */
  before?: string[]
  trail: Trail
  /** It has arrived, and the form went on as a new record: only what came of it counts. */
  isOver?: boolean
  /** What came of such tries of the form. */
  past?: string[]
}

/** What was written after the record had arrived, or where somebody else was first. */
export type Rest<H> =
  /** Nothing of it can be sent: the user reads why, and whoever agrees gives it up. */
  | { none: Question }
  /** It goes on here, as a record of its own. */
  | { here: H }
/** Who wants to keep what he wrote stays with it. */
export const orStay = (content: string): Question => ({
  content,
  confirmText: '知道了',
  cancelText: '留下查看',
})

/**
 * What is to become of something that went out. send: it isn't there, and may go out again. done: it has arrived.
 * ask: something is there, and only a person can tell whether it is this. wait: nobody can say yet.
 */
export type Fate = 'send' | 'done' | 'ask' | 'wait'

/** How a try has ended. */
export type Reply = 'refused' | 'unanswered'

interface Try {
  /** The traces that were there before; nothing where the server wouldn't say. */
  before?: string[]
  /** Those that are there now. A question that is refused proves nothing. */
  found: Result<string[]>
  /** Nothing about an earlier one. */
  reply?: Reply
  /** Its traces don't tell whose they are. */
  isNobodys?: boolean
  /** They tell less than what was sent. */
  tellsLess?: boolean
}

export const makesRecord = <W>({ makes }: Pick<Operation<W>, 'makes'>, what: W): boolean =>
  typeof makes === 'function' ? makes(what) : !!makes

export const newAmong = (found: string[], before: string[] = []): string[] =>
  found.filter(each => !before.includes(each))

export function fateOf({ before, found, reply, isNobodys, tellsLess }: Try): Fate {
  // Without knowing what was there before, only the server's own answer counts.
  if (reply === 'refused' && !before) return 'send'
  const missing = reply === 'unanswered' ? 'wait' : 'send'
  if (!found.success) return gotNoAnswer(found) ? 'wait' : missing
  if (!newAmong(found.data, before).length) return missing
  return !before || isNobodys || (tellsLess && reply === 'refused') ? 'ask' : 'done'
}

/** The ids of records that hold what was sent. */
export const listed = <R>(
  reply: Result<R[]>,
  idOf: (row: R) => CodeLike,
  isMeant: (row: R) => unknown,
): Result<string[]> => {
  const rows = refusalIn(reply)
  return rows.success ? done(rows.data.filter(isMeant).map(row => codeText(idOf(row)))) : rows
}

/** The value that a step sets; nothing as long as it isn't set. */
export const valued = <R>(reply: Result<R>, valueOf: (record: R) => string | boolean | undefined) => {
  const record = refusalIn(reply)
  if (!record.success) return record
  const value = valueOf(record.data)
  return done(value ? [String(value)] : [])
}

/** A step without any content is done when its state is reached, by whomever: nothing of it could be lost. */
export const reached = <R, W = unknown>(
  ask: (what: W) => Promise<Result<R>>,
  isReached: (record: R, what: W) => unknown,
) => ({
  before: (): string[] => [],
  traces: async (what: W) => valued(await ask(what), record => !!isReached(record, what)),
})

/** Something is taken away: asked for, it isn't there any more. */
export const removed = (ask: () => Promise<Result<unknown>>) => ({
  before: (): string[] => [],
  async traces(): Promise<Result<string[]>> {
    const reply = await ask()
    if (reply.success) return done([])
    return isGone(reply) ? done(['gone']) : reply
  },
})

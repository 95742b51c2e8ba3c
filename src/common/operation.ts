import { codeText, type CodeLike } from './code'
import { done, isGone, type Result } from './result'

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
  makes?: boolean
  /**
   * For records that don't tell whose they are. The user reads this about one, made of what was sent and of the traces
   * that are new, and says whether it is his.
   */
  about?: (what: W, found: string[]) => string
  /** What a colleague did in its place, told after a refusal, as 已由他人处理. */
  others?: (what: W) => Promise<string | undefined>
  /**
   * No service tells a repeated request from a second one: two new records are told of. `remove` takes the second one
   * away, where no colleague can have made it.
   */
  doubles?: { remove?: (trace: string) => Promise<Result<unknown>> }
}

/** The ids of records that hold what was sent. */
export const listed = <R>(
  reply: Result<R[]>,
  idOf: (row: R) => CodeLike,
  isMeant: (row: R) => unknown,
): Result<string[]> =>
  reply.success ? done(reply.data.filter(isMeant).map(row => codeText(idOf(row)))) : reply

/** The value that a step sets; nothing as long as it isn't set. */
export const valued = <R>(reply: Result<R>, valueOf: (record: R) => string | boolean | undefined) => {
  if (!reply.success) return reply
  const value = valueOf(reply.data)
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

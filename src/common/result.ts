type Why = 'refused' | 'unsent' | 'unanswered' | 'cancelled'

/** Refused by the file service, or lost by the phone. */
export interface UnfitFile {
  path: string
  /** Its record can't go without one. */
  isNeeded?: boolean
}

export interface Failure {
  success: false
  why: Why
  message: string
  status?: number
  body?: unknown
  /** The file service couldn't cope, and has judged nothing. */
  isTrouble?: boolean
  /** This file wasn't taken. */
  file?: UnfitFile
}

export type Result<T = undefined> = { success: true; data: T } | Failure

export function done(): Result
export function done<T>(data: T): Result<T>
export function done(data?: unknown): Result<unknown> {
  return { success: true, data }
}

export function failed(why: Why, message: string, more: { status?: number; body?: unknown } = {}): Failure {
  return { success: false, why, message, ...more }
}

/** The main server also says no inside a reply that went well: to what writes, that is a refusal. */
export function refusalIn<T>(reply: Result<T>): Result<T> {
  const body = (reply.success ? reply.data : undefined) as
    { success?: unknown; message?: unknown } | undefined
  if (body?.success !== false) return reply
  return failed('refused', typeof body.message === 'string' && body.message ? body.message : '请求失败', {
    status: 200,
    body,
  })
}

/** Some services send nothing in place of an empty list, or of a record in one. */
export const listOf = <T>(reply: Result<T[] | null | undefined>): Result<T[]> =>
  reply.success ? done((reply.data || []).filter(row => row !== null)) : reply

/** Others send nothing where they have no such record. */
export const foundOf = <T>(reply: Result<T | null | undefined>): Result<T> =>
  reply.success && (reply.data === undefined || reply.data === null)
    ? failed('refused', '没有找到相关记录')
    : (reply as Result<T>)

/** For what a page loads: an answer that can't be read counts as a failure, after which it offers another try. */
export async function readable<T>(ask: () => Promise<Result<T>>): Promise<Result<T>> {
  try {
    return await ask()
  } catch (error) {
    console.error(error)
    return failed('refused', '数据无法读取')
  }
}

/** The answers of several requests, or the first failure among them. */
export async function together<T extends unknown[]>(
  ...requests: { [K in keyof T]: Promise<Result<T[K]>> }
): Promise<Result<T>> {
  const results: Result<unknown>[] = await Promise.all(requests)
  const data: unknown[] = []
  for (const result of results) {
    if (!result.success) return result
    data.push(result.data)
  }
  return done(data as T)
}

/** The user has been told; the question may well have a good answer. */
export const gotNoAnswer = (reply: Result<unknown>): boolean =>
  !reply.success && (reply.why === 'unanswered' || reply.why === 'cancelled')

/**
 * Whether a record that was asked for is not there any more; nothing when the server couldn't or wouldn't say. A plain no
 * can have any reason.
 */
export function isGone(reply: Result<unknown>): boolean | undefined {
  if (reply.success) return false
  const { code, success } = (reply.body ?? {}) as { code?: unknown; success?: unknown }
  if (String(code).startsWith('BUS/')) return true
  const status = Number(reply.status)
  const isTrouble = [401, 403, 408, 429].includes(status) || status >= 500 || success !== undefined
  // What comes without JSON was said by somebody in between.
  return isTrouble || typeof reply.body === 'string' || gotNoAnswer(reply) ? undefined : true
}

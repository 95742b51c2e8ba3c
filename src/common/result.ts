export type Why = 'refused' | 'unsent' | 'unanswered' | 'cancelled'

export interface Failure {
  success: false
  why: Why
  message: string
  status?: number
  body?: unknown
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

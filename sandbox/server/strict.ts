import type { Json, Refusal } from './routes'

/** A strict sandbox answers only what the servers promise, in the form that an app is most likely to forget. */
export const strict = process.env.STRICT === '1'

const saysNothing = (value: unknown) =>
  value === null || value === undefined || value === '' || (Array.isArray(value) && !value.length)

/** As JSON: a member without a value is there as null, or is not there at all. */
export const written = (content: unknown): string =>
  JSON.stringify(content, function (this: unknown, name: string, value: unknown) {
    if (!strict) return value ?? null
    return name && !Array.isArray(this) && saysNothing(value) ? undefined : value
  })

/** The main server says no with a code; its HTTP status tells nothing but that. */
export function refusalOf({ status, message, more }: Refusal, path: string): [status: number, body: Json] {
  const isCoded =
    strict && /^\/(quv-|common)/.test(path) && !more.status_code && !path.includes('device_code')
  if (!isCoded) return [status, { status, message, success: false, ...more }]
  const code = more.code ?? (more.status ? 'SYS/INTERNAL_SERVER_ERROR' : 'BUS/REFUSED')
  return [500, { code, message }]
}

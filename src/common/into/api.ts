import { appAgent, messageOf, type Options } from '@/common/httpServiceZQ'
import { plainSender, type PlainRequest } from '@/common/plainHttp'
import { done, failed, type Result } from '@/common/result'
import { toast } from '@/platform/ui'
import { settings } from '@/settings'

// The tool server: the second server of the safety tools. It takes no token; paths and queries name the user by
// `toolUserId()`.

/** Both tool servers want these. */
export function contentHeaders({ method, form }: PlainRequest): Record<string, string> {
  if (method === 'GET') return { 'Content-Type': 'application/json', 'Access-Control-Allow-Origin': '*' }
  return form
    ? {
        'X-Requested-With': 'XMLHttpRequest',
        'Content-Type': 'application/x-www-form-urlencoded; charset=UTF-8',
      }
    : { 'Content-Type': 'application/json; charset=UTF-8' }
}

export const baseUrl = settings.toolServer

const isYes = (success: unknown) => success === true || Number(success) === 1
interface Verdict {
  success?: unknown
  code?: unknown
}
/** It also says no inside a reply of status 200: by `success`, or by a `code` beside it or beside the data. */
function isRefusal(body: unknown): boolean {
  const { success, code, ...others } = (body ?? {}) as Verdict
  const isSaid = success !== undefined && success !== null
  return (isSaid && !isYes(success)) || (Number(code) >= 400 && (isSaid || 'data' in others))
}

const request = plainSender({
  base: () => baseUrl,
  headers: asked => ({ ...contentHeaders(asked), 'App-Agent': appAgent() }),
  read: ({ status, body }, { quiet }) => {
    if (status === 200 && !isRefusal(body)) return done(body)
    const trouble = status === 500 ? '服务器内部错误' : ''
    if (trouble && !quiet) toast(trouble, { isAside: true })
    return failed('refused', messageOf(body) || trouble, { status, body })
  },
})

/** The body of the reply, whose form each path fixes. */
export const toolServer = {
  get: <T>(path: string, query: object = {}, options: Pick<Options, 'quiet'> = {}) =>
    request<T>('GET', path, { ...query }, options),
  post: <T>(path: string, body: object, options: { form?: boolean } = {}) =>
    request<T>('POST', path, Array.isArray(body) ? body : { ...body }, options),
}

/** By which member a change tells that it was taken; some tell nothing but a refusal. */
export type Told = 'success' | 'code' | 'refusals'
/** What came of a change. Stores and complaints tell it by a `code` of 200 alone. */
export function outcomeOf(reply: Result<unknown>, by: Told = 'success'): Result<unknown> {
  if (!reply.success || by === 'refusals') return reply
  const { success, code } = (reply.data ?? {}) as Verdict
  const isTaken = by === 'code' ? Number(code) === 200 : isYes(success)
  return isTaken ? reply : failed('refused', messageOf(reply.data))
}

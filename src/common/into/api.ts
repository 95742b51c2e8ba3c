import { appAgent, messageOf } from '@/common/httpServiceZQ'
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

const request = plainSender({
  base: () => baseUrl,
  headers: asked => ({ ...contentHeaders(asked), 'App-Agent': appAgent() }),
  read: ({ status, body }) => {
    if (status === 200) return done(body)
    if (status === 500) toast('服务器内部错误')
    return failed('refused', messageOf(body), { status, body })
  },
})

/** The body of the reply, whose form each path fixes. */
export const toolServer = {
  get: <T>(path: string, query: object = {}) => request<T>('GET', path, { ...query }),
  post: <T>(path: string, body: object, options: { form?: boolean } = {}) =>
    request<T>('POST', path, Array.isArray(body) ? body : { ...body }, options),
}

/** Whether the server has saved what was sent. It refuses inside a reply of status 200, often without a word. */
export function isSaved(reply: Result<unknown>): boolean {
  const { success, code } = ((reply.success && reply.data) || {}) as { success?: unknown; code?: unknown }
  return success === true || Number(success) === 1 || Number(code) === 200
}

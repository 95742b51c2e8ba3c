import { failed, type Result } from '@/common/result'
import { send, type HttpAnswer } from '@/platform/http'
import { busy } from '@/platform/ui'
import {
  currentSession,
  unansweredText,
  withFreshToken,
  type Method,
  type Options,
  type RequestContent,
} from './httpServiceZQ'

export interface PlainRequest extends Options {
  method: Method
  url: string
  data: RequestContent
  /** The body is a form instead of JSON. */
  form: boolean
}

/** What is special about a server that is asked without an envelope. */
export interface PlainServer {
  base: () => string
  headers: (request: PlainRequest) => Record<string, string>
  /** Whether it was refused for an expired token, where status and code don't say so. */
  meetsExpired?: (answer: HttpAnswer) => boolean
  /** What an answer means. */
  read: (answer: HttpAnswer, request: PlainRequest) => Result<unknown>
  tellUnanswered?: (text: string, request: PlainRequest) => void
}

/** Members without a value stay behind; the empty text is a value. */
const fieldsOf = (data: RequestContent): string =>
  new URLSearchParams(
    Object.entries(data)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([name, value]) => [name, String(value)]),
  ).toString()

function addressOf({ method, url, data }: PlainRequest): string {
  const fields = method === 'GET' ? fieldsOf(data) : ''
  return fields ? `${url}${url.includes('?') ? '&' : '?'}${fields}` : url
}

export interface PlainOptions extends Options {
  loading?: boolean
  form?: boolean
}

/** Plain requests to one server, without an envelope. An expired token is renewed once. Each is answered, once. */
export const plainSender =
  (server: PlainServer) =>
  async <T = unknown>(
    method: Method,
    path: string,
    data: RequestContent = {},
    { loading = false, form = false, ...options }: PlainOptions = {},
  ): Promise<Result<T>> => {
    const session = currentSession()
    const request = { method, url: server.base() + path, data, form, ...options }
    const exchange = () =>
      withFreshToken(
        () =>
          send({
            method,
            url: addressOf(request),
            body: method === 'GET' ? undefined : form ? fieldsOf(data) : JSON.stringify(data),
            headers: server.headers(request),
          }),
        { makes: method === 'POST', meetsExpired: server.meetsExpired },
      )
    const answer = await (loading ? busy('加载中...', exchange) : exchange())
    if (session !== currentSession()) return failed('cancelled', '')
    if (answer.answered) return server.read(answer, request) as Result<T>
    const text = unansweredText(answer.timedOut)
    server.tellUnanswered?.(text, request)
    return failed('unanswered', text)
  }

import { failed, type Result } from '@/common/result'
import { send } from '@/platform/http'
import { busy, toast } from '@/platform/ui'
import { settings } from '@/settings'
import {
  currentSession,
  getCurrentUrl,
  getDomaiName,
  getUrlHeard,
  messageOf,
  unansweredText,
  withQuery,
  type Method,
  type QueryValue,
  type RequestContent,
} from './httpServiceZQ'

/** What the device server answers with. */
export interface DeviceReply<T> {
  success: true
  message?: string
  result?: T
}

/** Plain requests: no envelope, and an expired token is an ordinary refusal. */
async function httpRequest(
  showLoading: boolean,
  url: string,
  data: RequestContent,
  method: Method,
): Promise<Result<unknown>> {
  const asking = currentSession()
  const isGet = method === 'GET'
  const exchange = () =>
    send({
      method,
      url: isGet ? withQuery(url, data as Record<string, QueryValue>) : url,
      body: isGet ? undefined : JSON.stringify(data),
      headers: getUrlHeard(data, url),
    })
  const answer = await (showLoading ? busy('加载中...', exchange) : exchange())
  if (asking !== currentSession()) return failed('cancelled', '')
  if (!answer.answered) {
    const text = unansweredText(answer.timedOut)
    toast(`${text}V ${settings.version}`)
    return failed('unanswered', text)
  }
  const { status, body } = answer
  if (status === 200 || status === 201) return { success: true, data: body }
  const message = messageOf(body)
  if (message && status !== 404) toast(`${message} 当前版本：${settings.version}`)
  return failed('refused', message, { status, body })
}

let base: string | undefined

/**
 * A request to the server of cameras, locks and cabinet doors. A reply without its own `success` is a refusal, whose
 * `message` has not been shown yet.
 */
export async function autoBaseHttpRequest<T = unknown>(
  showLoading: boolean,
  path: string,
  data: RequestContent,
  method: Method,
): Promise<Result<DeviceReply<T>>> {
  base ??= `${getDomaiName()}/smartDevice`
  const reply = await httpRequest(showLoading, base + path, data, method)
  if (!reply.success) return reply
  const body = reply.data as DeviceReply<T> | null
  return body?.success
    ? { success: true, data: body }
    : failed('refused', messageOf(body), { status: 200, body })
}

/** The same plain road to a path of the main server, for looking up scanned codes. */
export const autoZQHttpRequest = <T = unknown>(
  showLoading: boolean,
  path: string,
  data: RequestContent,
  method: Method,
): Promise<Result<T>> =>
  httpRequest(
    showLoading,
    getCurrentUrl() + path,
    path.includes('quv-sl') ? { ...data, '@client': 'APP' } : data,
    method,
  ) as Promise<Result<T>>

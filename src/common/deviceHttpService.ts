import { done, failed, type Result } from '@/common/result'
import { toast } from '@/platform/ui'
import { settings } from '@/settings'
import {
  getCurrentUrl,
  getDomaiName,
  requestHeaders,
  messageOf,
  type Method,
  type Options,
  type RequestContent,
} from './httpServiceZQ'
import { plainSender, type PlainServer } from './plainHttp'

/** What the device server answers with. */
interface DeviceReply<T> {
  success: true
  message?: string
  result?: T
}

/** Why something was refused, for pages to tell: also where the server has no words for it. */
const reasonOf = (body: unknown) => messageOf(body) || '请求失败'

const plain: Omit<PlainServer, 'base'> = {
  headers: request => requestHeaders(request.data, request.url, request),
  read: ({ status, body }, { quiet }) => {
    if (status === 200 || status === 201) return done(body)
    const message = messageOf(body)
    if (message && status !== 404 && !quiet)
      toast(`${message} 当前版本：${settings.version}`, { icon: 'fail', isAside: true })
    return failed('refused', reasonOf(body), { status, body })
  },
  tellUnanswered: (text, { quiet }) => quiet || toast(`${text}V ${settings.version}`, { isAside: true }),
}

let base: string | undefined
const sendToDevices = plainSender({ ...plain, base: () => (base ??= `${getDomaiName()}/smartDevice`) })
const sendToMain = plainSender({ ...plain, base: () => getCurrentUrl() })

/**
 * A request to the server of cameras, locks and cabinet doors. A reply without its own `success` is a refusal, whose
 * `message` has not been shown yet.
 */
export async function askDeviceServer<T = unknown>(
  loading: boolean,
  path: string,
  data: RequestContent,
  method: Method,
  options?: Options,
): Promise<Result<DeviceReply<T>>> {
  const reply = await sendToDevices<DeviceReply<T> | null>(method, path, data, { loading, ...options })
  if (!reply.success) return reply
  return reply.data?.success
    ? done(reply.data)
    : failed('refused', reasonOf(reply.data), { status: 200, body: reply.data })
}

/** @public @alias */
export const autoBaseHttpRequest = askDeviceServer

/** The same plain road to a path of the main server, for looking up scanned codes. */
export const autoZQHttpRequest = <T = unknown>(
  loading: boolean,
  path: string,
  data: RequestContent,
  method: Method,
  options?: Options,
): Promise<Result<T>> =>
  sendToMain<T>(method, path, path.includes('quv-sl') ? { ...data, '@client': 'APP' } : data, {
    loading,
    ...options,
  })

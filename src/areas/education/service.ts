import { getCurrentUrl, getToken, type Method } from '@/common/httpServiceZQ'
import { plainSender } from '@/common/plainHttp'
import { done, failed, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { restartAt } from '@/platform/pages'
import { toast } from '@/platform/ui'

/** What the education service answers with, also when it says no. */
export interface Reply<T> {
  /** 0 is a yes, 3 an expired sign-in. */
  code: number
  msg?: string
  data?: T
}
const expiredCode = 3
export type Data = Record<string, unknown>

/** Who asks. */
export const getUser = () => ({ id: personInfo()?.id, token: getToken() })

const senderWith = (headers: () => Record<string, string>) =>
  plainSender({
    base: () => `${getCurrentUrl()}/`,
    headers: () => ({ 'Content-Type': 'application/json', 'App-Agent': 'QUV-JOV/1.0', ...headers() }),
    meetsExpired: ({ status, body }) =>
      status === 401 || (body as Reply<unknown> | undefined)?.code === expiredCode,
    // The status tells nothing; without a record it was not the service that answered.
    read: ({ status, body }) =>
      typeof body === 'object' && body ? done(body) : failed('unanswered', '', { status, body }),
  })
const send = senderWith(() => ({ _at: getToken() }))

/** How a request names its user, and what becomes of the answer. */
interface Manner {
  user?: (data: Data, id: string | undefined) => Data
  /** Says when the network failed. */
  tells?: true
  /** An expired sign-in leads to the sign-in page. */
  expires?: true
  /** Only a yes is an answer, and what it brought is all that counts. */
  opens?: true
  anonymous?: true
}
export const twice = (data: Data, id: string | undefined) => ({ ...data, UserId: id, currentUserId: id })
const sendUnnamed = senderWith(() => ({}))

export const asks =
  ({ user = data => data, tells, expires, opens, anonymous }: Manner) =>
  async <T>(path: string, data: Data = {}, method: Method = 'POST'): Promise<Result<T>> => {
    const reply = await (anonymous ? sendUnnamed : send)<Reply<unknown>>(
      method,
      path,
      user(data, getUser().id),
    )
    if (!reply.success) {
      if (tells && reply.why === 'unanswered') toast('网络不稳定请重试')
      return reply
    }
    const { code, msg = '', data: brought } = reply.data
    if (expires && code === expiredCode) {
      toast('会话超时，即将跳转登录界面')
      restartAt('pages/comm/login')
      return failed('cancelled', '')
    }
    if (!opens) return done(reply.data as T)
    if (code === 0) return done(brought as T)
    if (msg) toast(msg)
    return failed('refused', msg)
  }

/** The ways in which pages of this service ask. Lessons use the first. */
export const request = asks({ user: twice })

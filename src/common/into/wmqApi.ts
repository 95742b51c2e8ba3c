import {
  appAgent,
  currentSession,
  getDomaiName,
  getToken,
  messageOf,
  type Method,
  type RequestContent,
} from '@/common/httpServiceZQ'
import { plainSender, type PlainOptions } from '@/common/plainHttp'
import { done, failed, type Result } from '@/common/result'
import { latestReading } from '@/common/session/readings'
import { peek, write } from '@/common/storage'
import { within } from '@/platform/patience'
import { toast } from '@/platform/ui'
import { contentHeaders } from './api'

/** Who the signed-in person is to the tool servers. */
export interface WmqCurrentUser {
  currentUserId?: string
  currentAccount?: string
  currentRealName?: string
  currentOrgId?: string
  currentOrgPath?: string
  /** The kind of the organisation, as a code. */
  currentOrgBmxz?: string
}

/** A page of a list. */
export interface WmqPage<R> {
  records?: R[]
  total?: number
  pages?: number
}

const identityHeaders = (user: WmqCurrentUser) => ({
  currentUserId: user.currentUserId ?? '',
  currentAccount: user.currentAccount ?? '',
  currentRealName: encodeURI(user.currentRealName ?? ''),
  currentOrgId: user.currentOrgId ?? '',
  currentOrgPath: encodeURI(user.currentOrgPath ?? ''),
  currentOrgBmxz: user.currentOrgBmxz ?? '',
})

interface Reply {
  success?: boolean | number
  result?: unknown
}

const request = plainSender({
  base: () => getDomaiName(),
  headers: asked => {
    const token = getToken()
    const user = peek('currentUser')
    return {
      ...contentHeaders(asked),
      ...(token && { Authorization: `Bearer ${token}`, 'App-Agent': appAgent() }),
      ...(user && identityHeaders(user)),
    }
  },
  read: ({ status, body }) => {
    const { success = true, result } = (body ?? {}) as Reply
    return status === 200 && success ? done(result) : failed('refused', messageOf(body), { status, body })
  },
})

/** The reading of the person after which this service was asked. */
let knownSince = latestReading()

async function fetchCurrentUser(zqUserId: string): Promise<Result<WmqCurrentUser | undefined>> {
  const query = { userId: '', zqUserId }
  const reading = latestReading()
  const reply = await request<WmqCurrentUser | undefined>('GET', '/wmq/api/login/getUserInfo', query)
  if (!reply.success) return reply
  if (!reply.data) return failed('refused', '未查到用户信息')
  knownSince = reading
  await write('currentUser', reply.data)
  return reply
}

/** The reading of the person after which somebody has waited in vain. */
let silentSince = -1

/** Who was known stays so as long as no answer comes: a weak network holds people up for that once. */
export async function orKnown<T>(asking: Promise<Result<T>>, known?: T): Promise<Result<T>> {
  if (!known) return asking
  const reading = latestReading()
  const reply = await within(silentSince === reading ? 0 : 4000, asking, undefined)
  if (!reply) silentSince = reading
  return reply?.success || reply?.why === 'cancelled' ? reply : done(known)
}

let asking: { session: number; reply: ReturnType<typeof fetchCurrentUser> } | undefined

/** Asked for once after each reading of the person, or `anew`; calls that start together share the question. */
export async function getCurrentUser(anew = false): Promise<Result<WmqCurrentUser | undefined>> {
  const known = peek('currentUser')
  const zqUserId = peek('zqUserId')
  if (!zqUserId || (known && !anew && knownSince === latestReading())) return done(known)
  const session = currentSession()
  if (asking?.session !== session) {
    const own = { session, reply: fetchCurrentUser(zqUserId) }
    asking = own
    void own.reply.then(() => asking === own && (asking = undefined))
  }
  return orKnown(asking!.reply, anew ? undefined : known)
}

/** How the tool server knows the person. That both servers mean the same id is told nowhere: change it here. */
export const toolUserId = (): string => peek('currentUser')?.currentUserId ?? ''

/**
 * A request to the tool-management service, answered with the `result` of its reply. What it refuses, the user has been
 * told; other failures only where somebody waits for the answer, as a list tells them by itself.
 */
async function httpResponse<T>(
  path: string,
  method: Method,
  data: RequestContent = {},
  options: PlainOptions = {},
): Promise<Result<T>> {
  const user = await getCurrentUser()
  const reply = user.success ? await request<T>(method, path, data, options) : user
  if (reply.success || reply.why === 'cancelled') return reply
  if (!options.quiet && (reply.status === 200 || method !== 'GET' || options.loading))
    toast(reply.message || '请求失败，请稍后再试', { icon: 'fail', isAside: true })
  return reply
}

export const wmqRequest = {
  get: <T>(path: string, query: object = {}, options?: PlainOptions) =>
    httpResponse<T>(path, 'GET', { ...query }, options),
  post: <T = unknown>(path: string, body: object, options?: PlainOptions) =>
    httpResponse<T>(path, 'POST', Array.isArray(body) ? body : { ...body }, options),
}

import { addErrorData } from '@/common/errorLog'
import { done, failed, type Failure, type Result } from '@/common/result'
import { hearServerDay } from '@/common/serverDay'
import { now } from '@/platform/clock'
import { getEnvironment } from '@/platform/environment'
import { send, type HttpAnswer, type NoAnswer } from '@/platform/http'
import { topPage } from '@/platform/pages/stack'
import { busy, toast } from '@/platform/ui'
import { settings } from '@/settings'
import { getCurrentUrl, getToken, isFullUrl, isOwnServer, routedUrl } from './addresses'
import { decryptRes, encryptAndAddHeader, isSealed } from './envelope'
import { queryOfData } from './query'
import { firstHasArrived } from './repeats'

/** Members that steer the client and travel to the server too: where it expects them. Else there are `Options`. */
export interface RequestData {
  /** A second tap within three seconds is held back. */
  submissionControl?: unknown
  /** As `anonymous`. */
  noToken?: '1'
  /** As `quiet`. */
  noErrorMessage?: '1'
  /** A request of the app's own log service, which may be sent before anybody signed in. */
  insertLogs?: unknown
  [member: string]: unknown
}
/** Some calls take a list of ids or records. */
export type RequestContent = RequestData | readonly unknown[]
export type Method = 'GET' | 'POST' | 'PUT'

/** How the client treats a request. Nothing of it reaches the server. */
export interface Options {
  /** No toast tells of a failure: the caller does, or nobody has to know. */
  quiet?: boolean
  /** Without the token, for who may not be signed in. */
  anonymous?: boolean
  /**
   * Whether the server has it already. Asked before a request that met an expired token goes out again: the network may
   * have repeated it, and its first copy arrived in time.
   */
  isTaken?: () => Promise<Result<boolean>>
}

interface Request {
  url: string
  data: RequestContent
  method: Method
  options: Options
  /** Whose request it is. */
  session: number
}

const plainPaths = ['/quv-app', '/file-server', '/app-version', '/smartDevice']
const expired = ['2001', '2004']
const quietPages = ['pages/comm/meZQ', 'pages/comm/userInfo']

// --- one session after the other -------------------------------------------------------------------------------

let session = 0
/** From now on somebody else is signed in: replies to what was asked before are dropped. */
export const startSession = (): void => void session++
/** For work of several requests that belongs to one person: it ends when this number changes. */
export const currentSession = (): number => session

let signInAgain: () => Promise<unknown> = () => Promise.resolve()
let signingIn: Promise<unknown> | undefined
/** Session hands in how an expired token is renewed. */
export const setReLogin = (renew: () => Promise<unknown>): void => void (signInAgain = renew)

/** Once for all who met it. Another request may have renewed the token while this one was under way. */
async function renewToken(used: string): Promise<void> {
  if (used !== getToken()) return
  await (signingIn ??= signInAgain().finally(() => {
    signingIn = undefined
  }))
}

const isExpired = (body: unknown) => expired.includes(String(memberOf(body, 'status_code')))

/**
 * For requests that don't take the client's own road, as uploads: what met an expired token is sent once more with a new
 * one. Something new that has arrived by now, as the network repeats requests, has only lost its answer.
 */
export async function withFreshToken(
  exchange: () => Promise<HttpAnswer | NoAnswer>,
  {
    makes = false,
    meetsExpired = ({ status, body }) => status === 401 || isExpired(body),
  }: { makes?: boolean; meetsExpired?: (answer: HttpAnswer) => boolean } = {},
): Promise<HttpAnswer | NoAnswer> {
  const asking = session
  const usedToken = getToken()
  const answer = await exchange()
  if (!answer.answered || !meetsExpired(answer)) return answer
  await renewToken(usedToken)
  if (asking === session && makes && (await firstHasArrived())) return { answered: false, timedOut: false }
  return asking === session ? exchange() : answer
}

// --- a second tap ----------------------------------------------------------------------------------------------

const lastSubmissions = new Map<string, number>()

function isSecondTap(url: string): boolean {
  const time = Math.floor(now() / 1000) * 1000
  // Either way: a clock that was set back must not hold anything back for long.
  if (Math.abs(time - (lastSubmissions.get(url) ?? 0)) <= 3000) return true
  lastSubmissions.set(url, time)
  return false
}

// --- one request -----------------------------------------------------------------------------------------------

/** How requests name this app. */
export const appAgent = (): string => (getEnvironment() === 'WX' ? 'QUV-JOV/1.0' : 'QUV/1.0')

export function requestHeaders(
  data: RequestContent = {},
  url = '',
  { anonymous = 'noToken' in data }: Options = {},
): Record<string, string> {
  const headers: Record<string, string> = {
    'Content-Type': 'application/json;charset=UTF-8',
    'App-Agent': appAgent(),
  }
  const token = getToken() || ('insertLogs' in data ? settings.logToken : '')
  if (!anonymous && isOwnServer(url)) headers.Authorization = `Bearer ${token}`
  return headers
}

/** @public @alias */
export const getUrlHeard = requestHeaders

const isList = (data: RequestContent): data is readonly unknown[] => Array.isArray(data)

/** A copy: the caller's own record stays whole. Lists travel as they are. */
const withoutEmptyText = (data: RequestContent): RequestContent =>
  isList(data) ? data : Object.fromEntries(Object.entries(data).filter(([, value]) => value !== ''))

const memberOf = (body: unknown, name: string): unknown =>
  typeof body === 'object' && body !== null ? (body as Record<string, unknown>)[name] : undefined

/** What the server says in its reply; empty when it says nothing. */
export const messageOf = (body: unknown): string => {
  const said = memberOf(body, 'message')
  return typeof said === 'string' ? said : ''
}

export const versionText = `当前版本:${settings.version} ${settings.buildNumber}`

/** The end of the path. What follows it can be personal, and the log is shared. */
const nameOf = (url: string) => url.split('?')[0]!.split('/').pop()

function report(request: Request, type: string, entry: string, shown: string | undefined): void {
  const { quiet = 'noErrorMessage' in request.data } = request.options
  if (shown && !quiet) toast(shown, { icon: 'fail', isAside: true })
  addErrorData(type, entry)
}

function refused(request: Request, status: number, body: unknown): Failure {
  const { url } = request
  if (status === 400 && url.includes('device_code')) return failed('refused', '', { status, body })
  const message = messageOf(body) || '请求失败'
  const text = `${message}  ${versionText}`
  const quiet =
    signingIn !== undefined ||
    // Signing in tells by itself, in the user's language.
    url.includes('/oauth/token') ||
    url.includes('wmq/api') ||
    (status === 500 && quietPages.includes(topPage()?.path ?? ''))
  report(request, '接口错误信息1', `${nameOf(url)} ${text}`, quiet ? undefined : text)
  return failed('refused', message, { status, body })
}

export const unansweredText = (timedOut: boolean): string =>
  timedOut ? '请求超时，请稍后再试' : '请求失败，请稍后再试'

function unanswered(request: Request, timedOut: boolean): Failure {
  const message = unansweredText(timedOut)
  const entry = `${nameOf(request.url)} ${message}`
  report(request, '接口错误信息2', entry, message)
  return failed('unanswered', message)
}

const isWebPage = (body: unknown) => typeof body === 'string' && /^\s*<(!doctype|html)\b/i.test(body)

/** What sets a record a second time does no harm. Papers that are added to one would be there twice. */
const isNew = ({ method, url }: Request) =>
  method === 'POST' && (!url.includes('_method=') || url.includes('/materials'))

async function exchange(request: Request, renewed: boolean): Promise<Result<unknown>> {
  const { method, data, options } = request
  const headers = requestHeaders(data, request.url, options)
  // As at the first sign-in: an expired token would be refused again.
  if (renewed && request.url.includes('/oauth/token')) headers.Authorization = 'Bearer '
  const asked = method === 'GET' && !isList(data) ? queryOfData(request.url, data) : request.url
  const content = method === 'GET' ? {} : data
  const plain = plainPaths.some(path => request.url.includes(path)) || !isOwnServer(request.url)
  const sealed = plain ? undefined : encryptAndAddHeader(asked, content)
  const usedToken = getToken()
  const answer = await send({
    method,
    url: sealed?.url ?? asked,
    body: method === 'GET' ? undefined : (sealed?.body ?? JSON.stringify(content)),
    headers: { ...headers, ...sealed?.headers },
  })
  if (!answer.answered) return unanswered(request, answer.timedOut)
  // A network that wants a sign-in answers in the server's place, and knows no better what day it is than the phone.
  if (isOwnServer(request.url) && !isWebPage(answer.body)) hearServerDay(answer.headers.date)

  let body: unknown
  try {
    body = isSealed(answer.body) ? decryptRes(answer.body) : answer.body
  } catch {
    return refused(request, answer.status, { message: '服务器返回的数据无法读取' })
  }
  // Not the server: a network that wants a sign-in, or a proxy that says the service is being maintained.
  if (answer.status === 200 && isWebPage(body)) return unanswered(request, false)
  if (answer.status === 200) return done(body)
  if (!renewed && isExpired(body)) {
    if (request.url.includes('/oauth/token')) return exchange(request, true)
    await renewToken(usedToken)
    const taken = request.session === session ? await options.isTaken?.() : undefined
    if (taken?.success === false) return taken
    if (taken?.data) return done()
    // Whoever sends it asks the same after a failure, and tells that it is done.
    const asks = isNew(request) && !options.isTaken && request.session === session
    if (asks && (await firstHasArrived())) return unanswered(request, false)
    // What one person sent never goes out again in the name of the next.
    return request.session === session ? exchange(request, true) : failed('cancelled', '')
  }
  return refused(request, answer.status, body)
}

/** Every request is answered, once: also one that was held back, refused, or met an expired token. */
async function httpRequest<T>(
  loading: boolean,
  url: string,
  given: RequestContent,
  method: Method,
  options: Options = {},
): Promise<Result<T>> {
  const request = { url, method, options, session, data: withoutEmptyText(given) }
  if ('submissionControl' in given && isSecondTap(url)) {
    const message = '操作过于频繁，本次没有提交，请稍后再试'
    toast(message, { icon: 'fail' })
    return failed('unsent', message)
  }
  const work = () => exchange(request, false)
  const result = await (loading ? busy('加载中', work) : work())
  // After a failure the next tap is meant.
  if (!result.success) lastSubmissions.delete(url)
  return request.session === session ? (result as Result<T>) : failed('cancelled', '')
}

/** The call that pages and services use. `path` is a path of the main server or a full address. */
export function autoBaseHttpRequest<T = unknown>(
  showLoading: boolean,
  path: string,
  data: RequestContent,
  method: Method,
  options?: Options,
): Promise<Result<T>> {
  const members = path.includes('quv-sl') ? { ...data, '@client': 'APP' } : data
  return httpRequest<T>(
    showLoading,
    isFullUrl(path) ? path : getCurrentUrl() + path,
    members,
    method,
    options,
  )
}

/** For paths that name no server. */
export const autoHttpRequest = <T = unknown>(
  showLoading: boolean,
  path: string,
  data: RequestContent,
  method: Method = 'POST',
): Promise<Result<T>> => httpRequest<T>(showLoading, routedUrl(path), data, method)

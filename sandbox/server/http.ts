/*
 * Runs the sandbox's HTTP server: paths that match `serverPaths` go to the registered routes, all
 * others to the app's static files. `handle` reads the request, applies the troubles switched on
 * for it, finds the person by token, opens the envelope and calls the route, and `answer` writes
 * the result, sealed or plain. Refusals thrown on the way become replies in one place. The world,
 * the ids already answered and the reply counter are shared by all requests.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import { createWorld, type World } from '../world'
import { openRequest, sealReply } from './envelope'
import { serverPaths } from './paths'
import { findRoute, refuse, Refusal, type Call, type Json } from './routes'
import { refusalOf, written } from './strict'
import { serveApp } from './static'
import { now, setSwitches, switches, troubleFor } from './switches'
import { accountOf, expireTokens } from './tokens'

const isForServers = new RegExp(serverPaths)
const plainPaths = ['/quv-app', '/file-server', '/app-version', '/smartDevice', '/sandbox']

export let world: World
const missing = new Set<string>()

async function read(request: IncomingMessage): Promise<Buffer> {
  const pieces: Buffer[] = []
  for await (const piece of request) pieces.push(piece as Buffer)
  return Buffer.concat(pieces)
}

/**
 * Study paths learn of an expired login from code 3 in a reply of status 200, the others from
 * status 401.
 */
const expired = (path: string): never => {
  if (path.startsWith('/vexa-study')) throw new Refusal(200, '登录超时', { code: 3, msg: '登录超时' })
  throw new Refusal(401, '登录已过期，请重新登录', { status_code: 2001 })
}

let replies = 0
function answer(response: ServerResponse, path: string, status: number, content: unknown): void {
  if (content instanceof Answer) {
    response
      .writeHead(content.status ?? status, { 'content-type': content.type, ...content.headers })
      .end(content.body)
    return
  }
  // The servers seal a reply to a sealed question where they choose to, so the app must understand both.
  const asked = response.req.headers.key
  // The counter moves only for sealed questions outside `plainPaths`, because the tests before it
  // cut the expression short. Such replies alternate: the first, at 0, is plain, the second, at 1,
  // sealed.
  const plain = !asked || plainPaths.some(begin => path.startsWith(begin)) || replies++ % 2 === 0
  response.writeHead(status, { 'content-type': 'application/json;charset=UTF-8' })
  if (path.startsWith('/sandbox')) response.end(JSON.stringify(content))
  else response.end(written(plain ? content : sealReply(content)))
}

/** A reply that is not JSON. */
export class Answer {
  constructor(
    readonly type: string,
    readonly body: string | Buffer,
    readonly headers: Record<string, string> = {},
    readonly status?: number,
  ) {}
}

/** Sealed requests have an id of their own, by which the servers know a second copy. */
const answered = new Set<string>()
/**
 * Remembers the id while it asks, so a request counts as repeated even if its first try was
 * refused. Requests without an id never count.
 */
function isRepeated(requestId: string | undefined): boolean {
  if (!requestId) return false
  const isKnown = answered.has(requestId)
  answered.add(requestId)
  return isKnown
}

function tellApp(response: ServerResponse, account: string | undefined): void {
  // The app takes this for a time in China. The invented world's days are those of this machine, wherever it stands.
  const fromChina = (new Date().getTimezoneOffset() + 480) * 60_000
  // On a machine at UTC the offset is 0, so 480 minutes are taken off: 10:00 goes out as 02:00
  // GMT, which is 10:00 in China. On a machine in China the two cancel out.
  response.setHeader('date', new Date(now() - fromChina).toUTCString())
  response.setHeader('x-sandbox-clock', String(switches.clockAhead))
  const own = world.people.find(person => person.account === account)?.position
  // An undefined switch leaves the person's own position, while null overrides it and is sent as
  // 'unknown'.
  const position = switches.position === undefined ? own : switches.position
  if (position !== undefined) response.setHeader('x-sandbox-position', position?.join() ?? 'unknown')
}

/** For whoever watches the traffic: the reply may be sealed, and some services refuse inside a reply of status 200. */
const tellRefusal = (response: ServerResponse, message: string) =>
  void response.setHeader('x-sandbox-refusal', encodeURIComponent(message))

/** Browsers ask again by themselves where nothing has come back yet. */
const breakOff = (response: ServerResponse) =>
  void response.writeHead(200).write('{', () => response.destroy())

async function handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
  const url = new URL(request.url ?? '/', 'http://sandbox')
  const path = decodeURIComponent(url.pathname)
  if (!isForServers.test(path)) return serveApp(path, request, response)

  const method = request.method ?? 'GET'
  const headers = request.headers as Record<string, string>
  const raw = await read(request)
  // Handled before any trouble is looked up, so a switch that makes requests fail can't block the
  // request that turns it off.
  if (path === '/sandbox/switch') {
    const given = JSON.parse(raw.toString()) as Json
    setSwitches(given)
    if (given.reset) world = createWorld(now())
    if (given.expireTokens) expireTokens()
    return answer(response, path, 200, { ok: true })
  }

  const asked = `${method} ${path}`
  // The request is lost before anything is carried out; with `loseAnswer` the route runs first and
  // only its reply is lost.
  if (troubleFor('loseRequest', asked)) return breakOff(response)
  const trouble = troubleFor('fail', asked)
  const lost = troubleFor('loseAnswer', asked)
  const twice = troubleFor('twice', asked)
  if (switches.slow) await new Promise(resolve => setTimeout(resolve, switches.slow))
  // Lessons bring the bare token.
  const token =
    headers.authorization?.replace('Bearer ', '') || headers._at || url.searchParams.get('token') || ''
  const account = accountOf(token, now())
  // Headers must be set before a reply begins, and this place covers refusals too.
  tellApp(response, account)
  try {
    if (trouble?.body) return answer(response, path, trouble.status ?? 200, trouble.body)
    if (trouble) refuse(trouble.status ?? 500, trouble.message ?? '服务异常', 'SYS/INTERNAL_SERVER_ERROR')
    const found = findRoute(method, path)
    if (!found) {
      const name = `${method} ${path}`
      if (!missing.has(name)) console.warn(`not on this sandbox: ${name}`)
      missing.add(name)
      refuse(404, `沙盒没有此接口：${name}`)
    }
    const person = world.people.find(each => each.account === account)
    if (!found.open && !person) expired(path)
    const text = headers['content-type']?.startsWith('multipart/') ? '' : raw.toString()
    // `person` can be undefined in open routes, despite the type; the others have been refused by
    // now. Uploads reach the route through `raw`, as their text was left empty.
    const call: Call = {
      ...openRequest(headers, url.searchParams, text),
      method,
      path,
      headers,
      raw,
      person: person!,
      world,
      now: now(),
    }
    const answerOnce = () => {
      if (method !== 'GET' && isRepeated(headers.requestid)) refuse(400, '重复请求')
      return found.answer(call)
    }
    // The second run meets `isRepeated`: with a `requestid` it is refused and that refusal is the
    // reply, without one the route runs twice.
    if (twice) await answerOnce()
    const content = await answerOnce()
    if (lost) return breakOff(response)
    const { success, message } = (content ?? {}) as { success?: unknown; message?: string }
    if (success === false || success === 0) tellRefusal(response, message ?? '')
    answer(response, path, 200, content)
  } catch (error) {
    if (!(error instanceof Refusal)) console.error(method, path, error)
    const refusal = error instanceof Refusal ? error : new Refusal(500, '服务异常')
    tellRefusal(response, refusal.message)
    const [status, body] = refusalOf(refusal, path)
    // A status set for the trouble wins over the one that `refusalOf` chooses.
    answer(response, path, trouble?.status ?? status, body)
  }
}

export function startServer(port: number): Promise<number> {
  world = createWorld(now())
  // Catches what `handle` throws outside its own try, such as a path that can't be decoded, and
  // closes the connection.
  const server = createServer(
    (request, response) => void handle(request, response).catch(() => response.destroy()),
  )
  return new Promise((resolve, reject) => {
    server.on('error', (error: NodeJS.ErrnoException) => {
      // If 8080 is taken, 8081 is tried next, and so on, so callers must use the returned port.
      // Port 0 lets the system choose and isn't counted up.
      if (error.code === 'EADDRINUSE' && port) server.listen(++port)
      else reject(error)
    })
    server.on('listening', () => resolve((server.address() as { port: number }).port))
    server.listen(port)
  })
}

/*
 * Drives the HTTP client from the call of a page down to a fake network and back: sealing, renewal
 * of the token, repeated taps, change of person, messages and log. Both key pairs are real, so the
 * fake server can open requests and seal replies. Tests share `net`: they set its `reply`, and
 * read what was asked, shown and logged. Clock and token live there too, so a test can move time
 * or let a token expire.
 */
import { generateKeyPairSync } from 'node:crypto'
import { beforeEach, expect, it, vi } from 'vitest'
import type { HttpAnswer, NoAnswer } from '@/platform/http'

const keyPair = (bits: number) =>
  generateKeyPairSync('rsa', {
    modulusLength: bits,
    publicKeyEncoding: { type: 'spki', format: 'pem' },
    privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
  })
/**
 * Hoisted for the mock of the settings, and filled below, since the pairs can't be generated
 * before the imports have run.
 */
const keys = vi.hoisted(() => ({
  server: { publicKey: '', privateKey: '' },
  app: { publicKey: '', privateKey: '' },
}))
Object.assign(keys, { server: keyPair(1024), app: keyPair(1024) })

interface Asked {
  url: string
  method: string
  body?: string
  headers: Record<string, string>
}
const net = vi.hoisted(() => ({
  time: 1_000_000,
  token: 'old',
  toasts: [] as string[],
  logged: [] as string[],
  days: [] as (string | undefined)[],
  asked: [] as Asked[],
  // Without a reply of its own, a test meets a network that doesn't answer.
  reply: (_: Asked): HttpAnswer | NoAnswer => ({ answered: false, timedOut: false }),
}))

vi.mock('@/settings', () => ({
  settings: {
    server: '',
    version: '1.0.0',
    buildNumber: 81,
    signText: 's',
    // A getter, so that the keys are read when they are used and not while they are still empty.
    get keys() {
      return { serverPublic: keys.server.publicKey, appPrivate: keys.app.privateKey }
    },
  },
}))
vi.mock('@/platform/clock', () => ({ now: () => net.time }))
vi.mock('@/platform/http', () => ({
  send: async (asked: Asked) => {
    net.asked.push(asked)
    // Lets calls made together overlap: none has its reply before the others could set out.
    await Promise.resolve()
    return net.reply(asked)
  },
}))
vi.mock('@/platform/ui', () => ({
  toast: (text: string) => net.toasts.push(text),
  busy: (_: string, work: () => unknown) => work(),
}))
vi.mock('@/platform/pages/stack', () => ({ topPage: () => undefined }))
vi.mock('@/common/errorLog', () => ({ addErrorData: (_: string, text: string) => net.logged.push(text) }))
vi.mock('@/common/serverDay', () => ({ hearServerDay: (day?: string) => net.days.push(day) }))
// Looks the token up at each call, so a request after a renewal carries the new one.
vi.mock('@/common/storage', () => ({ read: (key: string) => (key === 'lgmessage' ? net.token : '') }))

const { autoBaseHttpRequest, get, post, setReLogin, startSession, withFreshToken } = await import('.')
const { sendingOnce } = await import('./repeats')
const { rsaDecryptWithKey, rsaEncryptWithKey } = await import('@/common/cipher/rsa')
const { aesDecrypt, aesEncrypt } = await import('@/common/cipher/aes')

const answer = (status: number, body: unknown): HttpAnswer => ({ answered: true, status, headers: {}, body })
/**
 * The reply that makes the client sign in again.
 */
const expiredToken = answer(401, { status_code: 2001 })

beforeEach(() => {
  // Moves the clock on by 100 seconds, so that a submission of one test isn't taken for a second
  // tap in the next.
  net.time += 100_000
  net.token = 'old'
  net.toasts.length = 0
  net.asked.length = 0
  setReLogin(async () => (net.token = 'new'))
})

// The fake server finds the request's AES key in the `key` header, opens query and body with it,
// and sends both back under a key of its own that only the app's private key can open.
it('carries query and body sealed to the server and opens its sealed reply', async () => {
  net.reply = asked => {
    const key = rsaDecryptWithKey(asked.headers.key!, keys.server.privateKey) as string
    const query = aesDecrypt(decodeURIComponent(asked.url.split('?0=')[1]!), key)
    const said = JSON.stringify({ query: JSON.parse(query), body: JSON.parse(aesDecrypt(asked.body!, key)) })
    const replyKey = 'abcdefghijklmnop'
    return answer(200, {
      key: rsaEncryptWithKey(replyKey, keys.app.publicKey),
      data: aesEncrypt(said, replyKey),
    })
  }
  const data = { name: '甲&乙', none: null, list: [1, null], empty: '' }
  // A plus sign stays a plus and `%26` becomes `&`. Members that are null or empty are left out of
  // the body, but a null inside a list stays, since without it the later items would move up.
  expect(await post('/quv-pla/x?a=1%262+&b=%3D', data)).toEqual({
    success: true,
    data: { query: { a: '1&2+', b: '=' }, body: { name: '甲&乙', list: [1, null] } },
  })
  // The empty member is dropped from what is sent, not from the caller's object.
  expect(data.empty).toBe('')
  expect(net.asked[0]!.url).toMatch(/^\/quv-pla\/x\?0=/)
})

it.each([
  [undefined, undefined],
  ['{"items":null,"ids":["a",null]}', { ids: ['a', null] }],
])('takes null for nothing: %s', async (said, data) => {
  const replyKey = 'abcdefghijklmnop'
  const key = rsaEncryptWithKey(replyKey, keys.app.publicKey)
  net.reply = () => answer(200, { key, ...(said && { data: aesEncrypt(said, replyKey) }) })
  // Strict, because `items` must be gone altogether: a member that is there but undefined would
  // pass `toEqual`.
  expect(await post('/quv-pla/x')).toStrictEqual({ success: true, data })
})

it('fails plainly when a reply cannot be opened', async () => {
  net.reply = () => answer(200, { key: 'nonsense' })
  expect(await post('/quv-pla/x')).toMatchObject({ success: false, why: 'refused' })
})

// Null and -1 are not sent, but 0 is: a plain test for truth would lose it.
it('puts GET data into the query so that every sign arrives', async () => {
  net.reply = () => answer(200, {})
  await get('/quv-app/x?a=1', { text: 'a&b=c%?', all: -1, none: null, zero: 0 })
  expect(new URLSearchParams(net.asked[0]!.url.split('?')[1])).toEqual(
    new URLSearchParams({ a: '1', text: 'a&b=c%?', zero: '0' }),
  )
})

it('renews an expired token once for all who met it, and answers every one', async () => {
  const signIn = vi.fn(async () => (net.token = 'new'))
  setReLogin(signIn)
  net.reply = asked => (asked.headers.Authorization === 'Bearer new' ? answer(200, 'ok') : expiredToken)
  // As submissions these also pass the guard against second taps, which must not hold back their
  // repetition with the new token.
  const results = await Promise.all(['/a', '/b', '/c'].map(path => post(path, { submissionControl: 1 })))
  expect(results.map(result => result.success)).toEqual([true, true, true])
  expect(signIn).toHaveBeenCalledOnce()
})

// A record that is there counts as success after one request, and one that isn't is sent again.
// When the question itself gets no answer, the request is not repeated, for that could make the
// record twice.
it.each([
  [{ success: true as const, data: true }, 1, true],
  [{ success: true as const, data: false }, 2, true],
  [{ success: false as const, why: 'unanswered' as const, message: '' }, 1, false],
])('asks whether a record is there before it repeats it with a new token: %j', async (taken, times, is) => {
  net.token = 'old'
  setReLogin(async () => (net.token = 'new'))
  net.reply = asked => (asked.headers.Authorization === 'Bearer new' ? answer(200, 'ok') : expiredToken)
  const reply = await post('/quv-app/x', {}, { isTaken: async () => taken })
  expect([net.asked.length, reply.success]).toEqual([times, is])
})

it.each([
  [true, 1],
  [false, 2],
])(
  'asks once whether an action is done before its request goes out with a new token: %s',
  async (is, times) => {
    setReLogin(async () => (net.token = 'new'))
    net.reply = asked => (asked.headers.Authorization === 'Bearer new' ? answer(200, 'ok') : expiredToken)
    const isThere = vi.fn(async () => is)
    const reply = await sendingOnce(isThere, () => post('/quv-app/x'))
    expect([net.asked.length, reply.success]).toEqual([times, !is])
    // A second expiry, now outside `sendingOnce`: the question belonged to that action alone and
    // must not be asked for this request.
    net.token = 'old'
    await post('/quv-app/y')
    expect(isThere).toHaveBeenCalledOnce()
  },
)

it('takes uploads into the same renewal, also one that comes back after it', async () => {
  const signIn = vi.fn(async () => (net.token = 'new'))
  setReLogin(signIn)
  // Keeps the token it set out with, as a request on its way does. After 50 turns its refusal
  // arrives when the renewal is long over; it must be repeated with the token at hand and not
  // cause another sign-in.
  const uploadAfter = (ticks: number) =>
    withFreshToken(async () => {
      const used = net.token
      for (let tick = 0; tick < ticks; tick++) await Promise.resolve()
      return used === 'new' ? answer(200, 'ok') : expiredToken
    })
  const answers = await Promise.all([uploadAfter(1), uploadAfter(50)])
  expect(answers).toEqual([answer(200, 'ok'), answer(200, 'ok')])
  expect(signIn).toHaveBeenCalledOnce()
})

// With `makes`, the exchange is repeated only if nothing new is found. Otherwise the caller is
// left with no answer after a single try.
it.each([false, true])('looks for something new before it repeats it on another road: %s', async isThere => {
  const exchange = vi.fn(async () => (net.token === 'new' ? answer(200, 'ok') : expiredToken))
  const reply = await sendingOnce(
    async () => isThere,
    () => withFreshToken(exchange, { makes: true }),
  )
  expect([exchange.mock.calls.length, reply.answered]).toEqual(isThere ? [1, false] : [2, true])
})

it('ends with an ordinary failure when signing in again does not help', async () => {
  net.reply = () => expiredToken
  expect(await post('/a')).toMatchObject({ success: false, why: 'refused', status: 401 })
  // The first try and one repetition; a token that is refused again must not start a loop.
  expect(net.asked).toHaveLength(2)
})

// The first two are alike and the second is held back as `unsent`. The third differs only in its
// query, which is enough to make it another submission.
it('holds a second tap back, says so, and lets another submission through', async () => {
  net.reply = () => answer(200, 'ok')
  const submit = (path: string) => post(path, { submissionControl: 1 })
  const results = await Promise.all([submit('/a?id=1'), submit('/a?id=1'), submit('/a?id=2')])
  expect(results.map(result => (result.success ? 'sent' : result.why))).toEqual(['sent', 'unsent', 'sent'])
  expect(net.toasts).toEqual(['操作过于频繁，本次没有提交，请稍后再试'])
  net.time += 4000
  expect(await submit('/a?id=1')).toMatchObject({ success: true })
  // The phone's clock is set back by an hour. The last submission now lies in the future, and must
  // not block the same one until the clock has caught up.
  net.time -= 3_600_000
  expect(await submit('/a?id=1')).toMatchObject({ success: true })
})

// No time passes between the two, so it is the failure that frees the way.
it('lets the next tap through after a failure', async () => {
  net.reply = () => ({ answered: false, timedOut: false })
  await post('/a', { submissionControl: 1 })
  net.reply = () => answer(200, 'ok')
  expect(await post('/a', { submissionControl: 1 })).toMatchObject({ success: true })
})

it('drops the reply to a person who is no longer signed in', async () => {
  net.reply = () => answer(200, 'for the former person')
  const asking = post('/a')
  // Begins a new session while the request is still under way.
  startSession()
  expect(await asking).toMatchObject({ success: false, why: 'cancelled' })
})

it('never sends again in the name of the next person', async () => {
  // Signing in itself changes the session here, so the expired request is given up after its one
  // try.
  setReLogin(async () => startSession())
  net.reply = () => expiredToken
  expect(await post('/a')).toMatchObject({ success: false, why: 'cancelled' })
  expect(net.asked).toHaveLength(1)
})

it('sends the token to our own servers only', async () => {
  net.reply = () => answer(200, '')
  await autoBaseHttpRequest(false, 'https://elsewhere/x?from=http://us', {}, 'GET')
  // A browser reads both as the address of another host.
  await autoBaseHttpRequest(false, '//elsewhere/x', {}, 'GET')
  await autoBaseHttpRequest(false, '/\\elsewhere/x', {}, 'GET')
  // Our own server after all: an address inside the query doesn't make the path a foreign one.
  await autoBaseHttpRequest(false, '/redirect?to=http://us', {}, 'GET')
  const tokens = net.asked.map(asked => asked.headers.Authorization)
  expect(tokens).toEqual([undefined, undefined, undefined, 'Bearer old'])
})

// The version and build number follow only when the server reports an error. A web page with
// status 200 counts as a failure too.
it.each([
  [answer(500, { message: '坏了' }), '坏了  当前版本:1.0.0 81'],
  [answer(500, ''), '请求失败  当前版本:1.0.0 81'],
  [{ answered: false, timedOut: true } as NoAnswer, '请求超时，请稍后再试'],
  [answer(200, '<!DOCTYPE html><p>维护中'), '请求失败，请稍后再试'],
])('tells the user why', async (reply, text) => {
  net.reply = () => reply
  await post('/a')
  // This call and the next fail alike but stay silent, one by a member of its data and one by an
  // option, so a single toast is left.
  await post('/a', { noErrorMessage: '1' })
  await post('/a', {}, { quiet: true })
  expect(net.toasts).toEqual([text])
})

it('hears what day it is from the server alone, not from a network that wants a sign-in', async () => {
  for (const [date, body] of Object.entries({ wrong: '<html>请登录', right: '{}' })) {
    net.reply = () => ({ answered: true, status: 200, headers: { date }, body })
    await get('/a')
  }
  // The list also holds what earlier tests left; their replies had no date, so the filter drops
  // them.
  expect(net.days.filter(Boolean)).toEqual(['right'])
})

it('tells the server of a member that steers the client only where the data name it', async () => {
  net.reply = () => answer(200, '')
  await get('/quv-app/a', {}, { quiet: true, anonymous: true })
  // Both members steer the client and still go out, being part of the data; the options above
  // leave no trace in the address.
  await get('/quv-app/a', { noErrorMessage: '1', noToken: '1' })
  expect(net.asked.map(({ url, headers }) => [url, headers.Authorization])).toEqual([
    ['/quv-app/a', undefined],
    ['/quv-app/a?noErrorMessage=1&noToken=1', undefined],
  ])
})

it('logs what failed without what was asked: it can be personal', async () => {
  for (const reply of [answer(500, { message: '无权限' }), { answered: false, timedOut: true } as const]) {
    net.reply = () => reply
    await get('/quv-otp/persons/phone?phone=13800000000')
  }
  // Each entry begins with the last part of the path, without the number that was asked for. The
  // log isn't emptied between tests, hence the last two.
  expect(net.logged.slice(-2).map(text => text.split(' ')[0])).toEqual(['phone', 'phone'])
})

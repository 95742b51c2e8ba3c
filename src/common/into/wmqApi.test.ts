import { beforeEach, expect, it, vi } from 'vitest'
import type { HttpAnswer, NoAnswer } from '@/platform/http'

interface Asked {
  url: string
  body?: string
  headers: Record<string, string>
}
const net = vi.hoisted(() => ({
  reply: (_: Asked): HttpAnswer | NoAnswer | Promise<HttpAnswer> => ({ answered: false, timedOut: false }),
  asked: [] as Asked[],
  toasts: [] as string[],
  kept: {} as Record<string, unknown>,
}))
vi.mock('@/platform/http', () => ({
  send: async (asked: Asked) => {
    net.asked.push(asked)
    await Promise.resolve()
    return net.reply(asked)
  },
}))
vi.mock('@/platform/ui', () => ({ toast: (text: string) => net.toasts.push(text) }))
vi.mock('@/platform/pages/stack', () => ({ topPage: () => undefined }))
vi.mock('@/common/storage', () => ({
  read: (key: string) => net.kept[key] ?? '',
  peek: (key: string) => net.kept[key],
  write: async (key: string, value: unknown) => void (net.kept[key] = value),
}))

const { toolUserId, wmqRequest } = await import('./wmqApi')
const { getToolServerUser } = await import('./userInfo')
const { startSession } = await import('@/common/httpServiceZQ')
const { outdate } = await import('@/common/session/readings')

const answer = (status: number, body: unknown): HttpAnswer => ({ answered: true, status, headers: {}, body })
const isIdentity = ({ url }: Asked) => url.includes('/login/getUserInfo')
const identity = answer(200, { success: true, result: { currentUserId: 'w1', currentOrgPath: '/公司/班' } })

beforeEach(() => {
  net.asked.length = net.toasts.length = 0
  net.kept = { lgmessage: 'token', zqUserId: 'u1' }
  net.reply = asked => (isIdentity(asked) ? identity : answer(200, { result: [1] }))
})

it('asks once who the person is, and sends that with every call', async () => {
  const replies = await Promise.all(
    ['/a', '/b'].map(path => wmqRequest.get(path, { orgId: '', x: undefined })),
  )
  expect(replies).toEqual(Array(2).fill({ success: true, data: [1] }))
  await wmqRequest.post('/c', ['id'])
  const [first, ...calls] = net.asked
  expect(first!.url).toBe('/wmq/api/login/getUserInfo?userId=&zqUserId=u1')
  expect(calls.map(({ url, body }) => [url, body])).toEqual([
    ['/a?orgId=', undefined],
    ['/b?orgId=', undefined],
    ['/c', '["id"]'],
  ])
  for (const { headers } of calls)
    expect(headers).toMatchObject({
      Authorization: 'Bearer token',
      currentUserId: 'w1',
      currentOrgPath: encodeURI('/公司/班'),
    })
  expect(toolUserId()).toBe('w1')
})

it('asks anew who moved to another team once the person was read, and makes do with what it knows until then', async () => {
  let team = '一班'
  let isThere = true
  net.reply = ({ url }) => {
    if (!isThere && /getUser(Info|ById)/.test(url)) return answer(500, {})
    return answer(
      200,
      url.includes('ById') ? { GROUPID: team } : { result: { currentUserId: 'w1', currentOrgPath: team } },
    )
  }
  const teams = async () => {
    await wmqRequest.get('/a')
    const user = await getToolServerUser()
    return [
      decodeURI(net.asked.findLast(({ url }) => url === '/a')!.headers.currentOrgPath!),
      user.success && user.data.GROUPID,
    ]
  }
  expect(await teams()).toEqual(['一班', '一班'])
  team = '二班'
  isThere = false
  outdate()
  expect(await teams()).toEqual(['一班', '一班'])
  expect(net.toasts).toEqual([])
  isThere = true
  expect(await teams()).toEqual(['二班', '二班'])
  net.asked.length = 0
  await teams()
  expect(net.asked).toHaveLength(1)
})

it('holds nobody up for that on a weak network but once, and takes over what comes late', async () => {
  vi.useFakeTimers()
  let arrive!: (late: HttpAnswer) => void
  const late = new Promise<HttpAnswer>(resolve => (arrive = resolve))
  Object.assign(net.kept, { currentUser: { currentUserId: 'w0' } })
  outdate()
  net.reply = asked => (isIdentity(asked) ? late : answer(200, {}))
  const asked = wmqRequest.get('/a')
  await vi.advanceTimersByTimeAsync(5000)
  const next = wmqRequest.get('/a')
  await vi.advanceTimersByTimeAsync(1)
  vi.useRealTimers()
  expect(await Promise.race([next, 'waits'])).toMatchObject({ success: true })
  expect(await Promise.race([asked, 'waits'])).toMatchObject({ success: true })
  arrive(identity)
  await vi.waitFor(() => expect(toolUserId()).toBe('w1'))
})

it('never takes the answer for one person as that for the next', async () => {
  const former = wmqRequest.get('/a')
  startSession()
  net.kept.zqUserId = 'u2'
  const next = wmqRequest.get('/b')
  expect(await former).toMatchObject({ success: false, why: 'cancelled' })
  expect((await next).success).toBe(true)
  expect(net.asked.filter(isIdentity).map(({ url }) => url.slice(-2))).toEqual(['u1', 'u2'])
})

it.each<[string, HttpAnswer | NoAnswer, string, string]>([
  ['a refusal', answer(200, { success: false, message: '无权限' }), '无权限', '无权限'],
  ['a refusal in numbers', answer(200, { success: 0, message: '无权限' }), '无权限', '无权限'],
  ['an error', answer(500, {}), '', '请求失败，请稍后再试'],
  ['no answer', { answered: false, timedOut: true }, '', '请求超时，请稍后再试'],
])(
  'tells of %s once; a list tells by itself that it could not be loaded',
  async (_, reply, read, written) => {
    net.reply = asked => (isIdentity(asked) ? identity : reply)
    expect((await wmqRequest.get('/a')).success).toBe(false)
    expect(net.toasts.splice(0).join()).toBe(read)
    expect((await wmqRequest.post('/a', {})).success).toBe(false)
    expect(net.toasts.join()).toBe(written)
  },
)

it('sends nothing in the name of nobody', async () => {
  net.reply = () => answer(500, {})
  expect((await wmqRequest.get('/a')).success).toBe(false)
  expect(net.asked.every(isIdentity)).toBe(true)
})

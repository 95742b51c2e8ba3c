import { beforeEach, expect, it, vi } from 'vitest'

const net = vi.hoisted(() => ({
  asked: [] as [string, object][],
  replies: [] as unknown[],
  toasts: [] as string[],
}))
vi.mock('@/platform/http', () => ({
  send: async ({ url, body }: { url: string; body?: string }) => {
    net.asked.push([url, JSON.parse(body ?? '{}') as object])
    const reply = net.replies.shift()
    return reply ? { answered: true, status: 500, body: reply } : { answered: false, timedOut: false }
  },
}))
vi.mock('@/common/session', () => ({ personInfo: () => ({ id: 'me' }) }))
vi.mock('@/platform/pages', () => ({ restartAt: (path: string) => net.toasts.push(path) }))
vi.mock('@/platform/ui', () => ({
  toast: (text: string) => net.toasts.push(text),
  busy: (_: string, work: () => unknown) => work(),
}))
const service = { ...(await import('./service')), ...(await import('./uncalled/requests')) }
const { getLessons, secondsToTime } = await import('./lessons')
const { portalOperations } = await import('./uncalled/portal')
const { highlighted } = await import('./search')

beforeEach(() => Object.values(net).forEach(list => list.splice(0)))

const named = { UserId: 'me', currentUserId: 'me' }
const inside = { params: { x: 1, currentUserId: 'me' } }
it.each([
  ['request', named, { code: 3 }, ''],
  ['requestNoEncrypt', named, undefined, '会话超时，即将跳转登录界面 pages/comm/login'],
  ['requestuserId', { userId: 'me' }, { code: 3 }, ''],
  ['requestin', inside, { code: 3 }, ''],
  ['Examrequest', { ...inside, arrivalUserId: 'me' }, undefined, '否'],
  ['Examrequest3', {}, { code: 3 }, ''],
] as const)('%s names its user and reads a no in its own way', async (name, user, data, told) => {
  const refused = { code: 3, msg: '否' }
  // Once more with a new token.
  net.replies.push(refused, refused)
  const reply = await service[name]('a/b', { params: { x: 1 } })
  const asked = ['/a/b', { params: { x: 1 }, ...user }]
  expect(net.asked).toEqual([asked, asked])
  expect(reply).toMatchObject(data ? { success: true, data: refused } : { success: false })
  expect(net.toasts.join(' ')).toBe(told)
})

it('asks for the words of all lessons at once, and again after a failure', async () => {
  const lesson = { fileType: 'A', profession: 'P', lables: 'L' }
  const sought = { fileType: 'A', lables: [], inputText: '' }
  const yes = (...data: object[]) => ({ code: 0, data })
  const [types, labels] = [yes({ codeId: 'A', name: '事故' }), yes({ codeId: 'L', name: '触电' })]
  const professions = yes({ codeId: 'P', codeType: 'A', name: '配电' })
  const words = { profession: '配电', labels: ['触电'] }
  const find = async () => {
    const found = await getLessons(sought)
    return found.success && found.data.rows.map(row => row.words)
  }
  net.replies.push(yes(lesson, lesson, lesson), types, { code: 1 }, professions)
  expect(await find()).toEqual(Array(3).fill({ ...words, labels: [] }))
  net.replies.push(yes(lesson, lesson), labels)
  expect(await find()).toEqual([words, words])
  expect([net.asked.length, net.replies.length]).toEqual([6, 0])
})

it.each([
  [3725, '01小时02分钟05秒'],
  [undefined, '00小时00分钟00秒'],
  [36000, '10小时00分钟00秒'],
])('writes %s seconds as a time', (seconds, text) => expect(secondsToTime(seconds)).toBe(text))

it('knows the operations of the portal', () => {
  const send = vi.fn()
  const done = () => undefined
  const operations = portalOperations(send)
  expect(Object.keys(operations)).toHaveLength(39)
  const headers = { 'content-type': 'application/json' }
  operations.getDetailInfo!('R&1', 'ignored', done)
  expect(send).toHaveBeenLastCalledWith(
    'ajJyHomePage/getDetailInfo?resourcesCode=R&1',
    {},
    'GET',
    headers,
    done,
  )
  operations.selectNew!('ignored', done)
  expect(send).toHaveBeenLastCalledWith('noticeFile/selectNew?category=02', {}, 'GET', headers, done)
  operations.downloadFile!({ id: 1 }, done)
  expect(send).toHaveBeenLastCalledWith('safeHome/getBase64', { id: 1 }, 'GET', headers, done)
})

it('marks what was sought as it was written, and nothing that only looks like it', () => {
  const result = { title: 'A(b)c aXb', content: '<p>(B) <i>x</i></p>', tags: '', resourcesType: 'mp4' }
  expect(highlighted(result, '(b)')).toEqual({
    ...result,
    title: 'A<font color="#FF9519">(b)</font>c aXb',
    content: '<font color="#FF9519">(B)</font> x',
  })
  expect(highlighted({ ...result, content: undefined }, '').title).toBe(result.title)
})

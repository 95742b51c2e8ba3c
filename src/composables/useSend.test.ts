import { beforeEach, expect, it, vi } from 'vitest'
import { listed } from '@/common/operation'
import { done, failed, type Result } from '@/common/result'

const phone = vi.hoisted(() => ({
  told: [] as string[],
  isOwn: true,
  drafts: {} as Record<string, object>,
  /** What lay on the phone when a question was shown: the app may end there. */
  asked: {} as Record<string, object>,
}))
const { told } = phone
vi.mock('@/platform/ui', () => ({
  toast: (text: string) => told.push(text),
  clearToast: () => undefined,
  lastRefusal: () => phone.told.at(-1) ?? '',
  ask: async ({ content }: { content: string }) => {
    told.push(content.replace(/^.*\n/, ''))
    phone.asked = phone.drafts
    return phone.isOwn
  },
  busy: (_: string, work: () => unknown) => work(),
  holdToasts: async (work: () => unknown, isAside = false) => ({
    result: await work(),
    tell: () => isAside || told.push('失败'),
  }),
}))
vi.mock('@/platform/pages', () => ({ onHide: () => undefined }))
vi.mock('@/common/storage', () => ({
  read: () => phone.drafts,
  change: async (_: string, next: (old: object) => Record<string, object>) =>
    void (phone.drafts = JSON.parse(JSON.stringify(next(phone.drafts)))),
}))
const { useSend } = await import('./useSend')

/** A server with records of several people, and a network that loses requests, answers, or neither. */
interface Row {
  id: string
  text: string
  by: string
}
let rows: Row[]
const add = (text: string, by = 'me') => void rows.push({ id: `${rows.length}`, text, by })
type Try =
  'taken' | 'no answer' | 'never arrives' | 'refused' | 'refused, a colleague has it' | 'taken, then refused'

beforeEach(() => {
  told.length = 0
  rows = []
  Object.assign(phone, { isOwn: true, drafts: {} })
})

const lost = failed('unanswered', '')
const no = failed('refused', '失败')
function server(tries: Try[], isOffline = () => false) {
  return {
    async send({ text }: { text: string }): Promise<Result<unknown>> {
      const next = tries.shift()!
      if (next === 'taken' || next === 'no answer' || next === 'taken, then refused') add(text)
      if (next === 'refused, a colleague has it') add(text, 'colleague')
      if (next === 'taken') return done()
      return next.includes('refused') ? no : lost
    },
    traces: async ({ text }: { text: string }) =>
      isOffline()
        ? lost
        : listed(
            done(rows),
            row => row.id,
            row => row.text === text && row.by === 'me',
          ),
  }
}

it.each<[string, Try[], string]>([
  ['is done when the server says so', ['taken'], '成功'],
  ['is done when only its answer got lost', ['no answer'], '成功'],
  ['is done when its second copy was refused', ['taken, then refused'], '成功'],
  ['was refused, though an older record says the same', ['refused'], '失败'],
  ["was refused, though a colleague's says the same", ['refused, a colleague has it'], '失败'],
  ['never left the phone, though an older record says the same', ['never arrives'], '失败'],
  ['is sent again when it never arrived', ['never arrives', 'taken'], '失败 成功'],
])('what was sent %s', async (_, tries, says) => {
  add('a')
  const left = [...tries]
  const submit = useSend(() => ({
    ...server(left),
    makes: true,
    build: () => done({ text: 'a' }),
    done: '成功',
  }))
  for (const _try of tries) await submit()
  expect(told.join(' ')).toBe(says)
  expect(rows.filter(({ by }) => by === 'me')).toHaveLength(says.includes('成功') ? 2 : 1)
})

it.each([
  ['a record that was made is not made again', true, 'a', '成功', ['a']],
  [
    'what was written since on a new record is told as not sent',
    true,
    'b',
    '此前已提交成功，之后修改的内容没有提交',
    ['a'],
  ],
  ['what was changed since on a known one goes out', false, 'b', '成功', ['a', 'b']],
])('after a lost answer, a dead network and a new start: %s', async (_, makes, next, says, texts) => {
  let isOffline = false
  const left: Try[] = ['no answer', 'taken']
  const { send, traces } = server(left, () => isOffline)
  const form = { text: 'a' }
  const open = () =>
    useSend(() => ({
      ...{ traces, makes, draft: 'record 1', done: '成功' },
      build: () => done({ ...form }),
      async send(what: { text: string }) {
        isOffline = left.length === 2
        return send(what)
      },
    }))
  await open()()
  await open()()
  expect([told.join(' '), left.length]).toEqual(['失败 请求失败，请稍后再试', 1])
  isOffline = false
  told.length = 0
  form.text = next
  await open()()
  expect([told.join(' '), rows.map(({ text }) => text)]).toEqual([says, texts])
  expect(phone.drafts).toEqual({})
})

it.each<[string, Try, boolean, string]>([
  ['his', 'no answer', true, '成功'],
  ["a colleague's", 'refused, a colleague has it', false, '失败'],
])('asks whose a record is that does not tell: it is %s', async (_, next, isOwn, says) => {
  phone.isOwn = isOwn
  const { send } = server([next])
  const traces = async () => done(rows.map(({ id }) => id))
  const submit = useSend(() => ({
    ...{ send, traces, makes: true, about: () => '', done: '成功' },
    build: () => done({ text: 'a' }),
  }))
  await submit()
  expect(told).toEqual(['服务器上有一条相同的记录，是刚才提交的吗？', says])
})

it('was refused, though the server has all of a form that nobody has changed', async () => {
  add('a')
  const form = {
    draftName: () => '',
    merged: async () => done({ text: 'a' }),
    saved: async () => undefined,
    isUntouched: () => true,
  }
  await useSend(() => ({ ...server(['refused']), form, build: done, before: () => [], done: '成功' }))()
  expect(told).toEqual(['失败'])
})

it.each<[string, Try, Result<unknown>, string[]]>([
  [
    "a colleague's record tells less than what was refused",
    'refused, a colleague has it',
    no,
    ['服务器上有一条相同的记录，是刚才提交的吗？', '失败'],
  ],
  ['the server says no inside a yes', 'never arrives', done({ success: false, message: '失败' }), ['失败']],
])('is told as refused where %s', async (_, next, reply, says) => {
  phone.isOwn = false
  const { send } = server([next])
  const submit = useSend(() => ({
    ...{ makes: true, tellsLess: () => true, done: '成功' },
    build: () => done({ text: 'a' }),
    traces: async () => done(rows.map(({ id }) => id)),
    send: async (what: { text: string }) => (await send(what)) && reply,
  }))
  await submit()
  expect(told).toEqual(says)
})

it('takes a refused question for no proof, and sends nothing while it is unknown what is there', async () => {
  const send = vi.fn(async () => no as Result<unknown>)
  let answer: Result<string[]> = failed('refused', '登录已失效', { status: 401 })
  const submit = useSend(() => ({ send, traces: async () => answer, build: () => done({}), done: '成功' }))
  await submit()
  answer = lost
  await submit()
  expect([send.mock.calls.length, told]).toEqual([1, ['失败', '请求失败，请稍后再试']])
})

it('tells of two records where the network has delivered one request twice', async () => {
  const { send, traces } = server(['taken'])
  const twice = async (what: { text: string }) => {
    add(what.text)
    return send(what)
  }
  const remove = vi.fn(async () => done() as Result<unknown>)
  const submit = useSend(() => ({
    ...{ send: twice, traces, makes: true, doubles: { remove } },
    build: () => done({ text: 'a' }),
  }))
  await submit()
  await vi.waitFor(() => expect(remove.mock.calls).toEqual([['1']]))
})

it.each([
  ['two records were made', ['taken'], 'a', 1],
  ['an earlier try has arrived, but not what was written since', ['no answer'], 'b', 0],
] as const)('makes nothing again when the app ends while it tells that %s', async (_, tries, next, twice) => {
  let isOffline = false
  const { send, traces } = server([...tries, 'taken'], () => isOffline)
  const form = { text: 'a' }
  const open = () =>
    useSend(() => ({
      ...{ traces, makes: true, doubles: {} },
      form: {
        draftName: () => 'record',
        merged: async () => done(form),
        saved: async () => void (phone.drafts = {}),
      },
      build: (written: { text: string }) => done({ ...written }),
      async send(what: { text: string }) {
        isOffline = !twice
        if (twice) add(what.text)
        return send(what)
      },
    }))
  await open()()
  isOffline = false
  form.text = next
  if (!twice) await open()()
  const made = rows.length
  phone.drafts = phone.asked
  await open()()
  expect([made, rows.length]).toEqual([1 + twice, 1 + twice])
})

it('asks what became of a request that a gateway has given up, before it goes out again', async () => {
  const { traces } = server([])
  const send = vi.fn(
    async () => failed('refused', '失败', { status: 504, body: '<html>' }) as Result<unknown>,
  )
  const submit = useSend(() => ({
    send,
    traces,
    makes: true,
    build: () => done({ text: 'a' }),
    done: '成功',
  }))
  await submit()
  // The server was still at work on it.
  add('a')
  await submit()
  expect([told.join(' '), send.mock.calls.length]).toEqual(['失败 成功', 1])
})

it('lets who wrote on after a try that had arrived keep it in view, and never makes a second record of it', async () => {
  phone.isOwn = false
  let isOffline = true
  const then = vi.fn()
  const { send, traces } = server(['no answer'], () => isOffline)
  const form = { text: 'a' }
  const submit = useSend(() => ({
    ...{ send, traces, makes: true, then, draft: 'record 2', before: () => [] },
    build: () => done({ ...form }),
  }))
  await submit()
  isOffline = false
  form.text = 'b'
  await submit()
  await submit()
  expect([then.mock.calls.length, rows.map(({ text }) => text)]).toEqual([0, ['a']])
})

it('takes what an earlier try has left for no trace of the next one, though both have the same photos', async () => {
  let isOffline = true
  const tries: Try[] = ['no answer', 'refused', 'never arrives', 'refused']
  const form = { text: 'a' }
  const submit = useSend(() => ({
    ...server(tries, () => isOffline),
    ...{ draft: 'record 3', before: () => [], makes: true, done: '成功', keepRest: () => undefined },
    traces: async () => (isOffline ? lost : done(rows.map(({ id }) => id))),
    build: () => done({ ...form }),
  }))
  await submit()
  isOffline = false
  form.text = 'b'
  for (const _try of ['outdated', ...tries]) await submit()
  expect(told).toEqual(['失败', '此前已提交成功，之后修改的内容没有提交', '失败', '失败', '失败'])
})

import { beforeEach, describe, expect, it, vi } from 'vitest'
import { done, failed } from '@/common/result'

const told = vi.hoisted(() => [] as string[])
vi.mock('@/platform/ui', () => ({
  toast: (text: string) => told.push(text),
  clearToast: () => undefined,
  lastRefusal: () => '',
  ask: async () => true,
  busy: (_: string, work: () => unknown) => work(),
  holdToasts: async (work: () => unknown) => ({ result: await work(), tell: () => told.push('失败') }),
}))
const { useAction } = await import('./useAction')
beforeEach(() => void (told.length = 0))

it('sends once for two taps, and again after a failure', async () => {
  const send = vi.fn(async () => (send.mock.calls.length === 1 ? failed('unanswered', '') : done()))
  const submit = useAction(() => ({ send, done: '提交成功' }))
  await Promise.all([submit(), submit()])
  expect(send).toHaveBeenCalledOnce()
  await submit()
  expect([send.mock.calls.length, told]).toEqual([2, ['提交成功']])
})

it('shows the first problem only and sends nothing', async () => {
  const send = vi.fn(async () => done())
  const checks = [
    { when: false, toast: '一' },
    { when: true, toast: '二' },
    { when: true, toast: '三' },
  ]
  await useAction(() => ({ checks: () => checks, send }))()
  expect([told, send.mock.calls.length]).toEqual([['二'], 0])
})

describe('an action whose answer got lost', () => {
  const lost = failed('unanswered', '')
  const no = failed('refused', '')
  it.each([
    ['is done when the server says so', [lost], [true], 1, '成功'],
    ['is done when its second copy was refused', [no], [true], 1, '成功'],
    ['failed when it was refused for another reason', [no, no], [false, false], 2, '失败 失败'],
    ['is sent again when it never arrived', [lost, done()], [false, false], 2, '失败 失败 成功'],
    ['is asked about before the next try', [lost], [undefined, true], 1, '失败 成功'],
    ['is not sent again before that is known', [lost], [undefined, undefined], 1, '失败 失败'],
  ] as const)('%s', async (_, replies, answers, sendings, said) => {
    const left = [...replies]
    const known = [...answers]
    const send = vi.fn(async () => left.shift()!)
    // The last answer holds on.
    const isDone = async () => (known.length > 1 ? known.shift() : known[0])
    const submit = useAction(() => ({ send, isDone, done: '成功' }))
    for (const _try of answers) await submit()
    expect([send.mock.calls.length, told.join(' ')]).toEqual([sendings, said])
  })

  it('keeps the page where somebody wrote on before the first try proved to have arrived', async () => {
    const left = [lost, done()]
    const known = [undefined, true]
    const then = vi.fn()
    const outdated = vi.fn()
    const submit = useAction((content: string[]) => ({
      ...{ content, outdated: () => outdated(content), then },
      send: async () => left.shift()!,
      isDone: async () => known.shift(),
    }))
    const scanned = ['a']
    await submit(scanned)
    scanned.push('b')
    await submit(scanned)
    expect([outdated.mock.calls.length, then.mock.calls.length, left.length]).toEqual([1, 0, 1])
    await submit(scanned)
    expect([then.mock.calls.length, left.length]).toEqual([1, 0])
  })

  it('keeps the page also where the app was started anew between the two tries', async () => {
    const then = vi.fn()
    const outdated = vi.fn()
    const memory = { sent: '"a"' }
    await useAction(() => ({
      ...{ content: 'b', memory, outdated, then },
      send: async () => done(),
      isDone: async () => true,
    }))()
    expect([outdated.mock.calls.length, then.mock.calls.length]).toEqual([1, 0])
  })

  it('is followed by what was changed since, where nobody watches the content', async () => {
    let [stored, chosen, answers] = ['', 'a', 0]
    const then = vi.fn()
    const save = useAction(() => {
      const sent = chosen
      return {
        async send() {
          stored = sent
          return answers > 0 ? done() : lost
        },
        isDone: async () => (answers-- > 0 ? stored === sent : undefined),
        then,
      }
    })
    await save()
    ;[chosen, answers] = ['b', 1]
    // The network is gone again before all is asked.
    await save()
    expect([stored, then.mock.calls.length]).toEqual(['a', 0])
    answers = 9
    await save()
    expect([stored, then.mock.calls.length]).toEqual(['b', 1])
  })

  it('is not taken for the same text about something else', async () => {
    const notes = { a: {}, b: {} }
    let about: keyof typeof notes = 'a'
    let isAway = true
    const send = vi.fn(async () => lost)
    const prove = useAction((content: object) => {
      const own = about
      return { content, memory: notes[own], send, isDone: async () => (isAway ? undefined : own === 'b') }
    })
    await prove({ text: '' })
    about = 'b'
    await prove({ text: '' })
    about = 'a'
    isAway = false
    await prove({ text: '' })
    expect(send).toHaveBeenCalledTimes(3)
  })

  const tap = (at: number) => Object.assign(new Event('click'), { _vts: at })
  it.each([
    ['not sent again when the same was chosen anew', [{ id: 'a' }], [{ id: 'a' }], 1],
    ['not taken for another one', [{ id: 'a' }], [{ id: 'b' }], 2],
    ['not sent again by another tap', tap(1), tap(2), 1],
  ])('is %s', async (_, first, next, sendings) => {
    const send = vi.fn(async () => lost)
    const known = [undefined, true, true]
    const add = useAction((_given: unknown) => ({ send, isDone: async () => known.shift() }))
    await add(first)
    await add(next)
    expect(send).toHaveBeenCalledTimes(sendings)
  })

  it('is asked about also when its form was closed and opened anew', async () => {
    const memory = {}
    const send = vi.fn(async () => lost)
    const known = [undefined, true]
    const submit = useAction((content: object) => ({
      content,
      memory,
      send,
      isDone: async () => known.shift(),
    }))
    await submit({ count: 2 })
    await submit({ count: 2 })
    expect([send.mock.calls.length, known.length]).toEqual([1, 0])
  })
})

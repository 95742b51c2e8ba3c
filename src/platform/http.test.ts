import { afterEach, expect, it, vi } from 'vitest'
import { send, upload } from './http'

vi.mock('./files', () => ({ readFile: async () => new Blob(['photo']) }))
afterEach(() => void vi.useRealTimers())

it('answers in time, also where the request can not be broken off', async () => {
  vi.stubGlobal('fetch', () => new Promise(() => undefined))
  const answer = await send({ method: 'POST', url: '/slow', timeout: 10 })
  expect(answer).toEqual({ answered: false, timedOut: true })
})

it('keeps every digit of an ID number that is the whole reply', async () => {
  vi.stubGlobal('fetch', () => Promise.resolve(new Response('990101199001010002')))
  expect(await send({ method: 'GET', url: '/card' })).toMatchObject({ body: '990101199001010002' })
})

it('takes the day of a plan for text, also where it comes as a number', async () => {
  vi.stubGlobal('fetch', () => Promise.resolve(new Response('[{"plan":{"period":20261225}}]')))
  const answer = await send({ method: 'GET', url: '/plans' })
  expect(answer).toMatchObject({ body: [{ plan: { period: '20261225' } }] })
})

it('takes no reply for one that an iPhone could not read', async () => {
  vi.stubGlobal('fetch', () => Promise.resolve(new Response('"未能读取数据，因为它的格式不正确。"')))
  expect(await send({ method: 'POST', url: '/decision' })).toMatchObject({ answered: true, body: undefined })
})

it('waits for an upload that ran out of time, where nothing stops it, and sends no photo twice', async () => {
  vi.useFakeTimers()
  const sent: ((reply: Response) => void)[] = []
  vi.stubGlobal('fetch', () => new Promise(resolve => sent.push(resolve)))
  const photo = (filePath: string) => upload({ url: '/file', files: [{ name: 'file', filePath }] })
  const first = photo('a')
  await vi.advanceTimersByTimeAsync(59_000)
  const isOver = vi.fn()
  void first.then(isOver)
  expect(isOver).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(2000)
  expect(await first).toEqual({ answered: false, timedOut: true })

  const again = photo('a')
  await vi.advanceTimersByTimeAsync(1000)
  expect(sent).toHaveLength(1)
  sent[0]!(new Response('[{"fileId":"1"}]'))
  expect(await again).toMatchObject({ body: [{ fileId: '1' }] })

  // What may never end holds up the next one for a moment only.
  void photo('b')
  await vi.advanceTimersByTimeAsync(61_000)
  const second = photo('b')
  await vi.advanceTimersByTimeAsync(14_000)
  expect(sent).toHaveLength(2)
  await vi.advanceTimersByTimeAsync(2000)
  expect(sent).toHaveLength(3)
  // If it does arrive, it counts: while the same goes up again, and after that.
  sent[1]!(new Response('[{"fileId":"2"}]'))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await second).toMatchObject({ body: [{ fileId: '2' }] })
  sent[2]!(new Response('[{"fileId":"3"}]'))
  await vi.advanceTimersByTimeAsync(0)
  expect(await photo('b')).toMatchObject({ body: [{ fileId: '3' }] })
  expect(sent).toHaveLength(3)
})

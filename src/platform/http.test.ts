import { expect, it, vi } from 'vitest'
import { send } from './http'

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

import { expect, it, vi } from 'vitest'
import { send } from './http'

it('answers in time, also where the request can not be broken off', async () => {
  vi.stubGlobal('fetch', () => new Promise(() => undefined))
  const answer = await send({ method: 'POST', url: '/slow', timeout: 10 })
  expect(answer).toEqual({ answered: false, timedOut: true })
})

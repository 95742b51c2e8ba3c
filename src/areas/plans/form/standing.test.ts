import { expect, it, vi } from 'vitest'
import { done, failed } from '@/common/result'

const { get } = vi.hoisted(() => ({ get: vi.fn() }))
vi.mock('@/common/httpServiceZQ', () => ({ get, withQuery: (_: string, query: object) => query }))
const { barredAmong } = await import('./standing')

const main = { discriminator: 'MAIN_PERSON', pool: 'WORKING' }
const outside = { discriminator: 'OUT_PERSON', pool: 'WORKING' }
const standings: Record<string, unknown> = {
  // The list's own word for it isn't the record's.
  fit: done({ person: main, team: { pool: 'FREELY' }, pool: 'INACTIVE' }),
  blacklisted: done({ person: { ...main, pool: 'FORBIDDEN' } }),
  'of a team that is out': done({ person: outside, team: { pool: 'FORBIDDEN' } }),
  'of a company that is out': done({ person: outside, companyWorker: { state: 'INACTIVE' } }),
  untold: done({ person: {}, team: { pool: 'FREELY' } }),
  unknown: done(null),
  refused: failed('refused', '没有权限'),
  silent: undefined,
}

it('names who may not work, and waits for nobody', async () => {
  vi.useFakeTimers()
  get.mockImplementation(async ({ personId }) => standings[personId] ?? new Promise(() => undefined))
  const asked = barredAmong(Object.keys(standings).map(id => ({ id, name: id })))
  await vi.advanceTimersByTimeAsync(5000)
  expect((await asked).map(({ name }) => name)).toEqual([
    'blacklisted',
    'of a team that is out',
    'of a company that is out',
  ])
})

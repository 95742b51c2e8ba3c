import { beforeEach, expect, it, vi } from 'vitest'
import { done, failed, type Result } from '@/common/result'

const kept = vi.hoisted(() => ({ openings: [] as { openTimestamp: number }[] }))
vi.mock('@/common/storage', () => ({
  read: () => kept.openings,
  change: async (_: string, next: (all: typeof kept.openings) => typeof kept.openings) =>
    void (kept.openings = next(kept.openings)),
}))
const server = vi.hoisted(() => ({ way: [] as unknown[], log: [] as unknown[], sent: [] as number[] }))
vi.mock('@/common/deviceHttpService', () => ({
  autoBaseHttpRequest: async (_: boolean, __: string, { openTimestamp = 0 }, method: string) => {
    if (method === 'POST') server.sent.push(openTimestamp)
    return (method === 'POST' ? server.log : server.way).shift() ?? done({})
  },
}))
const { recordOpenings } = await import('./openings')

beforeEach(() => {
  kept.openings = [{ openTimestamp: 1 }, { openTimestamp: 2 }]
  server.sent = []
})

const lost: Result = failed('unanswered', '')
const turnedAway: Result = failed('refused', '', { status: 503 })
it.each([
  ['goes out once though its answer is lost', [], [lost], [1, 2]],
  ['waits while there is no way to the server', [lost], [], [1, 2]],
  ['is sent again when the server had no time for it', [], [turnedAway], [1, 1, 2]],
])('an opening %s', async (_, way, log, sent) => {
  Object.assign(server, { way: [...way], log: [...log] })
  await recordOpenings()
  await recordOpenings()
  expect([server.sent, kept.openings]).toEqual([sent, []])
})

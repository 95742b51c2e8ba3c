import { beforeEach, expect, it, vi } from 'vitest'
import { done, failed } from '@/common/result'

const phone = vi.hoisted(() => ({ openings: [] as { openTimestamp: number }[], sent: [] as number[] }))
vi.mock('@/common/storage', () => ({
  read: () => [...phone.openings],
  change: async (_: string, next: (old: typeof phone.openings) => typeof phone.openings) =>
    void (phone.openings = next(phone.openings)),
}))
const replies = vi.hoisted(() => ({}) as Record<number, unknown>)
vi.mock('@/common/deviceHttpService', () => ({
  askDeviceServer: async (_: boolean, __: string, { openTimestamp = 0 }) => {
    if (openTimestamp) phone.sent.push(openTimestamp)
    await Promise.resolve()
    return replies[openTimestamp] ?? done({})
  },
}))
const { recordOpenings } = await import('./openings')

beforeEach(() => {
  phone.openings = [1, 2].map(openTimestamp => ({ openTimestamp }))
  phone.sent = []
  for (const time in replies) delete replies[time]
})

it('records the others although the server can’t cope with one, also one that is opened meanwhile', async () => {
  replies[1] = failed('refused', '', { status: 500 })
  const running = recordOpenings()
  phone.openings.push({ openTimestamp: 3 })
  await Promise.all([running, recordOpenings()])
  expect([phone.sent, phone.openings]).toEqual([[1, 2, 3], [{ openTimestamp: 1 }]])
})

it('sends nothing while there is no way, and nothing twice whose answer alone was lost', async () => {
  const lost = failed('unanswered', '')
  replies[0] = lost
  await recordOpenings()
  expect([phone.sent, phone.openings.length]).toEqual([[], 2])
  delete replies[0]
  replies[1] = lost
  await recordOpenings()
  await recordOpenings()
  expect([phone.sent, phone.openings]).toEqual([[1, 2], []])
})

import { expect, it, vi } from 'vitest'
import { done, failed } from '@/common/result'
import type { Violator } from './record'

const server = vi.hoisted(() => ({ reasons: [] as string[], isAway: true }))
const told = vi.hoisted(() => [] as unknown[])
const lost = failed('unanswered', '')
vi.mock('@/common/httpServiceZQ', () => ({
  withQuery: (path: string) => path,
  post: async (_: string, { reason }: { reason: string }) => {
    server.reasons.push(reason)
    return lost
  },
}))
vi.mock('@/common/commands', () => ({
  getCommand: async () => done({ command: { reason: server.reasons.at(-1) } }),
}))
vi.mock('./record', () => ({
  getViolators: async () =>
    server.isAway ? lost : done([{ personId: 'P', appealBusinessKeys: server.reasons.join() }]),
}))
vi.mock('@/common/util/uploads', () => ({ uploadNew: async () => done([]) }))
vi.mock('@/platform/ui', () => ({
  ask: async (question: unknown) => told.push(question),
  holdToasts: async (work: () => unknown) => ({ result: await work(), tell: () => undefined }),
}))
const { sendStatement } = await import('./steps')

it('an appeal whose answer got lost is not sent again when its text was changed since', async () => {
  const violator = { violationId: 'V', personId: 'P' } as Violator
  const form = { reason: '已挂接地线' }
  expect(await sendStatement('appeal', violator, form)).toBe(lost)
  form.reason = '已挂接地线，见照片'
  server.isAway = false
  expect(await sendStatement('appeal', violator, form)).toMatchObject({ success: true })
  expect([server.reasons, told.length]).toEqual([['已挂接地线'], 1])
  // As an earlier version of the app has kept it.
  await sendStatement('appeal', violator, { reason: '已挂接地线', asked: true })
  expect(server.reasons).toHaveLength(1)
})

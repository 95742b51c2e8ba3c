import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'

/** Of these kinds one has applied, the last first; most are no applications for a team. */
const started = vi.hoisted(() =>
  Array.from({ length: 250 }, (_, at) => (at % 2 ? 'PLAN_PUBLISH' : 'OUT_WORKER_PERMIT')),
)
vi.mock('@/common/httpServiceZQ', async original => ({
  ...(await original<object>()),
  async post(
    path: string,
    asked: { requestType: string; page: number; size: number; procDefKeyList: string[] },
  ) {
    if (!path.includes('task/page')) return done([])
    const { requestType, page, size, procDefKeyList } = asked
    const all = started
      .map((procDefKey, at) => ({ procDefKey, businessKey: `${at}` }))
      .filter(({ procDefKey }) => requestType === 'ALL_APPLY' && procDefKeyList.includes(procDefKey))
    return done({ items: all.slice((page - 1) * size, page * size), total: all.length })
  },
}))
vi.mock('@/common/commands', async original => ({
  ...(await original<object>()),
  batchGetCommands: async (_: string, ids: string[]) =>
    done(ids.map(id => ({ id, command: { teamId: 'T', personId: id } }))),
}))
const { getJoining } = await import('./joining')

it('knows all who wait to join a team, however many there are', async () => {
  const reply = await getJoining('T')
  expect(reply.success && reply.data.map(({ personId }) => personId)).toHaveLength(125)
})

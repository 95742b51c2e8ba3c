import { beforeEach, expect, it, vi } from 'vitest'
import { done, failed } from './result'

const server = vi.hoisted(() => ({
  calls: [] as string[],
  known: {} as object,
}))
vi.mock('@/common/httpServiceZQ', () => ({
  withQuery: (path: string) => path,
  get: async () => (server.calls.push('read'), done(server.known)),
  post: async (path: string) => {
    const isCommit = path.endsWith('_committed')
    server.calls.push(isCommit ? 'commit' : 'create')
    return isCommit ? failed('unanswered', '') : done({ id: 'C1' })
  },
}))
vi.mock('@/platform/ui', () => ({ toast: () => undefined }))
const { starting } = await import('./commands')

beforeEach(() => void (server.calls = []))

it.each([
  [{ processInstanceId: 'I' }, ['C1']],
  [{}, []],
])('knows by %j whether a process has begun that got no answer', async (known, traces) => {
  server.known = known
  const { send, traces: ask } = starting('OUT_TEAM_PERMIT')
  const trail = {}
  await send({}, async learned => void Object.assign(trail, learned))
  expect(await ask!({}, trail)).toEqual(done(traces))
  expect(server.calls).toEqual(['create', 'commit', 'read'])
})

it('commits nothing while a part of the record is missing, and takes no other application for it', async () => {
  server.known = { processInstanceId: 'I' }
  const { send, traces } = starting('OUT_COMPANY_PERMIT', { between: async () => failed('refused', '') })
  const trail = {}
  await send({}, async learned => void Object.assign(trail, learned))
  expect(server.calls).not.toContain('commit')
  expect(await traces!({}, trail)).toEqual(done([]))
})

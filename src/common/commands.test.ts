import { beforeEach, expect, it, vi } from 'vitest'
import { done, failed, type Result } from './result'

const server = vi.hoisted(() => ({
  calls: [] as string[],
  commits: [] as unknown[],
  known: {} as object,
}))
vi.mock('@/common/httpServiceZQ', () => ({
  withQuery: (path: string) => path,
  get: async () => (server.calls.push('read'), done(server.known)),
  post: async (path: string) => {
    const isCommit = path.endsWith('_committed')
    server.calls.push(isCommit ? 'commit' : 'create')
    return isCommit ? server.commits.shift() : done({ id: 'C1' })
  },
}))
vi.mock('@/platform/ui', () => ({ toast: () => undefined }))
const { hasBegun, startProcess } = await import('./commands')

beforeEach(() => void (server.calls = []))

it.each([
  [{ processInstanceId: 'I' }, true],
  [{}, false],
])('knows by %j whether a process has begun that got no answer', async (known, begun) => {
  Object.assign(server, { known, commits: [failed('unanswered', '')] })
  const unanswered = {}
  expect(await hasBegun('OUT_TEAM_PERMIT', unanswered)).toBe(false)
  await startProcess('OUT_TEAM_PERMIT', {}, unanswered)
  expect(await hasBegun('OUT_TEAM_PERMIT', unanswered)).toBe(begun)
  expect(server.calls).toEqual(['create', 'commit', 'read'])
})

it('does not take the former application for one that was never committed', async () => {
  Object.assign(server, { known: { processInstanceId: 'I' }, commits: [done()] })
  const unanswered = {}
  await startProcess('OUT_TEAM_PERMIT', {}, unanswered)
  const before = async () => failed('refused', '')
  await startProcess('OUT_TEAM_PERMIT', {}, unanswered, { before })
  expect(await hasBegun('OUT_TEAM_PERMIT', unanswered)).toBe(false)
})

it('commits nothing while a part of the record is missing', async () => {
  const before = async (): Promise<Result<unknown>> => failed('refused', '')
  await startProcess('OUT_COMPANY_PERMIT', {}, {}, { before })
  expect(server.calls).toEqual(['create'])
})

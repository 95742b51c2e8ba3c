/*
 * Runs the steps of `starting` against a fake server that notes the order of its calls. What
 * `send` reports through `learn` is gathered in a trail and handed to `traces`, as after a lost
 * answer.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { done, failed } from './result'

const server = vi.hoisted(() => ({
  calls: [] as string[],
  known: {} as object,
  committed: undefined as unknown,
}))
vi.mock('@/common/httpServiceZQ', () => ({
  withQuery: (path: string) => path,
  get: async () => (server.calls.push('read'), done(server.known)),
  post: async (path: string) => {
    const isCommit = path.endsWith('_committed')
    server.calls.push(isCommit ? 'commit' : 'create')
    return isCommit ? server.committed : done({ id: 'C1' })
  },
}))
vi.mock('@/platform/ui', () => ({ toast: () => undefined }))
const { starting } = await import('./commands')

// The commit goes unanswered unless a test says otherwise.
beforeEach(() => void Object.assign(server, { calls: [], committed: failed('unanswered', '') }))

it.each([
  [{ processInstanceId: 'I' }, ['C1']],
  [{}, []],
])('knows by %j whether a process has begun that got no answer', async (known, traces) => {
  server.known = known
  const { send, traces: ask } = starting('OUT_TEAM_PERMIT')
  const trail = {}
  await send({}, async learned => void Object.assign(trail, learned))
  expect(await ask!({}, trail)).toEqual(done(traces))
  // The command's id is learned before the commit, so `traces` can read that very command
  // afterwards.
  expect(server.calls).toEqual(['create', 'commit', 'read'])
})

// A refusal in between makes `send` create a second command, and then give up. The trail stays
// empty, so `traces` finds nothing without asking the server, though a process is running there.
it('commits nothing while a part of the record is missing, and takes no other application for it', async () => {
  server.known = { processInstanceId: 'I' }
  const { send, traces } = starting('OUT_COMPANY_PERMIT', { between: async () => failed('refused', '') })
  const trail = {}
  await send({}, async learned => void Object.assign(trail, learned))
  expect(server.calls).not.toContain('commit')
  expect(await traces!({}, trail)).toEqual(done([]))
})

// The outer reply succeeds; only `success: false` in its data tells of the refusal.
it('hears a refusal to commit inside a reply that went well', async () => {
  server.committed = done({ success: false, message: '不在申报时间内' })
  const reply = await starting('PLAN_PUBLISH').send({}, async () => undefined)
  expect(reply).toMatchObject({ why: 'refused', message: '不在申报时间内' })
})

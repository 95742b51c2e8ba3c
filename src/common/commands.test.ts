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
const ask = vi.hoisted(() => vi.fn())
vi.mock('@/platform/ui', () => ({ ask, toast: () => undefined }))
const { startProcess } = await import('./commands')

beforeEach(() => void (server.calls = []))

it.each([
  [
    'starts no second process when only the answer got lost',
    'unanswered',
    { processInstanceId: 'I' },
    'read',
  ],
  ['starts it anew when the commit never arrived', 'unanswered', {}, 'read create commit'],
  ['starts it anew after a refusal', 'refused', {}, 'create commit'],
] as const)('%s', async (_, why, known, second) => {
  Object.assign(server, { known, commits: [failed(why, ''), done()] })
  const unanswered = {}
  const start = () => startProcess('OUT_TEAM_PERMIT', {}, unanswered)
  expect([(await start()).success, (await start()).success]).toEqual([false, true])
  expect(server.calls.join(' ')).toBe(`create commit ${second}`)
})

it('says when what was changed meanwhile has not been sent', async () => {
  Object.assign(server, { known: { processInstanceId: 'I' }, commits: [failed('unanswered', '')] })
  const unanswered = {}
  await startProcess('OUT_TEAM_PERMIT', { name: 'a' }, unanswered)
  const again = { ...unanswered }
  await startProcess('OUT_TEAM_PERMIT', { name: 'a' }, again)
  expect(ask).not.toHaveBeenCalled()
  await startProcess('OUT_TEAM_PERMIT', { name: 'b' }, unanswered)
  expect(ask).toHaveBeenCalledOnce()
})

it('commits nothing while a part of the record is missing', async () => {
  const before = async (): Promise<Result<unknown>> => failed('refused', '')
  await startProcess('OUT_COMPANY_PERMIT', {}, {}, { before })
  expect(server.calls).toEqual(['create'])
})

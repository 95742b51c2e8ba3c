import { beforeEach, expect, it, vi } from 'vitest'
import { done, failed, type Result } from '@/common/result'
import { planOf } from './record'

const calls: string[] = []
let commits: Result<unknown>[] = []
vi.mock('@/common/httpServiceZQ', () => ({
  withQuery: (path: string) => path,
  post: async (path: string) => {
    const isCommit = path.endsWith('_committed')
    calls.push(isCommit ? 'commit' : 'create')
    return isCommit ? commits.shift() : done({ id: 'C1' })
  },
}))
vi.mock('@/common/workflowTasks', () => ({
  updatePlanPublishCommand: async () => (calls.push('update'), done()),
}))
vi.mock('@/common/util/uploads', () => ({ uploadNew: async () => done([]) }))
vi.mock('@/common/session', () => ({ personInfo: () => ({ id: 'me' }) }))
vi.mock('@/platform/ui', () => ({ toast: () => undefined }))
const { sendPlan } = await import('./send')

beforeEach(() => void (calls.length = 0))

it.each([
  ['makes no second plan when the answer got lost', 'unanswered', ['create', 'commit', 'update', 'commit']],
  ['begins anew after a refusal', 'refused', ['create', 'commit', 'create', 'commit']],
] as const)('%s', async (_, why, expected) => {
  commits = [failed(why, ''), done()]
  const unanswered = {}
  const send = () => sendPlan(planOf(), '0', {}, unanswered)
  expect([(await send()).success, (await send()).success, calls]).toEqual([false, true, expected])
})

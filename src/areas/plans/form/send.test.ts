import { beforeEach, expect, it, vi } from 'vitest'
import { done, failed, type Result } from '@/common/result'
import { planOf } from './record'

const calls: string[] = []
let commits: Result<unknown>[] = []
/** What the server has of a plan whose commit got no answer. */
let known: object = {}
vi.mock('@/common/httpServiceZQ', () => ({}))
vi.mock('@/common/commands', () => ({
  createCommand: async () => (calls.push('create'), done('C1')),
  commitCommand: async () => (calls.push('commit'), commits.shift()),
  getCommand: async () => done(known),
  updatePlanPublishCommand: async () => (calls.push('update'), done()),
}))
vi.mock('@/common/util/uploads', () => ({ uploadNew: async () => done([]) }))
vi.mock('@/common/session', () => ({ personInfo: () => ({ id: 'me' }) }))
const { sendPlan } = await import('./send')

beforeEach(() => void (calls.length = 0))

it.each([
  ['submits the same plan when it had not arrived', 'unanswered', {}, 'create commit update commit'],
  [
    'makes no second plan when only the answer got lost',
    'unanswered',
    { processInstanceId: 'I' },
    'create commit update',
  ],
  [
    'leaves a repair that was approved at once',
    'unanswered',
    { processInstanceId: 'I', endTime: 't' },
    'create commit',
  ],
  ['submits the same plan after a refusal', 'refused', {}, 'create commit update commit'],
] as const)('%s', async (_, why, there, expected) => {
  known = there
  commits = [failed(why, ''), done()]
  const unanswered = {}
  const send = () => sendPlan(planOf(), '0', {}, unanswered)
  expect([(await send()).success, (await send()).success, calls.join(' ')]).toEqual([false, true, expected])
})

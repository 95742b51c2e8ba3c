import { beforeEach, expect, it, vi } from 'vitest'
import { done, failed, type Result } from '@/common/result'
import { planOf, type PlanData } from './record'

const calls: string[] = []
let commits: Result<unknown>[] = []
/** What the server has of a plan whose commit got no answer. */
let known: object = {}
let command: object = {}
let update: Result<unknown> = done()
vi.mock('@/common/httpServiceZQ', () => ({}))
vi.mock('@/platform/ui', () => ({ toast: () => undefined }))
vi.mock('@/common/commands', () => ({
  createCommand: async (_: string, record: object) => (calls.push('create'), (command = record), done('C1')),
  commitCommand: async () => (calls.push('commit'), commits.shift()),
  getCommand: async () => done({ ...known, command }),
  flatCommand: (found: { command: object }) => found.command,
  updatePlanPublishCommand: async () => (calls.push('update'), update),
}))
vi.mock('@/common/util/uploads', () => ({ uploadNew: async () => done([]) }))
vi.mock('@/common/session', () => ({ personInfo: () => ({ id: 'me' }) }))
const { isPlanSent, sendPlan } = await import('./send')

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

it.each([
  ['its auditor has approved it', { processInstanceId: 'I', endTime: 't' }],
  ['the change gets lost', { processInstanceId: 'I' }],
])('a plan that was changed after a lost answer is not told as sent when %s', async (_, there) => {
  known = there
  commits = [failed('unanswered', '')]
  update = failed('unanswered', '')
  const note = {}
  const send = (plan: PlanData) => sendPlan(plan, '0', {}, note)
  await send(planOf())
  expect(await isPlanSent(planOf(), '0', note)).toBe(true)
  expect((await send({ ...planOf(), location: '河口村' })).success).toBe(false)
  expect(await isPlanSent(planOf(), '0', note)).toBe(false)
})

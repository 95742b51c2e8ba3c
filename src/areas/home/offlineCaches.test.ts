import { beforeEach, expect, it, vi } from 'vitest'
import { dealZqTime, getIntervalDay } from '@/common/public/dates'
import { done, failed } from '@/common/result'

interface Day {
  id: string
  state: string
  period?: string
}
const phone = vi.hoisted(() => ({ plans: [] as Day[], replies: [] as ((state?: string) => void)[] }))
vi.mock('@/common/storage', () => ({
  peek: () => phone.plans,
  write: async (_: string, plans: Day[]) => void (phone.plans = plans),
}))
vi.mock('@/common/businessServiceZQ/permissions', () => ({ havePower: () => true }))
vi.mock('@/common/httpServiceZQ', () => ({}))
vi.mock('@/common/session', () => ({}))
vi.mock('@/common/businessServiceZQ/queries', () => ({
  getPlans: () =>
    new Promise(resolve =>
      phone.replies.push(state => resolve(state ? done([{ id: '1', state }]) : failed('unanswered', ''))),
    ),
}))
const { load3PlanData } = await import('./offlineCaches')

beforeEach(() => Object.assign(phone, { plans: [{ id: '1', state: 'NOT_STARTED' }], replies: [] }))

it('keeps what was done while an answer was on its way', async () => {
  const loading = load3PlanData()
  phone.plans = [{ id: '1', state: 'WORKING' }]
  phone.replies[0]!('NOT_STARTED')
  await loading
  expect(phone.plans[0]!.state).toBe('WORKING')
})

it.each([
  ['the older comes last', [1, 'WORKING'], [0, 'NOT_STARTED']],
  ['the older comes first', [0, 'NOT_STARTED'], [1, 'WORKING']],
  ['the newer question failed', [1], [0, 'WORKING']],
] as [string, ...[number, string?][]][])('keeps the newest answer when %s', async (_, ...answers) => {
  const all = [load3PlanData(), load3PlanData()]
  for (const [at, state] of answers) {
    phone.replies[at]!(state)
    await all[at]
  }
  expect(phone.plans[0]!.state).toBe('WORKING')
})

it('keeps work that was begun yesterday, which the server no longer tells of', async () => {
  const period = dealZqTime(getIntervalDay(-1))
  phone.plans = ['WORKING', 'COMPLETED'].map(state => ({ id: state, state, period }))
  const loading = load3PlanData()
  phone.replies[0]!('NOT_STARTED')
  await loading
  expect(phone.plans.map(({ id }) => id)).toEqual(['WORKING', '1'])
})

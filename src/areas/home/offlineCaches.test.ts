import { beforeEach, expect, it, vi } from 'vitest'
import { done } from '@/common/result'

interface Day {
  id: string
  state: string
}
const phone = vi.hoisted(() => ({ plans: [] as Day[], replies: [] as ((state: string) => void)[] }))
vi.mock('@/common/storage', () => ({
  peek: () => phone.plans,
  write: async (_: string, plans: Day[]) => void (phone.plans = plans),
}))
vi.mock('@/common/businessServiceZQ/permissions', () => ({ havePower: () => true }))
vi.mock('@/common/locationSaveHelper/queue', () => ({ waiting: () => [] }))
vi.mock('@/common/locationSaveHelper/queuedDay', () => ({ withQueue: (day: Day) => day }))
vi.mock('@/common/httpServiceZQ', () => ({}))
vi.mock('@/common/session', () => ({}))
vi.mock('@/common/businessServiceZQ/queries', () => ({
  getPlans: () => new Promise(resolve => phone.replies.push(state => resolve(done([{ id: '1', state }])))),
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

it('keeps the newest answer, whichever comes last', async () => {
  const all = [load3PlanData(), load3PlanData()]
  phone.replies[1]!('WORKING')
  await all[1]
  phone.replies[0]!('NOT_STARTED')
  await all[0]
  expect(phone.plans[0]!.state).toBe('WORKING')
})

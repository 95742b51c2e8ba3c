// @vitest-environment jsdom
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import type { PlanRow } from './planRow'

/**
 * Mock factories run before the file's ordinary constants exist, so the state they share with the
 * tests has to be hoisted with them.
 */
const phone = vi.hoisted(() => ({
  drafts: {} as Record<string, object>,
  person: {} as object,
  mailbox: undefined as unknown,
  open: vi.fn(),
}))
vi.mock('@/common/storage', async original => ({
  ...(await original<object>()),
  // Any other stored name reads as an empty list.
  read: (name: string) => (name === 'formDrafts' ? phone.drafts : []),
  write: async (_: string, value: unknown) => (phone.mailbox = value),
}))
vi.mock('@/common/session', () => ({ personInfo: () => phone.person }))
vi.mock('@/platform/pages', async original => ({
  ...(await original<object>()),
  usePage: () => ({ shown: true, open: phone.open }),
}))
const { default: PlanCard } = await import('./PlanCard.vue')

beforeEach(() => {
  // The mocks look up these properties on the same object at each call, so it is refilled, not
  // replaced.
  Object.assign(phone, { drafts: {}, person: {}, mailbox: undefined })
  phone.open.mockClear()
})

const day = { id: 'd', period: '20261224', state: 'COMPLETED' }
const row = { plan: { id: 'w', state: 'COMPLETED' }, day, steps: [], isToday: false } as unknown as PlanRow
/**
 * Mounts a new card each time, so drafts set just before are seen. When the button is missing the
 * click is skipped, and the caller finds that nothing was opened.
 */
const inspect = async () => {
  const buttons = mount(PlanCard, { props: { row }, shallow: true }).findAll('button')
  await buttons.find(button => button.text() === '现场检查')?.trigger('click')
  await flushPromises()
}

it('leads back to an inspection of work that is over, for its day', async () => {
  await inspect()
  expect(phone.open).not.toHaveBeenCalled()
  phone.drafts['inspection d'] = { content: '已查' }
  await inspect()
  // The id is that of the day, "d", not of the plan, "w"; period 20261224 becomes 2026-12-24.
  expect(phone.mailbox).toEqual({ planId: 'd', date: '2026-12-24' })
  expect(phone.open).toHaveBeenCalledWith('pages/quorlin/onDuty/dealDutyPlan', { type: 1 })
})

it("leads a leader back to the visit's own draft", async () => {
  phone.person = { positionCategory: 'LEADER' }
  // An empty draft is enough.
  phone.drafts['supervision d'] = {}
  await inspect()
  expect(phone.open.mock.calls[0]![0]).toBe('pages/quorlin/onDuty/leaderRecordAdd')
})

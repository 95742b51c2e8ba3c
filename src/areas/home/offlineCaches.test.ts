/*
 * Runs load3PlanData against a phone whose lists, rights and server answers all live in one
 * mutable object, `phone`. A question for the list stays open until the test answers it through
 * `phone.replies`, so the test decides what happens in between and which answer comes first. What
 * the load then wrote is read back from `phone.plans`. The later cases look at days begun
 * yesterday, whose fate depends on their stored state, on the queue and on what the server says of
 * each.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { dealZqTime, getIntervalDay } from '@/common/public/dates'
import { done, failed } from '@/common/result'

interface Day {
  id: string
  state: string
  period?: string
}
const phone = vi.hoisted(() => ({
  plans: [] as Day[],
  queue: [] as object[],
  replies: [] as ((state?: string) => void)[],
  /** How the server knows the days that it is asked for one by one. */
  known: {} as Record<string, string>,
  may: true,
}))
vi.mock('@/common/storage', () => ({
  // Hands out the very array that is stored, since the code under test compares lists by identity
  // to see whether somebody changed them.
  peek: (name: string) => (name === 'lineOff_Plans' ? phone.plans : phone.queue),
  // Replaces the list before the first await could yield: the code under test peeks right after
  // calling write and remembers what it finds.
  write: async (_: string, plans: Day[]) => void (phone.plans = plans),
}))
vi.mock('@/common/businessServiceZQ/permissions', () => ({ havePower: () => phone.may }))
vi.mock('@/common/httpServiceZQ', () => ({}))
vi.mock('@/common/session', () => ({}))
vi.mock('@/common/businessServiceZQ/queries', () => ({
  getPlanInfo: async (id: string) =>
    id in phone.known ? done({ id, state: phone.known[id] }) : failed('unanswered', ''),
  getPlans: () =>
    new Promise(resolve =>
      phone.replies.push(state => resolve(state ? done([{ id: '1', state }]) : failed('unanswered', ''))),
    ),
}))
const { load3PlanData } = await import('./offlineCaches')

// The tested module keeps its question counter and newest answer from test to test. That does no
// harm, because the counter only grows and each load starts from the list it finds.
beforeEach(() =>
  Object.assign(phone, {
    plans: [{ id: '1', state: 'NOT_STARTED' }],
    replies: [],
    queue: [],
    known: {},
    may: true,
  }),
)

it('keeps what was done while an answer was on its way', async () => {
  const loading = load3PlanData()
  // A new array, not a changed member: only a different reference shows that the list was touched.
  phone.plans = [{ id: '1', state: 'WORKING' }]
  phone.replies[0]!('NOT_STARTED')
  await loading
  expect(phone.plans[0]!.state).toBe('WORKING')
})

// Each pair names a question by its place and the state it is answered with; without a state the
// question fails. A failed newer question keeps nothing, so the older answer still counts.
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

/** What is left of yesterday's days after the list was renewed. */
async function leftOf(...states: string[]) {
  const period = dealZqTime(getIntervalDay(-1))
  phone.plans = states.map((state, at) => ({ id: `${state} ${at}`, state, period }))
  const loading = load3PlanData()
  // The resolver is there already, because load3PlanData reaches getPlans without awaiting
  // anything first.
  phone.replies[0]!('NOT_STARTED')
  await loading
  return phone.plans.filter(day => day.id !== '1').map(({ id, state }) => [id, state])
}

it('keeps work that was begun yesterday, which the server no longer tells of', async () => {
  expect(await leftOf('WORKING', 'COMPLETED')).toEqual([['WORKING 0', 'WORKING']])
})

it('drops what somebody else has ended since, and follows what has moved on', async () => {
  // Both days are asked for, then sifted again: COMPLETED falls out, FINISHED stays with the
  // server's state.
  phone.known = { 'WORKING 0': 'COMPLETED', 'WORKING 1': 'FINISHED' }
  expect(await leftOf('WORKING', 'WORKING')).toEqual([['WORKING 1', 'FINISHED']])
})

it('keeps the day whose start still waits here at midnight, as the server knows it', async () => {
  // Only the first day has a queue entry, so the second is dropped before the server is asked
  // about it.
  phone.queue = [{ id: 'NOT_STARTED 0', tabCurrentIndex: 0, imageList: [] }]
  phone.known = { 'NOT_STARTED 0': 'NOT_STARTED' }
  expect(await leftOf('NOT_STARTED', 'NOT_STARTED')).toEqual([['NOT_STARTED 0', 'NOT_STARTED']])
})

it('renews the list of a former role until nothing is left of it', async () => {
  phone.may = false
  const loading = load3PlanData()
  phone.replies[0]!('COMPLETED')
  await loading
  expect(phone.plans[0]!.state).toBe('COMPLETED')
  phone.plans = []
  await load3PlanData()
  // Still one question: without the right, an empty list is not renewed.
  expect(phone.replies).toHaveLength(1)
})

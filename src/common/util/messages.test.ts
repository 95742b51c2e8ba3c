/*
 * Checks when the unread count is asked for and when the popup may open, with fake time and a
 * counter of requests. The mocked clock reads Date.now, which the fake timers move along with the
 * intervals, so both agree on how long the app was away.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'

const phone = vi.hoisted(() => ({ token: 'token', person: {} as object, count: 3 as unknown, asked: 0 }))
vi.mock('@/common/httpServiceZQ', () => ({
  getToken: () => phone.token,
  get: async () => {
    phone.asked++
    return { success: true, data: phone.count }
  },
}))
vi.mock('@/common/storage', () => ({ read: (key: string) => (key === 'personInfo' ? phone.person : 'me') }))
vi.mock('@/platform/clock', () => ({ now: () => Date.now() }))

const { useAppStore } = await import('@/common/store/appStore')
const { clearMsgTiming, creatMsgTiming, dropMessagesQuestions } = await import('./messages')
const minutes = (count: number) => vi.advanceTimersByTimeAsync(count * 60_000)

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  Object.assign(phone, { token: 'token', person: { teamId: 't' }, count: 3, asked: 0 })
  // The timer belongs to the module and outlives a test, so it is stopped here. This needs the
  // store, hence the place after setActivePinia.
  clearMsgTiming()
})

it('asks every half hour with one timer, and at once after a longer absence', async () => {
  await minutes(10)
  creatMsgTiming()
  creatMsgTiming()
  // Ten minutes away is below the half hour, so nothing is asked at once. Two starts must still
  // give a single request at minute 30.
  await minutes(29)
  expect(phone.asked).toBe(0)
  await minutes(1)
  expect(phone.asked).toBe(1)
  expect(useAppStore()).toMatchObject({ messagesCount: 3, msgPopupFlag: true })
  clearMsgTiming()
  await minutes(31)
  expect(phone.asked).toBe(1)
  creatMsgTiming()
  expect(phone.asked).toBe(2)
})

it('does not open the popup again for a question from before it was closed', async () => {
  const store = useAppStore()
  // Time 0 makes the absence longer than the period, so starting the timer asks immediately.
  store.goBackstageTime = 0
  creatMsgTiming()
  await minutes(0)
  expect(store.msgPopupFlag).toBe(true)
  creatMsgTiming()
  store.msgPopupFlag = false
  // The second question is still under way here. Dropping it makes its answer stale, so the popup
  // stays closed until the next regular question.
  dropMessagesQuestions()
  await minutes(0)
  expect(store.msgPopupFlag).toBe(false)
  await minutes(30)
  expect(store.msgPopupFlag).toBe(true)
})

it.each([{ token: '' }, { person: {} }])('asks nothing for %o', async missing => {
  Object.assign(phone, missing)
  useAppStore().goBackstageTime = 0
  creatMsgTiming()
  // Long enough for two periods, so neither the immediate question nor a timer can go unnoticed.
  await minutes(61)
  expect(phone.asked).toBe(0)
})

/*
 * Runs useDailyCards against mocked pages, network state and card sources. The hoisted home object
 * sets what the mocks answer, records what was asked, and catches the callbacks that the
 * composable registers, so that a test can fire a page show or a timer tick itself.
 */
import { expect, it, vi } from 'vitest'
import { dealZqTime, getIntervalDay } from '@/common/public/dates'
import { done, failed } from '@/common/result'

const home = vi.hoisted(() => ({
  shown: true,
  show: () => {},
  every: () => {},
  asked: [] as unknown[],
  answers: false,
  kept: [{ btnTitle: '继续作业' }] as object[],
}))
vi.mock('@/platform/pages', () => ({
  usePage: () => Object.assign(home, { every: (_: number, work: () => void) => (home.every = work) }),
  onShow: (show: () => void) => (home.show = show),
}))
// Being offline also keeps refresh from asking for the directors' devices.
vi.mock('@/common/locationSaveHelper/network', () => ({ getNetStateIsOffline_sync: () => true }))
vi.mock('./dailyCards', () => ({
  keptCards: () => home.kept,
  loadDailyCards: async (options: unknown) => {
    home.asked.push(options)
    return home.answers ? done([{ btnTitle: '恢复暂停' }]) : failed('unanswered', '请求超时')
  },
}))
const { useDailyCards } = await import('./useDailyCards')

it('asks again, quietly, until the cards are right', async () => {
  const { cards, refresh } = useDailyCards()
  // Calling useDailyCards has replaced the registering function in home.every with the registered
  // work.
  const again = home.every
  // Nothing has failed yet, so this show asks for nothing; the first entry in asked comes from
  // refresh.
  home.show()
  await refresh()
  // It fails again when home is shown, and while somebody waits there.
  home.show()
  await vi.waitFor(() => expect(home.asked).toEqual([{ quiet: false }, { quiet: true }]))
  home.answers = true
  // A tick does nothing while a request is running, so it is repeated until one meets the failed
  // phase and the cards arrive.
  await vi.waitFor(() => {
    again()
    expect(cards.value[0]!.btnTitle).toBe('恢复暂停')
  })
  home.asked = []
  home.show()
  expect(home.asked).toEqual([])
  // What fails behind another page isn't told there.
  home.shown = false
  await refresh()
  expect(home.asked).toEqual([{ quiet: true }])
})

it("shows today's work after a night, though nobody answers", async () => {
  home.answers = false
  const [before, now] = [-1, 0].map(shift => [{ period: dealZqTime(getIntervalDay(shift)) }])
  home.kept = before!
  const { cards, refresh } = useDailyCards()
  // The composable already holds yesterday's cards; only a second look at the kept ones can bring
  // today's.
  home.kept = now!
  await refresh()
  expect(cards.value).toBe(now)
})

/*
 * Runs useSite against a mocked phone whose clock, network, position fixes and addresses are
 * variables that a test sets before each step. comeBack moves the clock, fires the page's show
 * callback and lets the search finish, so one call stands for one return to the page. The
 * variables are set anew before each test, except the clock, which runs on through all of them.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { getFormatTimeWithDate } from '@/common/public/dates'
import { failed, type Result } from '@/common/result'
import type { Position } from '@/common/util/positions'
import { outdatedPlace } from './site'

const phone = vi.hoisted(() => ({
  time: Date.parse('2026-12-23T08:00:00'),
  show: () => {},
  pick: (_: object) => {},
  toast: vi.fn(),
}))
const offline = ref(false)
vi.mock('@/platform/clock', () => ({ now: () => phone.time, today: () => new Date(phone.time) }))
vi.mock('@/platform/ui', () => ({ toast: phone.toast }))
vi.mock('@/platform/pages', () => ({
  usePage: () => ({ on: (_: string, picked: typeof phone.pick) => (phone.pick = picked) }),
  onShow: (show: () => void) => (phone.show = show),
}))
vi.mock('@/composables/useOffline', () => ({ useOffline: () => offline }))

/**
 * Stamped with the clock at the moment of the call, so a place made before comeBack(60) is an hour
 * old afterwards.
 */
const at = (longitude: number, location = ''): Position => ({
  longitude,
  latitude: 28,
  system: 'GCJ-02',
  location,
  time: getFormatTimeWithDate(new Date(phone.time)),
})
let fix: () => Result<Position & { accuracy?: number }>
let latest: Position | undefined
const searches = vi.fn()
let address = ''
vi.mock('@/common/util/positions', () => ({
  getPosition: async (how: unknown) => (searches(how), fix()),
  latestFix: () => latest,
  getLocationStorageInfo: () => undefined,
  checkOpenGps: async () => true,
}))
vi.mock('@/common/util/addresses', () => ({
  addressOf: async (position: Position) => (address ? { ...position, location: address } : undefined),
}))
const { useSite } = await import('./useSite')

const found = (position: Position) => () => ({ success: true as const, data: position })
const comeBack = async (minutes = 0) => {
  phone.time += minutes * 60_000
  phone.show()
  await new Promise(resolve => setTimeout(resolve))
}

beforeEach(() => {
  offline.value = false
  latest = undefined
  vi.clearAllMocks()
  address = '东大街'
  fix = found(at(112))
})

it('says when the place could not be found again, and asks before the old one is submitted', async () => {
  const { site } = useSite()
  await comeBack()
  expect(site.value).toMatchObject({ location: '东大街' })
  expect(outdatedPlace(site.value)).toBeUndefined()
  fix = () => failed('unanswered', '定位失败！')
  // After an hour the place is older than the two minutes that a failed search tolerates, so it
  // becomes outdated.
  await comeBack(60)
  expect(phone.toast).toHaveBeenCalledWith('定位失败！', expect.anything())
  expect(outdatedPlace(site.value)?.content).toContain('东大街')
})

it('does not take the old address along to where there is no network, and asks for it when that is back', async () => {
  const { site } = useSite()
  await comeBack()
  offline.value = true
  fix = found(at(112.3))
  await comeBack(60)
  expect(site.value).toMatchObject({ longitude: 112.3, location: '' })
  address = '工业路'
  // The watcher on the network starts this search. Coming back wouldn't: no time passes and there
  // are coordinates already.
  offline.value = false
  await comeBack()
  expect(site.value).toMatchObject({ longitude: 112.3, location: '工业路' })
})

it('keeps the place when only its address could not be asked for again', async () => {
  const { site } = useSite()
  await comeBack()
  address = ''
  // The fix itself carries the address already held. That counts as having stayed, so the old
  // place remains with 112 and not 112.001.
  fix = found(at(112.001, '东大街'))
  await comeBack(60)
  expect(site.value).toMatchObject({ longitude: 112, location: '东大街', state: undefined })
  // This fix names no address, so nothing shows that the person stayed: the new coordinates
  // replace the place and the old address goes.
  fix = found(at(112.3))
  await comeBack(60)
  expect(site.value).toMatchObject({ longitude: 112.3, location: '' })
})

it('searches again when somebody comes back without a place, and never asks twice to be allowed', async () => {
  fix = () => failed('unanswered', '定位失败！')
  const { site } = useSite()
  await comeBack()
  await comeBack()
  // Only the very first search may ask aloud. The second runs although no time has passed, because
  // there is still no place.
  expect(searches.mock.calls).toEqual([[{ isQuiet: false }], [{ isQuiet: true }]])
  fix = found(at(112))
  await comeBack()
  expect(site.value).toMatchObject({ longitude: 112, location: '东大街' })
})

it('takes over what was found for others since it began, and nothing older', async () => {
  // Known before useSite begins, so it is remembered as the earlier fix and isn't taken over.
  latest = at(111)
  fix = () => failed('unanswered', '定位失败！')
  const { site } = useSite()
  await comeBack()
  expect(site.value.longitude).toBeUndefined()
  // A different object from the earlier fix, and of the same day, so it is taken over. The search
  // fails again, but the address is still asked for with these coordinates, which gives 东大街.
  latest = at(112)
  await comeBack()
  expect(site.value).toMatchObject({ longitude: 112, location: '东大街', startPositionType: 'app' })
})

// The limit is 200 m and holds only against a place picked on the map. 2500 is too vague, so 西大街
// stays; 20 replaces it; a fix without an accuracy counts as 0 and replaces it too.
it.each([
  [2500, '西大街'],
  [20, '东大街'],
  [undefined, '东大街'],
])('after a fix that is exact to %s m a chosen place becomes %s', async (accuracy, location) => {
  const { site, refresh } = useSite()
  await comeBack()
  phone.pick({ longitude: 113, latitude: 28, location: '西大街', time: at(113).time })
  fix = found({ ...at(112), accuracy } as Position)
  await refresh()
  expect(site.value.location).toBe(location)
  expect(phone.toast).toHaveBeenCalledWith(
    location === '西大街' ? '定位不够精确，保留所选位置' : '定位刷新成功',
  )
})

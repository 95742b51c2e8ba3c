/*
 * Checks how a position is sought on a phone that one shared object, `phone`, plays. The mocked
 * plugin takes permissions and answers from it and records there how it was asked. It is hoisted
 * because `vi.mock` factories run ahead of the file's other code; the tests fill it before they
 * call `positionFix`.
 */
import { beforeEach, expect, it, vi } from 'vitest'

const phone = vi.hoisted(() => ({
  answers: [] as (string | object)[],
  asked: 0,
  how: [] as unknown[],
  allowed: {} as object,
}))
vi.mock('@capacitor/core', () => ({
  Capacitor: { isNativePlatform: () => true, getPlatform: () => 'ios' },
}))
vi.mock('@capacitor/geolocation', () => ({
  Geolocation: {
    checkPermissions: async () => phone.allowed,
    getCurrentPosition: async ({ enableHighAccuracy }: { enableHighAccuracy: boolean }) => {
      phone.how.push(enableHighAccuracy)
      // A string is thrown as the plugin's error code, anything else is returned; a promise among
      // the answers is awaited, so one that never settles plays a search without end.
      const answer = phone.answers[phone.asked++]
      if (typeof answer !== 'string') return answer
      throw Object.assign(new Error('refused'), { code: `OS-PLUG-GLOC-${answer}` })
    },
  },
}))
const { locationBarrier, positionFix } = await import('./position')

const found = { coords: { longitude: 112, latitude: 28 } }
beforeEach(() => void Object.assign(phone, { asked: 0, how: [] }))

// A fix waits behind '0003' too, so asking again would find it: the count of 1 shows that nobody
// did.
it.each([
  ['goes on searching after a passing error', ['0002', found], found.coords, 2],
  ['asks nobody twice who has forbidden it', ['0003', found], undefined, 1],
])('%s', async (_, answers, place, asked) => {
  phone.answers = answers
  expect(await positionFix()).toEqual(place)
  expect(phone.asked).toBe(asked)
})

const past = { ...found, timestamp: Date.parse('2026-01-01T08:00:00') }
// The same timestamp twice gives no place, while one 2000 ms later is accepted however old it
// looks.
it.each([
  ['is left out when the phone has nothing newer', past, undefined],
  ['holds on a phone whose clock is wrong', { ...past, timestamp: past.timestamp + 2000 }, found.coords],
  ['holds there too when the next search takes too long', new Promise(() => {}), found.coords],
])('a fix that looks old %s', async (_, next, place) => {
  vi.useFakeTimers()
  phone.answers = [past, next]
  const fix = positionFix()
  await vi.advanceTimersByTimeAsync(16_000)
  expect(await fix).toEqual(place)
  vi.useRealTimers()
})

it.each([
  ['denied', 'denied', [], 'permission'],
  ['denied', 'granted', [false], 'precision'],
  ['granted', 'granted', [true], undefined],
])(
  'a place %s, and %s roughly, is sought no further, and says so',
  async (location, coarse, how, barrier) => {
    phone.allowed = { location, coarseLocation: coarse }
    phone.answers = [found]
    await positionFix({ isQuiet: true })
    expect(phone.how).toEqual(how)
    expect(await locationBarrier()).toBe(barrier)
  },
)

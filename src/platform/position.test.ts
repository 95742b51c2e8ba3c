import { beforeEach, expect, it, vi } from 'vitest'

const phone = vi.hoisted(() => ({ answers: [] as (string | object)[], asked: 0 }))
vi.mock('@capacitor/core', () => ({
  Capacitor: { isNativePlatform: () => true, getPlatform: () => 'ios' },
}))
vi.mock('@capacitor/geolocation', () => ({
  Geolocation: {
    getCurrentPosition: async () => {
      const answer = phone.answers[phone.asked++]
      if (typeof answer !== 'string') return answer
      throw Object.assign(new Error('refused'), { code: `OS-PLUG-GLOC-${answer}` })
    },
  },
}))
const { positionFix } = await import('./position')

const found = { coords: { longitude: 112, latitude: 28 } }
beforeEach(() => void (phone.asked = 0))

it.each([
  ['goes on searching after a passing error', ['0002', found], found.coords, 2],
  ['asks nobody twice who has forbidden it', ['0003', found], undefined, 1],
])('%s', async (_, answers, place, asked) => {
  phone.answers = answers
  expect(await positionFix()).toEqual(place)
  expect(phone.asked).toBe(asked)
})

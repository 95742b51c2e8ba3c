/*
 * Drives followPosition through a fake enterprise platform. A told fix gets its address and
 * converted coordinates from invoke, and what is saved lands in phone.known. Each step builds on
 * the time and position left by the one before, so their order matters.
 */
import { expect, it, vi } from 'vitest'
import type { LocationStorageInfo } from './positions'

/**
 * Mock factories are lifted above the imports, so the state they share has to be created there
 * too.
 */
const phone = vi.hoisted(() => ({ time: 0, known: undefined as LocationStorageInfo | undefined }))
vi.mock('@/platform/clock', () => ({ now: () => phone.time, today: () => new Date(phone.time) }))
vi.mock('@/common/httpServiceZQ', () => ({ versionText: '' }))
vi.mock('@/platform/position', () => ({}))
vi.mock('@/common/storage', () => ({
  peek: () => phone.known,
  write: async (_: string, value: LocationStorageInfo) => void (phone.known = value),
}))

// The platform: answers as text on Android, as records on iOS, and tells positions by itself.
type Tell = (event: object) => void
let tell: Tell = () => undefined
let address = ' 云溪镇东大街 18 号 '
vi.stubGlobal('window', {
  jovnet: {
    invoke(call: string, { data }: { data: { function: string; data: object } }, answer: Tell) {
      const { function: name, data: asked } = data
      const found =
        name === 'reGeocodeSearch'
          ? { regeocodeAddress: { formatAddress: address, adCode: '990101' } }
          : (asked as { fromCoordinate: object }).fromCoordinate
      // The coordinate comes back unchanged, which leaves only the app's own shift in the result.
      answer({ err_msg: `${call}:ok`, data: name === 'reGeocodeSearch' ? JSON.stringify(found) : found })
    },
    Location: {
      config: () => undefined,
      start: () => undefined,
      on: (_: string, listener: Tell) => void (tell = listener),
    },
  },
})
const { followPosition } = await import('./continuousPositions')

const arrive = async (latitude: number, minutes: number, kind = 'data') => {
  phone.time += minutes * 60_000
  tell({ [kind]: { coord: [112, latitude] } })
  // The listener does not wait for keepFix, so its promises get a moment to settle.
  await new Promise(resolve => setTimeout(resolve, 5))
  return phone.known?.coordinateY
}

it('keeps the newest believable position with its address', async () => {
  followPosition()
  const first = await arrive(28, 1)
  expect(phone.known).toMatchObject({ storage_location: '云溪镇东大街 18 号', adCode: '990101' })
  // A hundredth of a degree is 1.1 km.
  expect(await arrive(28.05, 3), '5.6 km in 3 minutes').toBe(first)
  // The refused fix left the saved time alone, so this one counts 3 minutes from the first: 4.4 km
  // make about 89 km/h, below the limit of 100, where 5.6 km made 111.
  const second = await arrive(28.04, 0, 'location')
  expect(second).toBeCloseTo(first! + 0.04, 3)
  address = ' '
  expect(await arrive(28.04, 60), 'no address').toBe(second)
  expect(phone.known?.time).toContain(':04:00')
  expect(await arrive(0, 1), 'no place').toBe(second)
})

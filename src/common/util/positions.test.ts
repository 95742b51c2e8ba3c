import { beforeEach, expect, it, vi } from 'vitest'
import type { LocationStorageInfo } from './positions'

const phone = vi.hoisted(() => ({ known: undefined as LocationStorageInfo | undefined }))
vi.mock('@/common/storage', () => ({
  peek: () => phone.known,
  write: async (_: string, value: LocationStorageInfo) => void (phone.known = value),
  remove: async () => void (phone.known = undefined),
}))
const fix = vi.hoisted(() => ({ value: undefined as object | undefined }))
vi.mock('@/platform/position', () => ({ positionFix: () => Promise.resolve(fix.value) }))
const positions = await import('./positions')

beforeEach(() => void (phone.known = undefined))

async function fixAt(latitude: number) {
  fix.value = { longitude: 112, latitude }
  const found = await positions.getPosition()
  return found.success ? found.data : undefined
}

it('keeps an address only in the neighbourhood of where it was found', async () => {
  const start = (await fixAt(28))!
  await positions.saveAppLocationAddr({ ...start, location: '示例省云溪市东大街' })
  expect(await fixAt(28.001), '111 m on').toMatchObject({ city: '云溪', location: '示例省云溪市东大街' })
  expect(positions.getLocationStorageInfo()).toMatchObject({ location: '示例省云溪市东大街' })
  // Step by step it would travel along.
  expect(await fixAt(28.002), '222 m on').toMatchObject({ location: '' })
  expect(positions.getLocationStorageInfo()).toMatchObject({ location: '' })
})

it.each([
  ['东大街 18 号', 'Selmor', '东大街 18 号'],
  ['', '云溪', '示例省云溪市'],
])('after the address "%s" the city is %s', async (location, city, kept) => {
  await positions.saveAppLocationAddr({ longitude: 112, latitude: 28, location: '示例省云溪市' })
  await positions.saveAppLocationAddr({ longitude: 112, latitude: 28, location })
  expect(positions.getLocationStorageInfo()).toMatchObject({ city, location: kept })
})

it('says why there is no position, and forgets one of yesterday', async () => {
  fix.value = undefined
  expect(await positions.getPosition()).toMatchObject({ success: false, why: 'unanswered' })
  await positions.saveLocationStorageInfo({ longitude: 112, latitude: 28 })
  await positions.clearLocationStorage()
  expect(phone.known).toBeDefined()
  await positions.saveLocationStorageInfo({ longitude: 112, latitude: 28, time: '2020-01-01 08:00:00' })
  await positions.clearLocationStorage()
  expect(phone.known).toBeUndefined()
})

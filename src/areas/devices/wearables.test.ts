import { expect, it, vi } from 'vitest'
import type { DailyPlan, Plan } from '@/common/records'

const server = vi.hoisted(() => ({ people: undefined as object[] | undefined, devices: [] as object[] }))
vi.mock('@/platform/clock', async original => ({ ...(await original<object>()), now: () => 1e12 }))
vi.mock('@/common/deviceHttpService', () => ({
  askDeviceServer: async (_: boolean, path: string) => {
    const result = path.endsWith('person') ? server.people : server.devices
    return result ? { success: true, data: { result } } : { success: false }
  },
}))
const { dealWithItemList } = await import('./wearables')
const { getCapIconUrl } = await import('./pictures')

const cameras = [
  { cameraId: 'fixed', cameraType: '55' },
  { cameraId: 'helmet', cameraType: 25 },
  { cameraId: 'vest', cameraType: '26' },
]
const row = () => ({
  plan: { id: 'p', directorId: 'd' } as Plan,
  day: { id: 'day' } as DailyPlan,
  cameras,
})

it('tells which devices of a plan are with its director, and where he is', async () => {
  server.people = [
    { personId: 'other', devices: [{ deviceId: 'helmet', isOnline: true }] },
    {
      personId: 'd',
      devices: [{ deviceId: 'vest', updateTimestamp: 1e12 - 7_199_999, latitude: 28, longitude: 112 }],
    },
  ]
  server.devices = [{ deviceId: 'helmet', isOnline: true }]
  const found = row()
  await dealWithItemList([found])
  expect(found).toMatchObject({
    plan: { hasBindDevice: true, onLineDevice: { deviceId: 'vest' } },
    smartDeviceCameras: [{ cameraId: 'helmet', hasBind: false, isOnline: true }, { hasBind: true }],
    fixedCameras: [{ cameraId: 'fixed' }],
  })
  expect(Number(found.day.startingCoordinateX)).toBeCloseTo(112.005, 2)
  expect(Number(found.day.startingCoordinateY)).toBeCloseTo(27.997, 2)
})

it('leaves plans as they are when nobody can tell', async () => {
  server.people = undefined
  const found = row()
  await dealWithItemList([found])
  expect(found).toEqual(row())
})

it('draws a device by its battery, its signal and who can reach it', () => {
  const helmet = { deviceType: '25', isOnline: true, electricity: 80, dbm: -80 } as never
  const pictures = [
    getCapIconUrl(helmet, true, '25'),
    getCapIconUrl(helmet, true, '26'),
    getCapIconUrl({ ...(helmet as object), electricity: 20 }, true, '25'),
    getCapIconUrl({ ...(helmet as object), dbm: -100 }, true, '25'),
    getCapIconUrl({ updateTimestamp: 1e12 - 7_199_999 }, true, '25'),
    getCapIconUrl({ updateTimestamp: 1e12 - 7_200_000 }, true, '25'),
    getCapIconUrl(undefined, false, '25'),
  ]
  expect(new Set(pictures).size).toBe(pictures.length)
})

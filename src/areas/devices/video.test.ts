import { beforeEach, expect, it, vi } from 'vitest'
import type { DailyPlan } from '@/common/records'
import type { PageHandle } from '@/platform/pages'
import type { SmartDevice } from './wearables'

const phone = vi.hoisted(() => ({ time: 1e12, toasts: [] as string[], mayWatch: true, isOnline: true }))
vi.mock('@/platform/clock', () => ({ now: () => phone.time }))
vi.mock('@/platform/ui', () => ({
  toast: (text: string) => phone.toasts.push(text),
  busy: (_: string, work: () => unknown) => work(),
}))
vi.mock('@/common/businessServiceZQ/permissions', () => ({ havePower: () => phone.mayWatch }))
vi.mock('@/common/session', () => ({ personInfo: () => ({ id: 'me', name: '我' }) }))
vi.mock('@/common/util/positions', () => ({
  getPosition: async () => ({ success: true, data: { location: '东大街' } }),
}))
vi.mock('@/common/deviceHttpService', () => ({
  autoBaseHttpRequest: async () => ({
    success: true,
    data: { result: { isOnline: phone.isOnline, sipCode: '34' } },
  }),
}))
const { playVideo } = await import('./video')

const open = vi.fn()
const watch = (device?: Partial<SmartDevice>, day: Partial<DailyPlan> = { state: 'WORKING' }) =>
  playVideo({ open } as unknown as PageHandle, device as SmartDevice, { id: '1', ...day })
const online = { deviceId: 'd', isOnline: true }

beforeEach(() => {
  Object.assign(phone, { time: phone.time + 1000, toasts: [], mayWatch: true, isOnline: true })
  open.mockClear()
})

it('opens a device that is online, once for two taps', async () => {
  await Promise.all([watch(online), watch(online)])
  expect(open).toHaveBeenCalledOnce()
  expect(open.mock.calls[0]![1]).toMatchObject({ param: { uuid: 'd', sipCode: '34', address: '东大街' } })
})

it.each<[string, () => Promise<void>]>([
  ['未开工', () => watch(online, { state: 'NOT_STARTED' })],
  ['已收工', () => watch(online, { state: 'COMPLETED' })],
  ['已解绑', () => watch(online, { state: 'WORKING', hasBindDevice: false })],
  ['信号弱', () => watch({ deviceId: 'd', updateTimestamp: phone.time - 7_199_999 })],
  ['已离线', () => watch({ deviceId: 'd', updateTimestamp: phone.time - 7_200_000 })],
  ['已离线', () => watch()],
  ['无查看视频权限', () => ((phone.mayWatch = false), watch(online))],
  // It went off since the list was loaded.
  ['已离线', () => ((phone.isOnline = false), watch(online))],
])('says why not: %s', async (why, ask) => {
  await ask()
  expect(phone.toasts.join()).toContain(why)
  expect(open).not.toHaveBeenCalled()
})

import { beforeEach, expect, it, vi } from 'vitest'
import type { DailyPlan } from '@/common/records'
import type { PageHandle } from '@/platform/pages'
import type { DeviceRow, SmartCamera } from './wearables'

const phone = vi.hoisted(() => ({
  time: 1e12,
  toasts: [] as string[],
  mayWatch: true,
  isOnline: true,
  filed: [] as string[] | undefined,
}))
vi.mock('@/platform/clock', async original => ({ ...(await original<object>()), now: () => phone.time }))
vi.mock('@/platform/ui', () => ({
  toast: (text: string) => phone.toasts.push(text),
  busy: (_: string, work: () => unknown) => work(),
}))
vi.mock('@/common/businessServiceZQ/permissions', () => ({ havePower: () => phone.mayWatch }))
vi.mock('@/common/session', () => ({ personInfo: () => ({ id: 'me', name: '我' }) }))
vi.mock('@/common/util/positions', () => ({
  getPosition: async () => ({ success: true, data: { location: '东大街' } }),
}))
vi.mock('@/common/httpServiceZQ', async original => ({
  ...(await original<object>()),
  get: async () =>
    phone.filed
      ? { success: true, data: { items: phone.filed.map(id => ({ plan: { id } })) } }
      : { success: false, why: 'unanswered' },
}))
vi.mock('@/common/deviceHttpService', () => ({
  askDeviceServer: async () => ({
    success: true,
    data: { result: { isOnline: phone.isOnline, sipCode: '34' } },
  }),
}))
const { playVideo } = await import('./video')

const open = vi.fn()
const bound = { hasBindDevice: true } as DeviceRow['plan']
const watch = (
  device?: Partial<SmartCamera>,
  day: Partial<DailyPlan> = { state: 'WORKING' },
  plan: DeviceRow['plan'] = bound,
) => playVideo({ open } as unknown as PageHandle, device, plan, { id: '1', ...day })
const online = { deviceId: 'd', isOnline: true }

beforeEach(() => {
  Object.assign(phone, { time: phone.time + 1000, toasts: [], mayWatch: true, isOnline: true, filed: [] })
  open.mockClear()
})

it('opens a device that is online, once for two taps', async () => {
  await Promise.all([watch(online), watch(online)])
  expect(open).toHaveBeenCalledOnce()
  expect(open.mock.calls[0]![1]).toMatchObject({ param: { uuid: 'd', sipCode: '34', address: '东大街' } })
})

it('files one inspection a day for each plan, and one too many when nobody can tell', async () => {
  const flags = []
  for (const filed of [['2'], ['2', '1'], undefined]) {
    phone.time += 1000
    phone.filed = filed
    await watch(online)
    flags.push((open.mock.lastCall![1] as { param: { uploadImg: boolean } }).param.uploadImg)
  }
  expect(flags).toEqual([true, false, true])
})

it.each<[string, () => Promise<void>]>([
  ['未开工', () => watch(online, { state: 'NOT_STARTED' })],
  ['已收工', () => watch(online, { state: 'COMPLETED' })],
  ['已解绑', () => watch(online, undefined, {} as DeviceRow['plan'])],
  ['已解绑', () => watch({ ...online, hasBind: false })],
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

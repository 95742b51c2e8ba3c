import { beforeEach, expect, it, vi } from 'vitest'
import type { Progress } from '@/platform/packages'
import { settings } from '@/settings'
import type { Update } from './version'

const phone = vi.hoisted(() => ({
  waiting: undefined as { path: string; version: string } | undefined,
  files: [] as string[],
  size: 0,
  aborted: false,
  toasts: [] as string[],
}))
vi.mock('@/common/storage', () => ({
  peek: () => phone.waiting,
  write: async (_: string, value: typeof phone.waiting) => void (phone.waiting = value),
  remove: async () => void (phone.waiting = undefined),
}))
vi.mock('@/platform/ui', () => ({ toast: (text: string) => phone.toasts.push(text) }))
vi.mock('@/platform/environment', () => ({ platformName: () => 'android' }))
vi.mock('@/platform/packages', () => ({
  hasPackage: async (path: string) => phone.files.includes(path),
  abortPackage: async () => void (phone.aborted = true),
  downloadPackage: async (url: string, tell: (progress: Progress) => void) => {
    tell({ received: phone.size / 2, total: phone.size })
    if (phone.aborted) return undefined
    tell({ received: phone.size, total: phone.size })
    phone.files.push(url)
    return url
  },
}))
const offered: Update = { downUrl: '/2.apk', downVersion: '1.0.2', describe: '', is_force: false }
vi.mock('./version', () => ({ updateVersion: async () => offered }))
const { waitingPackage } = await import('./silentUpdate')
const { onProgressUpdate, silenceUpdate } = await import('./uncalled')

beforeEach(() => {
  Object.assign(phone, { waiting: undefined, files: [], size: 2 ** 21, aborted: false, toasts: [] })
  settings.packageHosts = []
})

it('fetches a newer package once and tells how far it is', async () => {
  const told: unknown[] = []
  onProgressUpdate(progress => told.push(progress))
  await silenceUpdate(false)
  await silenceUpdate(false)
  expect(told).toEqual(['notStarted', 50, 100])
  expect(await waitingPackage(offered)).toBe('/2.apk')
})

it('never offers a waiting package as another version', async () => {
  Object.assign(phone, { waiting: { path: '/1.apk', version: '1.0.1' }, files: ['/1.apk'] })
  expect(await waitingPackage(offered)).toBeUndefined()
})

it.each([
  ['is smaller than any package', () => (phone.size = 2 ** 20 - 1)],
  ['comes from a foreign host', () => (settings.packageHosts = ['update.example'])],
])('keeps nothing that %s, and says so', async (_, spoil) => {
  spoil()
  await silenceUpdate(false)
  expect([phone.waiting, phone.files, phone.toasts]).toEqual([undefined, [], ['安装包下载失败']])
})

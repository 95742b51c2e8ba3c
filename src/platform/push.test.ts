import { beforeEach, expect, it, vi } from 'vitest'
import { settings } from '@/settings'
import { startPush } from './push'

vi.mock('@capacitor/core', () => ({ Capacitor: { isNativePlatform: () => true } }))

const listeners = new Map<string, (told: unknown) => void>()
const register = vi.fn()
vi.mock('@capacitor/push-notifications', () => ({
  PushNotifications: {
    addListener: (event: string, tell: (told: unknown) => void) => listeners.set(event, tell),
    requestPermissions: () => ({ receive: 'granted' }),
    register: () => register(),
  },
}))

const told = vi.fn()
beforeEach(() => void vi.clearAllMocks())

it('leaves the push service alone where the build has none: that would end the app', async () => {
  await startPush(told, told)
  expect(register).not.toHaveBeenCalled()
})

it('shows a notice with its text, and nothing where the phone keeps it to itself', async () => {
  Object.assign(settings, { hasPush: true })
  await startPush(vi.fn(), told)
  expect(register).toHaveBeenCalled()
  const tap = (notification: object) => listeners.get('pushNotificationActionPerformed')!({ notification })
  // Android
  tap({ id: '1', data: { 'google.sent_time': 1 } })
  expect(told).not.toHaveBeenCalled()
  // an iPhone
  tap({ id: '2', title: '计划变更', body: '明日作业取消', data: {} })
  expect(told).toHaveBeenCalledWith({ title: '计划变更', content: '明日作业取消' })
})

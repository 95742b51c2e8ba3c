import { Capacitor } from '@capacitor/core'
import { settings } from '@/settings'

interface Notice {
  title: string
  content: string
}

/** Registers for notifications. A browser has none; a phone whose build has no push service would end the app. */
export async function startPush(
  onId: (id: string) => void,
  onNotice: (notice: Notice) => void,
): Promise<void> {
  if (!Capacitor.isNativePlatform() || !settings.hasPush) return
  const { PushNotifications } = await import('@capacitor/push-notifications')
  // Android keeps the text of a notice that was tapped to itself.
  const tell = ({ title = '', body = '' }: { title?: string; body?: string }) => {
    if (title || body) onNotice({ title, content: body })
  }
  await PushNotifications.addListener('registration', ({ value }) => onId(value))
  await PushNotifications.addListener('pushNotificationReceived', tell)
  await PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
    tell(notification),
  )
  const { receive } = await PushNotifications.requestPermissions()
  if (receive === 'granted') await PushNotifications.register()
}

import { Capacitor } from '@capacitor/core'

interface Notice {
  title: string
  content: string
}

/** Registers for notifications. A browser has none. */
export async function startPush(
  onId: (id: string) => void,
  onNotice: (notice: Notice) => void,
): Promise<void> {
  if (!Capacitor.isNativePlatform()) return
  const { PushNotifications } = await import('@capacitor/push-notifications')
  const tell = ({ title = '', body = '' }: { title?: string; body?: string }) =>
    onNotice({ title, content: body })
  await PushNotifications.addListener('registration', ({ value }) => onId(value))
  await PushNotifications.addListener('pushNotificationReceived', tell)
  await PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) =>
    tell(notification),
  )
  const { receive } = await PushNotifications.requestPermissions()
  if (receive === 'granted') await PushNotifications.register()
}

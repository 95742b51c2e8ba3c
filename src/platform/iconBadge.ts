import { Capacitor, registerPlugin } from '@capacitor/core'

interface BadgePlugin {
  set: (options: { count: number }) => Promise<void>
}
const Badge = registerPlugin<BadgePlugin>('Badge')

/** The number at the app's icon; 0 takes it away. Not every phone shows one. */
export function setIconBadge(count: number): void {
  const shown = Capacitor.isNativePlatform() ? Badge.set({ count }) : navigator.setAppBadge?.(count)
  void shown?.catch(() => undefined)
}

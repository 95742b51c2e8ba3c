import { Capacitor } from '@capacitor/core'

/** Turns the picture of a phone. A browser on a desk has nothing to turn. */
export async function turnScreen(to: 'portrait' | 'landscape'): Promise<void> {
  if (!Capacitor.isNativePlatform()) return
  const { ScreenOrientation } = await import('@capacitor/screen-orientation')
  await ScreenOrientation.lock({ orientation: to === 'portrait' ? 'portrait-primary' : 'landscape' }).catch(
    () => undefined,
  )
}

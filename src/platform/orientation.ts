import { Capacitor } from '@capacitor/core'
import { getEnvironment } from './environment'

/** Turns the picture of a phone. A browser on a desk has nothing to turn. */
export async function turnScreen(to: 'portrait' | 'landscape'): Promise<void> {
  if (getEnvironment() === 'WX') return (await import('./jovApi')).turnWindow(to)
  if (!Capacitor.isNativePlatform()) return
  const { ScreenOrientation } = await import('@capacitor/screen-orientation')
  await ScreenOrientation.lock({ orientation: to === 'portrait' ? 'portrait-primary' : 'landscape' }).catch(
    () => undefined,
  )
}

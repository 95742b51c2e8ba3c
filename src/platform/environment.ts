import { Capacitor } from '@capacitor/core'

/** "WX" inside the enterprise messaging platform's web view, else "APP". */
export const getEnvironment = (): 'APP' | 'WX' =>
  typeof window !== 'undefined' && 'jovnet' in window ? 'WX' : 'APP'

/** What the app was built for. */
export const platformName = (): 'android' | 'ios' | 'web' =>
  Capacitor.getPlatform() as 'android' | 'ios' | 'web'

/** Whose phone it is, also for a page in a browser or inside the enterprise platform. */
export const isApple = (): boolean =>
  platformName() === 'ios' || (platformName() === 'web' && /iPhone|iPad|Macintosh/.test(navigator.userAgent))

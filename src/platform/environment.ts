import { Capacitor } from '@capacitor/core'

/** "WX" inside the enterprise messaging platform's web view, else "APP". */
export const getEnvironment = (): 'APP' | 'WX' =>
  typeof window !== 'undefined' && 'jovnet' in window ? 'WX' : 'APP'

export const platformName = (): 'android' | 'ios' | 'web' =>
  Capacitor.getPlatform() as 'android' | 'ios' | 'web'

import { Capacitor } from '@capacitor/core'
import { Geolocation } from '@capacitor/geolocation'
import { within } from './patience'
import { sandboxPosition } from './sandbox'

export interface Fix {
  longitude: number
  latitude: number
  accuracy?: number
  altitude?: number | null
}

/** Where the phone is, in WGS-84. Satellites need no network; nothing when they can't tell in time. */
export async function positionFix(): Promise<Fix | undefined> {
  const told = Capacitor.isNativePlatform() ? undefined : sandboxPosition()
  if (told) return { longitude: told[0], latitude: told[1], accuracy: 10 }
  const asked = Geolocation.getCurrentPosition({ enableHighAccuracy: true, timeout: 15_000 })
  const fix = await within(16_000, asked, undefined)
  return fix && { ...fix.coords }
}

/** Whether the location service can be used; a question to the user may come up. */
export const locationAllowed = (): Promise<boolean> =>
  sandboxPosition()
    ? Promise.resolve(true)
    : within(
        3000,
        Geolocation.checkPermissions().then(({ location }) => location !== 'denied'),
        true,
      )

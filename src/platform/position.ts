import { Capacitor } from '@capacitor/core'
import { Geolocation } from '@capacitor/geolocation'
import { getEnvironment } from './environment'
import { pause, within } from './patience'
import { sandboxPosition } from './sandbox'

interface Fix {
  longitude: number
  latitude: number
  accuracy?: number
  altitude?: number | null
}

/** The enterprise platform answers in its map service's own system. */
async function platformFix(): Promise<Fix | undefined> {
  const { coordinateConvert, getLocation } = await import('./jovApi')
  const place = await getLocation(false)
  const point = place && (await coordinateConvert(place.longitude, place.latitude))
  return point && { longitude: point.lng, latitude: point.lat }
}

const patience = 15_000
/** No position at the moment, in the words of browsers and of phones. */
const isPassing = ({ code }: { code?: unknown }) => code === 2 || code === 'OS-PLUG-GLOC-0002'

/** A phone that has just woken up fails at first. */
async function ownFix(timeout = patience): Promise<Fix> {
  const start = performance.now()
  try {
    const { coords } = await Geolocation.getCurrentPosition({ enableHighAccuracy: true, timeout })
    return { ...coords }
  } catch (error) {
    const left = Math.round(timeout - (performance.now() - start) - 500)
    if (left <= 0 || !isPassing(error as { code?: unknown })) throw error
    await pause(500)
    return ownFix(left)
  }
}

/** Where the phone is, in WGS-84. Satellites need no network; nothing when they can't tell in time. */
export async function positionFix(): Promise<Fix | undefined> {
  if (getEnvironment() === 'WX') return within(patience + 1000, platformFix(), undefined)
  const told = Capacitor.isNativePlatform() ? undefined : sandboxPosition()
  if (told) return { longitude: told[0], latitude: told[1], accuracy: 10 }
  if (told === null) return undefined
  return within(patience + 1000, ownFix(), undefined)
}

/** What keeps positions from the app: the phone's service is off, or the app may not use it. */
export async function locationBarrier(): Promise<'service' | 'permission' | undefined> {
  if (getEnvironment() === 'WX')
    return (await (await import('./jovApi')).checkLocationPermission()) ? undefined : 'service'
  if (!Capacitor.isNativePlatform() && sandboxPosition()) return undefined
  // A phone refuses the question itself while its location service is off.
  const asked = Geolocation.checkPermissions().then(
    ({ location }) => (location === 'denied' ? 'permission' : undefined),
    () => (Capacitor.isNativePlatform() ? 'service' : undefined),
  )
  return within(3000, asked, undefined)
}

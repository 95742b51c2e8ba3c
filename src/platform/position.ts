import { Capacitor } from '@capacitor/core'
import { Geolocation, type Position } from '@capacitor/geolocation'
import { now } from './clock'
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
async function tellPosition(enableHighAccuracy: boolean, timeout = patience): Promise<Position> {
  const start = performance.now()
  try {
    return await Geolocation.getCurrentPosition({ enableHighAccuracy, timeout })
  } catch (error) {
    const left = Math.round(timeout - (performance.now() - start) - 500)
    if (left <= 0 || !isPassing(error as { code?: unknown })) throw error
    await pause(500)
    return tellPosition(enableHighAccuracy, left)
  }
}

/** A browser's own object can't be copied as a whole. */
const placeOf = ({ coords: { longitude, latitude, accuracy, altitude } }: Position): Fix => ({
  longitude,
  latitude,
  accuracy,
  altitude,
})

const isOld = ({ timestamp }: Position) => now() - timestamp > 300_000

/** Phones may hand out where they were hours ago. On one with a wrong clock every fix looks old, but not the same. */
async function ownFix(isPrecise: boolean): Promise<Fix | undefined> {
  const start = performance.now()
  const told = await tellPosition(isPrecise)
  const left = Math.round(patience - 2000 - (performance.now() - start))
  if (!isOld(told) || left <= 0) return placeOf(told)
  await pause(2000)
  const next = await within(left, tellPosition(isPrecise, left), undefined)
  return next?.timestamp === told.timestamp ? undefined : placeOf(next ?? told)
}

/** What a phone gives without asking its user. */
async function allowed(): Promise<'precise' | 'rough' | undefined> {
  if (!Capacitor.isNativePlatform()) return 'precise'
  const { location, coarseLocation } = await Geolocation.checkPermissions()
  if (location === 'granted') return 'precise'
  return coarseLocation === 'granted' ? 'rough' : undefined
}

async function quietFix(): Promise<Fix | undefined> {
  const precision = await allowed()
  return precision && ownFix(precision === 'precise')
}

/**
 * Where the phone is, in WGS-84. Satellites need no network; nothing when they can't tell in time. A quiet search asks its
 * user for no permission.
 */
export async function positionFix({ isQuiet = false } = {}): Promise<Fix | undefined> {
  if (getEnvironment() === 'WX') return within(patience + 1000, platformFix(), undefined)
  const told = Capacitor.isNativePlatform() ? undefined : sandboxPosition()
  if (told) return { longitude: told[0], latitude: told[1], accuracy: 10 }
  if (told === null) return undefined
  return within(patience + 1000, isQuiet ? quietFix() : ownFix(true), undefined)
}

/** What keeps positions from the app: the phone's service is off, or the app may not use it, or only roughly. */
export async function locationBarrier(): Promise<'service' | 'permission' | 'precision' | undefined> {
  if (getEnvironment() === 'WX')
    return (await (await import('./jovApi')).checkLocationPermission()) ? undefined : 'service'
  if (!Capacitor.isNativePlatform() && sandboxPosition()) return undefined
  // A phone refuses the question itself while its location service is off.
  const asked = Geolocation.checkPermissions().then(
    ({ location, coarseLocation }) => {
      if (location !== 'denied') return undefined
      return coarseLocation === 'granted' ? 'precision' : 'permission'
    },
    () => (Capacitor.isNativePlatform() ? 'service' : undefined),
  )
  return within(3000, asked, undefined)
}

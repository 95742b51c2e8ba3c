import { settings } from '@/settings'
import { contentOf, invoke, jovnet, succeeded, type PositionEvent } from './bridge'

/** A place in the map service's own system of coordinates. */
interface VQLocation {
  longitude: number
  latitude: number
  location?: string
  adCode?: string
}
export interface Coordinate {
  lng: number
  lat: number
}

export const search = (name: string, data: object) =>
  invoke('ext_VQMap_Search', { data: { function: name, data } })
/** Pages wait for where somebody is: a platform that doesn't answer holds them up no longer than this. */
const locate = (name: string, data: object, patience: number) =>
  invoke('ext_VQMap_Location', { data: { function: name, data } }, patience)

let ready: Promise<boolean> | undefined
/** @public */
export function ext_VQMap_init(): Promise<boolean> {
  const { address, key } = settings.mapService
  const data = { domain: address, key, secret: key }
  ready ??= invoke('ext_VQMap_init', { data: { function: 'init', data } }, 3000).then(answer => {
    if (!succeeded(answer)) ready = undefined
    return succeeded(answer)
  })
  return ready
}

export async function getLocation(isReGeocode: boolean): Promise<VQLocation | undefined> {
  await ext_VQMap_init()
  const found = contentOf<VQLocation>(
    await locate('onceLocation', { locationWithReGeocode: isReGeocode, locationTimeout: 5 }, 8000),
  )
  return found?.longitude && found.latitude ? found : undefined
}

/** From the map service's system into WGS-84. */
export const coordinateConvert = async (lng: number, lat: number): Promise<Coordinate | undefined> =>
  contentOf(await search('coordinateConvert', { fromType: 2, toType: 0, fromCoordinate: { lng, lat } }))

interface Address {
  regeocodeAddress?: { formatAddress?: string; adCode?: string }
}
export const reGeocodeSearch = async (lng: number, lat: number): Promise<Address | undefined> =>
  contentOf(await search('reGeocodeSearch', { lng, lat }))

interface Permission {
  hasLocationPermission?: unknown
  hasLocationPremission?: unknown
}
export async function checkLocationPermission(): Promise<boolean> {
  const told = contentOf<Permission>(await locate('checkLocationPermission', {}, 3000))
  return told?.hasLocationPermission !== '0' && told?.hasLocationPremission !== '0'
}

// --- positions that keep coming --------------------------------------------------------------------------------

/** Every 30 seconds on Android, with every movement on iOS. */
export const configIVQMap = (): void =>
  jovnet().Location.config({
    interval: 30,
    mode: 2,
    mockEnable: false,
    gpsFirst: false,
    gpsFirstTimeOut: 2,
    distanceFilter: -1,
    desiredAccuracy: -1,
    activityType: 3,
    pausesLocationUpdatesAutomatically: false,
    allowsBackgroundLocationUpdates: true,
  })
export const startContinuousLocation = (): void => jovnet().Location.start()

/** What tells no place is left out. */
export const onContinuousLocation = (tell: (longitude: number, latitude: number) => void): void =>
  jovnet().Location.on('updatingLocation', ({ location, data }: PositionEvent) => {
    const [longitude, latitude] = (location ?? data)?.coord ?? []
    if (longitude && latitude) tell(longitude, latitude)
  })

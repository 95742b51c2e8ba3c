import { withQuery } from '@/common/httpServiceZQ/query'
import { send } from '@/platform/http'
import { settings } from '@/settings'
import type { Gcj02, MapPoint } from './geography'

// The few operations of the map service that the app needs. It has a system of coordinates of its own.

let token: Promise<string | undefined> | undefined

async function signIn(): Promise<string | undefined> {
  const { address, key, sn } = settings.mapService
  const answer = await send({ method: 'GET', url: withQuery(`${address}/token`, { key, sn }) })
  const granted = answer.answered ? (answer.body as { token?: string } | undefined)?.token : undefined
  // A failed sign-in is tried again by the next question.
  if (!granted) token = undefined
  return granted
}

async function ask<T>(
  path: string,
  query: Record<string, string | number>,
  mayRenew = true,
): Promise<T | undefined> {
  const granted = await (token ??= signIn())
  if (!granted) return undefined
  const url = withQuery(`${settings.mapService.address}/${path}`, { ...query, token: granted })
  const answer = await send({ method: 'GET', url })
  if (!answer.answered) return undefined
  if (answer.status === 401 && mayRenew) {
    token = undefined
    return ask(path, query, false)
  }
  return answer.status === 200 ? (answer.body as T) : undefined
}

/** So many points fit into an address. */
const lot = 150

/** GCJ-02 into the service's own system, in the same order; nothing when one of them could not be converted. */
export async function convertCoords(points: readonly Gcj02[]): Promise<MapPoint[] | undefined> {
  const lots = Array.from({ length: Math.ceil(points.length / lot) }, (_, at) =>
    points.slice(at * lot, (at + 1) * lot),
  )
  const answers = await Promise.all(
    lots.map(async given => {
      const query = { from: 2, points: given.map(point => point.join()).join(';') }
      const found = (await ask<{ points?: MapPoint[] }>('convert', query))?.points
      return found?.length === given.length ? found : undefined
    }),
  )
  return answers.includes(undefined) ? undefined : (answers as MapPoint[][]).flat()
}

export const convertCoord = async (point: Gcj02): Promise<MapPoint | undefined> =>
  (await convertCoords([point]))?.[0]

export interface Address {
  formattedAddress?: string
  addressComponent?: { city?: string; district?: string; address?: string }
}

export const getAddress = ([longitude, latitude]: MapPoint): Promise<Address | undefined> =>
  ask('address', { location: `${longitude},${latitude}` })

/** A place by its name, somewhere in the province: null when there is none, nothing when the service doesn't answer. */
export async function getLocation(address: string): Promise<MapPoint | null | undefined> {
  const found = await ask<{ location?: MapPoint }>('location', { address, region: 'Tarvel省' })
  return found && (found.location ?? null)
}

let style: object | undefined

/** What maps are drawn from, fetched once for each run of the app. */
export async function mapStyle(): Promise<object | undefined> {
  if (style) return style
  const answer = await send({ method: 'GET', url: settings.mapService.style })
  const found = answer.answered && answer.status === 200 ? answer.body : undefined
  if (found && typeof found === 'object' && 'layers' in found) style = found
  return style
}
/** It may be there already. */
export const knownMapStyle = (): object | undefined => style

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

/** GCJ-02 into the service's own system. */
export const convertCoord = async ([longitude, latitude]: Gcj02): Promise<MapPoint | undefined> =>
  (await ask<{ points?: MapPoint[] }>('convert', { from: 2, points: `${longitude},${latitude}` }))
    ?.points?.[0]

export const getAddress = async ([longitude, latitude]: MapPoint): Promise<string | undefined> =>
  (await ask<{ formattedAddress?: string }>('address', { location: `${longitude},${latitude}` }))
    ?.formattedAddress

export const getLocation = async (address: string): Promise<MapPoint | undefined> =>
  (await ask<{ location?: MapPoint }>('location', { address, region: 'Tarvel省' }))?.location

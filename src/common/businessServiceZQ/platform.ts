import { withQuery } from '@/common/httpServiceZQ'
import { getEnvironment } from '@/platform/environment'
import { send } from '@/platform/http'
import { settings } from '@/settings'

// --- Not called yet ---------------------------------------------------------------------------------------------

/** 1 inside the enterprise platform, else 0. */
export const getJOVType = (): 0 | 1 => (getEnvironment() === 'WX' ? 1 : 0)
export const getJOVVersion = (): string => '1.5.5'
export const getAgentid = (): string => settings.agentId

/** The address of a position, asked of an outside service. */
export async function getLocationContent(longitude: number, latitude: number): Promise<string | undefined> {
  const { address, key } = settings.reverseGeocoding
  const location = `${longitude},${latitude}`
  const url = withQuery(address, { location, key, radius: 100, extensions: 'all' })
  const answer = await send({ method: 'GET', url })
  const body = answer.answered ? (answer.body as { regeocode?: { formatted_address?: string } } | null) : null
  return body?.regeocode?.formatted_address
}

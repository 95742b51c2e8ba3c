import type { CodeLike } from '@/common/code'
import { get, post, withQuery } from '@/common/httpServiceZQ'
import { done, refusalIn, type Result } from '@/common/result'

// The digital terminal of a site takes its orders from the main server, which knows it by the day's id.

/** An entry of the terminals' own code tables. */
export interface TerminalCode {
  code: string
  label: string
}
export const terminalTables = { regions: 2020, alarmTypes: 2010, alarmLevels: 2011 } as const

/** Where a helmet reports its wearer. */
export interface Position {
  lat: number
  lng: number
  height?: number
  perName?: string
}
export interface HelmetBinding {
  perId: string
  perName: string
  /** Empty without a helmet. */
  devCode: string
}
export interface Alarm {
  alarmTime?: string
  alertType?: CodeLike
  alertLevel?: CodeLike
  alertContent?: string
}

const asList = <T>(reply: Result<unknown>): Result<T[]> =>
  reply.success ? done(Array.isArray(reply.data) ? (reply.data as T[]) : []) : reply
const ask = (what: string, query: Record<string, string | number>, quiet = false) =>
  get(withQuery(`/quv-sync/camera/${what}`, query), {}, { quiet })

type Order = 'locatUp' | 'camReset' | 'locatDown' | 'ancuoPlay' | 'workPause' | 'rework'
export const order = (planId: string, cmd: Order, loading = false): Promise<Result<unknown>> =>
  post('/quv-sync/camera/send/margin', { ticketNo: planId, cmd }, { loading }).then(refusalIn)

export async function getTerminalCodes(type: number): Promise<Result<TerminalCode[]>> {
  const reply = asList<TerminalCode>(await ask('item/getByType', { type }))
  return reply.success ? done(reply.data.map(({ code, label }) => ({ code: String(code), label }))) : reply
}

export const getHelmets = async (planId: string): Promise<Result<HelmetBinding[]>> =>
  asList(await ask('helmet_bind/_get', { ticketNo: planId }))
/** All helmets of the plan at once: who is left out has none. */
export const bindHelmets = (planId: string, perDevs: HelmetBinding[]): Promise<Result<unknown>> =>
  post('/quv-sync/camera/send/helmet_bind', { ticketNo: planId, perDevs })

export const getAlarms = async (planId: string): Promise<Result<Alarm[]>> =>
  asList(await ask('alarm/_get', { ticketNo: planId }))

/** A helmet without reception reports no place, or zeros. */
function asPosition(given: unknown): Position | undefined {
  const { lat, lng, ...more } = (given ?? {}) as Position
  return Number(lat) && Number(lng) ? { ...more, lat: Number(lat), lng: Number(lng) } : undefined
}

// Where somebody is is asked again and again: `quiet`, a single failure is no news.

export async function getTeamPositions(planId: string, quiet = false): Promise<Result<Position[]>> {
  const reply = asList(await ask('location/_get/ticketno', { ticketNo: planId }, quiet))
  return reply.success ? done(reply.data.flatMap(each => asPosition(each) ?? [])) : reply
}
/** One at most. */
export async function getPersonPosition(
  { perId, perName }: HelmetBinding,
  quiet = false,
): Promise<Result<Position[]>> {
  const reply = await ask('location/_get/personid', { personId: perId }, quiet)
  if (!reply.success) return reply
  const position = asPosition(reply.data)
  return done(position ? [{ perName, ...position }] : [])
}

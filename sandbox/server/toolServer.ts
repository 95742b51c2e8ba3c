import type { World } from '../world'
import type { Person } from '../world/people'
import { homeOf, stationOf, toolRecord, toolUserId, unitOf, unitPath, type Tool } from '../world/toolStock'
import { watchedState, watchedStates } from '../world/watchedTools'
import { openRoute, type Call, type Json } from './routes'

// The second server of the safety tools. It takes no token: whoever names nobody that it knows, finds nothing.

export const knownBy = ({ world }: Call, id: string | undefined): Person | undefined =>
  world.people.find(person => toolUserId(person) === id)

/** What stands behind the fixed part of a path. */
const rest = (path: string, { path: asked }: Call) => asked.slice(`/into/api/${path}`.length - 1).split('/')

/** A question in somebody's name: a path that ends in "*" names the person next, then whatever else. */
export function into(
  method: string,
  path: string,
  answer: (call: Call, person: Person, ...more: string[]) => unknown,
  nobody: unknown = { data: [] },
): void {
  openRoute(method, `/into/api/${path}`, call => {
    const [id, ...more] = path.endsWith('*') ? rest(path, call) : [call.query.userId ?? '']
    const person = knownBy(call, id)
    return person ? answer(call, person, ...more) : nobody
  })
}

class Refused extends Error {}
/** Mostly without a word. */
export function never(message = ''): never {
  throw new Refused(message)
}
/** What comes of a change. A refusal has status 200 too. */
export function outcome(act: () => unknown): Json {
  try {
    act()
    return { success: 1 }
  } catch (error) {
    if (!(error instanceof Refused)) throw error
    return { success: 0, message: error.message }
  }
}
/** Something is changed in somebody's name. */
export function change(
  method: string,
  path: string,
  act: (call: Call, person: Person, ...more: string[]) => unknown,
): void {
  const answer = (...given: Parameters<typeof act>) => outcome(() => act(...given))
  into(method, path, answer, { success: 0 })
}

/** Whether a unit lies in what the person looks after. */
export const isOwn = (world: World, person: Person, orgId: unknown): boolean => {
  const unit = unitOf(world, orgId)
  return !!unit && `${unitPath(unit)}/`.startsWith(`${unitPath(homeOf(world, person))}/`)
}

/** A tool as this server tells it. */
export function storeTool(world: World, tool: Tool, now: number): Json {
  const record = toolRecord(world, tool, now)
  const [, , company, department, group] = String(record.orgPath).split('/')
  const status = watchedStates[watchedState(world, tool, now)]
  return {
    ...record,
    statusName: status,
    statusStr: status,
    orgName: company,
    departmentName: department,
    groupName: group,
    stationName: stationOf(world, tool.stationId)?.name,
    // Its times are numbers.
    lastExpTime: tool.lastExpTime && new Date(`${tool.lastExpTime}T00:00:00`).getTime(),
    nextExpTime: record.nextExpTime && new Date(`${record.nextExpTime as string}T00:00:00`).getTime(),
  }
}

const tagLengths: Record<number, number> = { 28: 22, 24: 20 }
/** By its id, or by the whole text of its chip tag. */
export const isMeant = ({ id, code }: Tool, text: string): boolean =>
  id === text || (text.length in tagLengths && code === text.slice(0, tagLengths[text.length]))

/** What is at work, in a test or gone can't be taken from a store. */
export const isInStore = ({ given }: Tool): boolean => ![2, 3, 9, 10, 11].includes(given ?? 1)

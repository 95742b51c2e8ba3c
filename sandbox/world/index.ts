import { seedApplications } from './applications'
import { makeOrganisations, type Organisation } from './organisations'
import { makePeople, type Person } from './people'

/** One invented world behind all areas. */
export interface World {
  organisations: Organisation[]
  people: Person[]
  /** When it was made, by the servers' clock. */
  since: number
  /** What an area keeps; made when first asked for. */
  part: <T>(name: string, make: () => T) => T
  parts: Map<string, unknown>
}

export function createWorld(now: number): World {
  const organisations = makeOrganisations()
  const parts = new Map<string, unknown>()
  const world: World = {
    organisations,
    people: makePeople(organisations),
    since: now,
    parts,
    part: <T>(name: string, make: () => T) => {
      if (!parts.has(name)) parts.set(name, make())
      return parts.get(name) as T
    },
  }
  seedApplications(world)
  return world
}

import { IsPtInPoly } from '../../src/common/util/geography'
import type { World } from '.'
import { fieldworkOf, type Day } from './fieldwork'
import { timeOf, type Row } from './workflow'

// What the digital terminal of a site knows: who wears which helmet, where everybody is, and the fences around them.

interface RailPoint {
  fenceLatitude: number
  fenceLongitude: number
  fenceHeight?: number
  fenceOrderNo: number
}
export interface Site {
  helmets: { perId: string; perName: string; devCode: string }[]
  fences: { type: string; railList: RailPoint[] }[]
  /** When the fences were saved. */
  since: number
  /** Whether it asks the helmets where they are. */
  locates: boolean
  state: 'workPause' | 'rework'
}

const degree = 111_000 // metres
const workArea = '2020002'

/** Round the middle of the site, in so many metres and seconds. */
const circle = (radius: number, period: number) => (seconds: number) => {
  const angle = (2 * Math.PI * seconds) / period
  return [radius * Math.cos(angle), radius * Math.sin(angle)] as const
}
/** Metres north and east of the middle, by a person's place in the team. */
const ways: ((seconds: number, isFenced: boolean) => readonly [north: number, east: number])[] = [
  // The director walks round the site until its fence stands.
  (seconds, isFenced) => circle(isFenced ? 4 : 30, 60)(seconds),
  circle(8, 40),
  // One wanders off, out of every fence, and comes back.
  seconds => [0, 60 - circle(60, 24)(seconds)[0]],
  () => [-4, 7],
]

const teamOf = ({ directorId, workers }: Day) => [
  directorId,
  ...workers.map(worker => worker.personId).filter(id => id !== directorId),
]

function placeOf(world: World, day: Day, personId: string, now: number): Row {
  const way = ways[teamOf(day).indexOf(personId) % ways.length]!
  const { since } = siteOf(world, day.id)
  const [longitude, latitude] = world.people.find(each => each.id === day.directorId)!.position
  const [north, east] = way(now / 1000, now > since && since > 0)
  return { lat: latitude + north / degree, lng: longitude + east / degree, height: 12 }
}

/** The site of the second day has its terminal in use when the world begins. */
function seeded(world: World): Record<string, Site> {
  const day = fieldworkOf(world).days.find(each => each.state === 'WORKING')!
  const { position } = world.people.find(each => each.id === day.directorId)!
  const corners = [
    [-30, -35],
    [30, -35],
    [30, 35],
    [-30, 35],
    [-20, 0],
    [10, 0],
  ] as const
  return {
    [day.id]: {
      helmets: day.workers.map(({ personId, personName }, at) => ({
        perId: personId,
        perName: personName,
        devCode: `8613000000${at + 1}`,
      })),
      fences: [
        {
          type: workArea,
          railList: corners.map(([north, east], at) => ({
            fenceLatitude: position[1] + north / degree,
            fenceLongitude: position[0] + east / degree,
            fenceHeight: 10,
            fenceOrderNo: at + 1,
          })),
        },
      ],
      since: world.since - 60_000,
      locates: false,
      state: 'rework',
    },
  }
}
export const siteOf = (world: World, dayId = ''): Site =>
  (world.part('sites', () => seeded(world))[dayId] ??= {
    helmets: [],
    fences: [],
    since: 0,
    locates: false,
    state: 'rework',
  })

/** Where the wearers of a day are; nobody while the terminal does not ask. */
export function positionsOf(world: World, dayId: string, now: number): Row[] {
  const day = fieldworkOf(world).days.find(each => each.id === dayId)
  const { helmets, locates } = siteOf(world, dayId)
  if (!day || !locates) return []
  return helmets.map(({ perId, perName }) => ({ perId, perName, ...placeOf(world, day, perId, now) }))
}

/** Each time somebody left the work area, the latest first. */
export function alarmsOf(world: World, dayId: string, now: number): Row[] {
  const day = fieldworkOf(world).days.find(each => each.id === dayId)
  const { helmets, fences, since } = siteOf(world, dayId)
  const rail = fences.find(fence => fence.type === workArea)?.railList ?? []
  if (!day || !rail.length) return []
  // The last two points are the control ball's.
  const corners = (rail.length > 4 ? rail.slice(0, -2) : rail).map(
    point => [point.fenceLongitude, point.fenceLatitude] as const,
  )
  const isInside = (personId: string, time: number) => {
    const { lat, lng } = placeOf(world, day, personId, time) as { lat: number; lng: number }
    return IsPtInPoly(lat, lng, corners)
  }
  const begin = Math.max(since, now - 3_600_000)
  const times = Array.from({ length: Math.floor((now - begin) / 1000) }, (_, at) => begin + at * 1000)
  return helmets
    .flatMap(({ perId, perName }) =>
      times
        .filter(time => isInside(perId, time) && !isInside(perId, time + 1000))
        .map(time => ({
          alarmTime: timeOf(time + 1000).replace(' ', 'T'),
          alertType: '2010001',
          alertLevel: '2011003',
          alertContent: `${perName}离开作业区`,
        })),
    )
    .sort((a, b) => b.alarmTime.localeCompare(a.alarmTime))
    .slice(0, 20)
}

/*
 * Answers where people and vehicles have been. A person's track joins a computed way, the
 * director's stages and the points the app sent, which pile up in the world's track part. A
 * vehicle's track is worked out from the clock and a fixed round, and nothing of it is stored.
 * Both use along to turn a share of the time into a point on a line.
 */
import { parseDate } from '../../src/common/public/dates'
import { refuse, route, type Call } from '../server/routes'
import { inMetres, nearWgs84, onMap, type Metres } from '../world/city'
import type { Day } from '../world/fieldwork'
import { timeOf } from '../world/workflow'
import { planOf } from './fieldwork'

// Where people and vehicles have been.

interface Fix {
  planId: string
  userName: string
  longitude: number
  latitude: number
  /** "0" by the way, else the stage that was reached there */
  type: string
  createTime: string
}
const sent = ({ world }: Call) => world.part('track', () => [] as Fix[])

route('POST', '/quv-pla/plan/gis/create', call => {
  const { planId, longitude, latitude, type } = call.body as Record<string, string | number>
  // Missing, empty, zero and non-numeric values are all falsy after Number, so each is refused.
  if (!Number(longitude) || !Number(latitude)) refuse(400, '坐标错误')
  sent(call).push({
    planId: String(planId),
    userName: call.person.name,
    longitude: Number(longitude),
    latitude: Number(latitude),
    type: String(type),
    createTime: timeOf(call.now),
  })
  return { success: true }
})

/** The point of a way after so much of it. */
function along(way: Metres[], part: number): Metres {
  const lengths = way.slice(1).map(([x, y], at) => Math.hypot(x - way[at]![0], y - way[at]![1]))
  // For a way (0,0), (30,0), (30,40) and part 0.5, the total is 70 and left is 35. The first
  // stretch uses up 30, and the other 5 of 40 lead to (30,5).
  let left = part * lengths.reduce((sum, length) => sum + length, 0)
  for (const [at, length] of lengths.entries()) {
    const [[a, b], [x, y]] = [way[at]!, way[at + 1]!]
    if (left <= length) return [a + ((x - a) * left) / length, b + ((y - b) * left) / length]
    left -= length
  }
  // Reached when part is above 1 or rounding leaves a little over.
  return way.at(-1)!
}

const halfMinute = 30_000
const drive = 25 * 60_000

/** A day's way of somebody: from the company to the site, and about there until the work is done. */
function wayOf(day: Day, userName: string, index: number, now: number): Fix[] {
  const site = inMetres([Number(day.startingCoordinateX), Number(day.startingCoordinateY)])
  const begun = parseDate(String(day.startTime)).getTime()
  const over = day.completeTime ? parseDate(String(day.completeTime)).getTime() : now
  // One point each half minute, starting 25 minutes before the work. Work that ended after 10
  // minutes gives 35 minutes, or 70 points, and a start more than 25 minutes ahead gives none.
  const count = Math.max(0, Math.floor((Math.min(over, now) - begun + drive) / halfMinute))
  // Not all of them sit in one car.
  const aside = index * 45
  // Each further person is shifted by 45 metres, so index 2 drives 90 metres aside. The last point
  // has no shift, since everyone arrives at the same site.
  const way: Metres[] = [
    [330 + aside, 180],
    [330 + aside, 50 - aside],
    [site[0] + aside, 60 - site[0] * (site[0] < 0 ? 0.08 : 0.02) - aside],
    site,
  ]
  return Array.from({ length: count }, (_, at) => {
    const time = begun - drive + at * halfMinute
    // On site the distance swings between 5 and 45 metres. The index changes pace and phase, so
    // people do not move as one, and with no random numbers a repeated query gives the same
    // earlier points.
    const turn = at / (7 + 3 * index) + index * 2
    const room = 25 + 20 * Math.sin(at / 23 + index)
    const [east, north] =
      time < begun
        ? along(way, (at * halfMinute) / drive)
        : [site[0] + room * Math.cos(turn), site[1] + room * Math.sin(turn * 1.3)]
    const [longitude, latitude] = onMap([east, north])
    return { planId: day.id, userName, longitude, latitude, type: '0', createTime: timeOf(time) }
  })
}

/** The director's stages, where the work began. */
const stagesOf = (day: Day): Fix[] =>
  [day.startTime, day.finishTime, day.completeTime].flatMap((time, at) =>
    time
      ? {
          planId: day.id,
          userName: String(day.directorName),
          longitude: Number(day.startingCoordinateX),
          latitude: Number(day.startingCoordinateY),
          type: String(at + 1),
          createTime: String(time),
        }
      : [],
  )

route('GET', '/quv-pla/plan/gis/findGisByPlanId', call => {
  const day = planOf(call) as Day
  // The director comes first and so gets index 0. The Set below keeps one who is also listed as a
  // worker from getting two ways.
  const names = [String(day.directorName), ...day.workers.map(worker => worker.personName)]
  const seeded = day.startTime
    ? [...new Set(names)].flatMap((name, at) => wayOf(day, name, at, call.now))
    : []
  const all = [...seeded, ...stagesOf(day), ...sent(call).filter(fix => fix.planId === day.id)]
  // Names are taken from the points, so somebody who sent some without being on the day is listed
  // too. Sorting goes by createTime as text, which needs one time format in all three sources.
  return [...new Set(all.map(fix => fix.userName))].map(name => ({
    name,
    planGisViews: all
      .filter(fix => fix.userName === name)
      .sort((a, b) => a.createTime.localeCompare(b.createTime)),
  }))
})

// --- vehicles --------------------------------------------------------------------------------------------------------

const round: Metres[] = [
  [330, 50],
  [1440, 40],
  [1480, 1010],
  [1500, 1540],
  [90, 1600],
  [0, 60],
  [-40, -1650],
  [1400, -1760],
  [1440, 40],
  [330, 50],
]
/** Hours on the road, on working days. */
const trips = [
  [8, 9],
  [11.5, 12.25],
  [16, 17],
] as const

route('GET', '/quv-car/gps/tracks/carId/_filter', ({ query, now }) => {
  const [begin, end] = [query.startTime ?? '', query.endTime ?? ''].map(time => parseDate(time).getTime())
  // Trips are laid on the day of startTime only, even if endTime falls on a later one. Day 0 below
  // is Sunday, which has none.
  const midnight = parseDate((query.startTime ?? '').slice(0, 10))
  if (midnight.getDay() === 0) return []
  return trips.flatMap(([from, to]) => {
    const [left, back] = [from, to].map(hour => midnight.getTime() + hour * 3_600_000) as [number, number]
    // A point every 10 seconds, the end left out: the trip from 8 to 9 has 360. Points ahead of
    // now are dropped, so a trip under way grows with each query.
    return Array.from({ length: (back - left) / 10_000 }, (_, at) => left + at * 10_000)
      .filter(time => time >= begin! && time <= end! && time <= now)
      .map(time => {
        // The share of the trip's time is the share of the round, so 8:15 on the first trip is a
        // quarter of the way. A longer or shorter trip covers the same round at another speed.
        const [longitude, latitude] = nearWgs84(along(round, (time - left) / (back - left)))
        return { longitude, latitude, locTime: timeOf(time).replace(' ', 'T') }
      })
  })
})

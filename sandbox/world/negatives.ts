import { addDays, formatDate, parseDate } from '../../src/common/public/dates'
import { strict } from '../server/strict'
import type { World } from '.'
import { addDictionaries } from './dictionaries'
import { outsideTeamsOf } from './teams'
import { violatorsOf, type Violator } from './violations'
import type { Row } from './workflow'

addDictionaries('plan', {
  NegativeState: 'STOP_WORK 停岗中;RESUME_WORK 已解除',
  NegativeRank: '市公司级 市公司级;省公司级 省公司级',
})

/** Somebody, or a team, that may not work until it has learnt better. */
export interface Negative extends Row {
  id: string
  negativeType: 'PEOPLE' | 'TEAM'
  /** The person, or who leads the team. */
  personId: string
  state: 'STOP_WORK' | 'RESUME_WORK'
  startDate: string
  stopDate: string
}

/** So many points in a year put a person on the list. */
const limit = 12

/** What counts against people, the oldest first. */
export const countedViolators = (world: World): Violator[] =>
  violatorsOf(world)
    .filter(({ state }) => state !== 'REVOKED')
    .sort((a, b) => String(a.commitTime).localeCompare(String(b.commitTime)))

/** The violations by which somebody reached the limit, or reached it again. */
function decisive(world: World): Violator[] {
  const points = new Map<string, number>()
  return countedViolators(world).filter(({ personId, commitTime, deducted }) => {
    const year = `${personId} ${String(commitTime).slice(0, 4)}`
    const before = points.get(year) ?? 0
    const after = before + Number(deducted ?? 0)
    points.set(year, after)
    return Math.floor(after / limit) > Math.floor(before / limit)
  })
}

function entryOf(world: World, { id, personId, commitTime }: Violator): Negative {
  const person = world.people.find(each => each.id === personId)
  const start = parseDate(String(commitTime))
  const isLongAgo = addDays(start, 60).getTime() < world.since
  const stopDate = formatDate(addDays(start, 7))
  return {
    id: `N${id.slice(1)}`,
    negativeType: 'PEOPLE',
    personId,
    name: person?.name,
    speciality: person?.speciality,
    rank: '市公司级',
    state: isLongAgo ? 'RESUME_WORK' : 'STOP_WORK',
    confirmTime: commitTime,
    startDate: formatDate(start),
    stopDate,
    eliminateTime: isLongAgo ? `${stopDate} 09:00:00` : '',
  }
}

const barredTeams = (world: World): Negative[] =>
  outsideTeamsOf(world)
    .filter(({ pool }) => pool === 'FORBIDDEN')
    .flatMap(team => {
      const day = (days: number) => formatDate(addDays(new Date(world.since), days))
      const entry: Negative = {
        id: `N${'0'.repeat(30)}1`,
        negativeType: 'TEAM',
        personId: String(team.leaderId),
        name: team.name,
        ranksName: team.leaderName,
        state: 'STOP_WORK',
        startDate: day(-20),
        stopDate: day(-13),
      }
      const former: Negative = {
        ...entry,
        id: `N${'0'.repeat(30)}2`,
        state: 'RESUME_WORK',
        startDate: day(-200),
        stopDate: day(-193),
        eliminateTime: `${day(-193)} 09:00:00`,
      }
      // A team can have been barred before.
      return strict ? [former, entry] : [entry]
    })

/** An appeal that is granted takes its entry away again. */
export function negativesOf(world: World): Negative[] {
  const all = world.part('negatives', () => barredTeams(world))
  const causes = decisive(world)
  const due = new Set(causes.map(({ id }) => `N${id.slice(1)}`))
  for (const each of [...all])
    if (each.negativeType === 'PEOPLE' && each.state === 'STOP_WORK' && !due.has(each.id))
      all.splice(all.indexOf(each), 1)
  const known = new Set(all.map(({ id }) => id))
  all.push(...causes.map(cause => entryOf(world, cause)).filter(({ id }) => !known.has(id)))
  return all
}

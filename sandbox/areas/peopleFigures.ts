import type { Call } from '../server/routes'
import { fieldworkOf } from '../world/fieldwork'
import type { Person } from '../world/people'
import { outsideTeamsOf } from '../world/teams'
import { violationsOf } from '../world/violations'
import { timeOf } from '../world/workflow'
import { organisationRecord } from './people'
import { addModel, isWithin } from './statistics'

interface Worker {
  person: Person
  place: string
  pathName: string
  unitName: string
}
const workers = ({ world }: Call): Worker[] =>
  world.people.flatMap(person => {
    const team = outsideTeamsOf(world).find(each => each.id === person.team?.id)
    const path = person.organisation?.path ?? (team?.organizationPath as string | undefined)
    const organisation = world.organisations.find(each => each.path === path)
    if (!organisation) return []
    const { unitName } = organisationRecord(world, organisation)
    return {
      person,
      place: organisation.path,
      pathName: team ? `${String(team.companyName)}/${String(team.name)}` : organisation.pathName,
      unitName: String(unitName),
    }
  })

// --- who has signed in -----------------------------------------------------------------------------------------------

/** Whoever asks is there now; of the others every third has not been there for days. */
function lastVisit({ world, person: asking, now }: Call, person: Person): string {
  const at = world.people.indexOf(person)
  return timeOf(person === asking ? now : world.since - (at % 3 ? 0 : at + 2) * 86_400_000)
}
const positions = { LEADER: '领导', MIDDLE: '中层', MANAGER: '管理', BASIC: '班组' }
const positionOf = ({ roles, organisation }: Person) => {
  if (roles.includes('MAIN_LEADER')) return 'LEADER'
  if (roles.includes('MAIN_MANAGER')) return 'MIDDLE'
  return organisation?.classification === 'DEPT' ? 'MANAGER' : 'BASIC'
}

addModel<Worker & { last: string }>('SYS_LOGIN', {
  records: call => workers(call).map(each => ({ ...each, last: lastVisit(call, each.person) })),
  place: ({ place }) => place,
  fields: {
    ID: ['', ({ person }) => person.id],
    NAME: ['姓名', ({ person }) => person.name],
    ON_APP_LAST_TIME: ['最后登录时间', ({ last }) => last],
    DISCRIMINATOR: [
      '人员类型',
      ({ person }) => (person.organisation ? 'MAIN_PERSON' : 'OUT_PERSON'),
      { MAIN_PERSON: '主业人员', OUT_PERSON: '外协人员' },
    ],
    POSITION_CATEGORY: ['职位类型', ({ person }) => positionOf(person), positions],
    GROUP_PATH_NAME: ['单位部门', ({ pathName }) => pathName],
  },
  // Everybody is counted, whoever has been there and whoever has not.
  conditions: { LOGIN_TIME: () => true, PERIOD: () => true },
  sums: {
    COUNT: () => 1,
    COUNT_WEB: () => 0,
    COUNT_APP: ({ last }, { query, now }) => Number(isWithin(query.LOGIN_TIME ?? '@today', now, last)),
    COUNT_ALL: ({ last }, { query, now }) => Number(isWithin(query.LOGIN_TIME ?? '@today', now, last)),
  },
  rates: { RATE: ['COUNT_ALL', 'COUNT'] },
})

// --- who does most ---------------------------------------------------------------------------------------------------

function addRanking(
  name: string,
  figure: string,
  period: string,
  count: (call: Call, id: string, asked: string) => number,
): void {
  addModel<Worker & { count: number }>(name, {
    records: call =>
      workers(call)
        .map(each => ({ ...each, count: count(call, each.person.id, call.query[period] ?? '') }))
        .filter(each => each.count > 0),
    place: ({ place }) => place,
    fields: {
      ID: ['', ({ person }) => person.id],
      NAME: ['姓名', ({ person }) => person.name],
      UNIT_NAME: ['单位', ({ unitName }) => unitName],
      [figure]: ['次数', each => each.count],
    },
    // They tell which work counts.
    conditions: { [period]: () => true, TYPE: () => true },
  })
}
addRanking(
  'OTP_PERSON_INSPECTING',
  'COUNT_OF_INSPECTOR',
  'DATE_',
  ({ world, query, now }, id, asked) =>
    fieldworkOf(world).inspections.filter(
      ({ type, date, state, inspectors }) =>
        state === 'COMPLETED' &&
        (!query.TYPE || query.TYPE === type) &&
        isWithin(asked, now, date) &&
        inspectors.some(({ personId }) => personId === id),
    ).length,
)
addRanking(
  'OTP_PERSON_VIOLATING',
  'COUNT_OF_VIOLATOR',
  'RECORD_TIME',
  ({ world, now }, id, asked) =>
    violationsOf(world)
      .flatMap(({ violators }) => violators)
      .filter(({ personId, commitTime }) => personId === id && isWithin(asked, now, commitTime)).length,
)
addRanking(
  'OTP_PERSON_WORKING',
  'COUNT_OF_WORKER',
  'PERIOD',
  ({ world, now }, id, asked) =>
    fieldworkOf(world).days.filter(
      ({ directorId, workers: team, period }) =>
        isWithin(asked, now, period) && (directorId === id || team.some(({ personId }) => personId === id)),
    ).length,
)

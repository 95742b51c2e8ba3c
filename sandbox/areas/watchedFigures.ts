import { formatDate } from '../../src/common/public/dates'
import { type Call, type Json } from '../server/routes'
import { strict } from '../server/strict'
import { into } from '../server/toolServer'
import type { World } from '../world'
import type { Organisation } from '../world/organisations'
import type { Person } from '../world/people'
import {
  homeOf,
  makers,
  stationsIn,
  stockOf,
  testCentres,
  toolRecord,
  toolTypes,
  unitId,
  unitOf,
  unitPath,
  type Station,
  type Tool,
} from '../world/toolStock'
import {
  liesIn,
  scrappedOf,
  scrapReasons,
  toolClasses,
  typesOf,
  wasPatrolled,
  watchedTools,
  type Watched,
} from '../world/watchedTools'
import { isOfCentre, seenPath } from './toolFlow'

const share = (part: number, whole: number) => (whole ? Number(((100 * part) / whole).toFixed(2)) : 0)

// --- figures by unit -----------------------------------------------------------------------------------------------

interface Unit extends Json {
  /** What its lists will be asked for. */
  asked: string
}
const kinds: Record<Organisation['classification'], string> = { UNIT: 'dw', DEPT: 'bm', TEAM: 'bz' }
const head = '局本部'

/** What lies below a unit; what it holds itself has a row of its own. */
function below(world: World, top: Organisation, isCentre: boolean): Unit[] {
  const rowOf = (unit: Organisation, orgName = unit.name): Unit => {
    const path = unitPath(unit)
    const asked = isCentre || orgName === head ? `${path}/${head}` : path
    const cityName = unit.name.replace('供电公司', '')
    return { orgName, cityName, path, objId: unitId(unit), bmxz: kinds[unit.classification], asked }
  }
  const holds = (path: string) => stockOf(world).stations.some(station => liesIn(world, station, path))
  const units = world.organisations.filter(unit => unit.parentId === top.id && holds(unitPath(unit)))
  if (!units.length) return [rowOf(top)]
  return [
    ...units.map(unit => rowOf(unit)),
    ...(holds(`${unitPath(top)}/${head}`) && !isCentre ? [rowOf(top, head)] : []),
  ]
}

/** The first rows, or those below one of them. Its name has to come back in the given form. */
function unitsFor({ world, query }: Call, person: Person, nameOf: (unit: Organisation) => string): Unit[] {
  const home = homeOf(world, person)
  const isCentre = isOfCentre(person)
  if (query.orgId) {
    const unit = unitOf(world, query.orgId)
    const isRight = unit && query.bmxz === 'dw' && !query.sfzydw && query.orgName === nameOf(unit)
    return isRight ? below(world, unit, isCentre) : []
  }
  // Of a province this server shows the cities only when it is told to.
  const isProvince = !home.parentId
  if (isProvince !== (query.sfzydw === '1')) return []
  const top = isCentre ? world.organisations.find(({ id }) => id === home.parentId)! : home
  return below(world, top, isCentre)
}
const cityName = ({ name }: Organisation) => name.replace('供电公司', '')

function byUnit(path: string, figures: (call: Call, count: (asked: Watched) => number) => Json): void {
  into('GET', `home/app/${path}/*`, (call, person) => ({
    data: unitsFor(call, person, cityName).map(({ asked, ...unit }) => ({
      ...unit,
      ...figures(call, more => watchedTools(call.world, { path: asked, ...more }, call.now).length),
    })),
  }))
}

/** Figures of several states, each with its share and its code. */
const states = (names: Record<string, string>, count: (asked: Watched) => number): Json => {
  const counts = Object.entries(names).map(([name, status]) => {
    // Only who asks so sees what waits for being scrapped.
    return [name, status, count({ status, searchType: status === '8' ? '6' : undefined })] as const
  })
  const sum = counts.reduce((all, [, , each]) => all + each, 0)
  return Object.fromEntries(
    counts.flatMap(([name, status, each]) => [
      [`${name}Count`, each],
      [`${name}Proportion`, share(each, sum)],
      [`${name}Status`, status],
    ]),
  )
}
byUnit('library/statistics', (_, count) =>
  states({ use: '0', overDue: '12', noInspection: '3', exception: '2' }, count),
)
byUnit('test/statistics', (_, count) => states({ noTest: '4', test: '5', allotment: '6', scrap: '8' }, count))
byUnit('expire/statistics', ({ query }, count) => {
  const [useCount, allCount] = [count({ status: query.status }), count({})]
  return { useCount, allCount, useProportion: share(useCount, allCount) }
})
byUnit('cycle/test/statistics', ({ query }, count) => {
  const { nextExpTimeType, nextExpTimeFormat = '' } = query
  if (nextExpTimeType !== 'yyyy-mm' || !/^\d\d$/.test(nextExpTimeFormat)) return {}
  const [testCount, allCount] = ['7', '9'].map(searchType => count({ searchType, nextExpTimeFormat }))
  return { testCount, allCount, testProportion: share(testCount!, allCount!) }
})

// --- patrols of stores ---------------------------------------------------------------------------------------------

const storesIn = (world: World, path: string): Station[] =>
  stationsIn(world, {}).filter(station => liesIn(world, station, path))

into('GET', 'home/app/cycle/station/statistics/*', (call, person) => {
  const { world, query, now } = call
  const { nextExpTimeType, nextExpTimeFormat = '' } = query
  const year = String(new Date(now).getFullYear())
  const isYear = nextExpTimeType === 'yyyy'
  if (isYear ? nextExpTimeFormat !== year : !/^\d\d$/.test(nextExpTimeFormat)) return { data: [] }
  const period = isYear ? year : `${year}-${nextExpTimeFormat}`
  const units = unitsFor(call, person, ({ name }) => name)
  // A group sees its stores one by one.
  const isGroup = units.length === 1 && units[0]!.bmxz === 'bz'
  const rows = isGroup
    ? storesIn(world, units[0]!.asked).map(store => ({
        unit: { ...units[0], orgName: store.name, objId: store.id, bmxz: 'kf', asked: undefined },
        stores: [store],
      }))
    : units.map(({ asked, ...unit }) => ({ unit, stores: storesIn(world, asked) }))
  return {
    data: rows.map(({ unit, stores }) => {
      const testCount = stores.filter(store => wasPatrolled(store, period)).length
      const [allCount, noTestCount] = [stores.length, stores.length - testCount]
      const proportions = {
        testProportion: share(testCount, allCount),
        noTestProportion: share(noTestCount, allCount),
      }
      return { ...unit, testCount, noTestCount, allCount, ...proportions }
    }),
  }
})

into('GET', 'home/app/station/info/*', ({ world, query, now }, person) => {
  const { path, status, stationId, nextExpTimeType, nextExpTimeFormat = '' } = query
  const year = String(new Date(now).getFullYear())
  if (nextExpTimeType === 'yyyy-mm' && !/^\d{4}-\d\d$/.test(nextExpTimeFormat)) return { data: [], total: 0 }
  const period = nextExpTimeType === 'yyyy-mm' ? nextExpTimeFormat : year
  const stores = storesIn(world, path || seenPath(world, person))
    .map(store => ({ store, isDone: wasPatrolled(store, period) }))
    .filter(
      ({ store, isDone }) =>
        (!stationId || store.id === stationId) && (!status || isDone === (status === '1')),
    )
  const [at, size] = [Number(query.pageIndex), Number(query.pageSize)]
  return {
    total: stores.length,
    data: stores.slice(at * size, (at + 1) * size).map(({ store, isDone }) => {
      const [, , orgName, departmentName, groupName] = unitPath(unitOf(world, store.orgId)!).split('/')
      const allCount = watchedTools(world, {}, now).filter(({ stationId: id }) => id === store.id).length
      return { orgName, departmentName, groupName, stationName: store.name, status: isDone ? 1 : 0, allCount }
    }),
  }
})

// --- kinds of tools ------------------------------------------------------------------------------------------------

/** The tools that somebody sees. */
const seen = ({ world, now }: Call, person: Person, more: Watched = {}): Tool[] =>
  watchedTools(world, { path: seenPath(world, person), ...more }, now)
const scrapped = { searchType: '6', status: '10' }

/** Classes, or the kinds in one of them. */
const categories = ({ query }: Call) =>
  query.categoryPid ? typesOf(query.categoryPid) : toolClasses.map(({ id, name }) => ({ id, name }))

into('GET', 'home/app/appliance/type/*', (call, person) => {
  const whole = seen(call, person, { categoryId: call.query.categoryPid }).length
  return {
    data: categories(call).map(({ id, name }) => {
      const allCount = seen(call, person, { categoryId: id }).length
      return {
        categoryId: id,
        categoryName: name,
        allCount: strict ? String(allCount) : allCount,
        serialNum: `${share(allCount, whole).toFixed(2)}%`,
      }
    }),
  }
})

/** How the tools of each class or kind divide. */
function crossed(path: string, member: string, parts: Record<string, Watched>, only: Watched = {}): void {
  into('GET', `home/app/${path}/appliance/type/*`, (call, person) => ({
    data: categories(call).map(({ id, name }) => {
      const counts = Object.entries(parts).map(
        ([key, part]) => [key, seen(call, person, { ...only, ...part, categoryId: id }).length] as const,
      )
      return {
        categoryId: id,
        categoryName: name,
        [member]: Object.fromEntries(counts.filter(([, count]) => count)),
      }
    }),
  }))
}
crossed('manufacturer', 'cjMap', Object.fromEntries(makers.map(({ id }) => [id, { manufacturerId: id }])))
crossed('scrap', 'reasonMap', Object.fromEntries(scrapReasons.map(reason => [reason, { reason }])), scrapped)

into('GET', 'home/app/manufacturer/top/*', (call, person) => ({
  data: makers.map(({ id: manufacturerId, name }) => {
    const asked = { manufacturerId, categoryId: call.query.categoryPid }
    return { manufacturerId, manufacturerName: name, allCount: seen(call, person, asked).length }
  }),
}))
into('GET', 'home/app/scrap/statistics/*', (call, person) => {
  const tools = seen(call, person, { ...scrapped, categoryId: call.query.categoryPid })
  const rows = [...scrapReasons, undefined].map(reason => ({
    reason,
    allCount: tools.filter(tool => tool.reason === reason).length,
  }))
  return { data: rows.filter(({ reason, allCount }) => reason || allCount) }
})

/** What the home tells of all this: thirteen rows, known by their places alone. */
into('GET', 'home/app/statistics/*', (call, person) => {
  const { world, now } = call
  const count = (more: Watched = {}) => seen(call, person, more).length
  const all = (codes: string, more?: Watched) =>
    codes.split(',').reduce((sum, status) => sum + count({ status, ...more }), 0)
  const [year, month = ''] = formatDate(new Date(now)).split('-')
  const due = (searchType: string) => count({ searchType, nextExpTimeFormat: month })
  const stores = storesIn(world, seenPath(world, person))
  const patrolled = stores.filter(store => wasPatrolled(store, `${year}-${month}`))
  const rate = (part: number, whole: number) => `${share(part, whole).toFixed(2)}%`
  const [worn, insulating, climbing] = toolClasses.map(({ id }) => count({ categoryId: id }))
  return [
    ...[count(), all('0,12,3,2'), all('4,5,6') + all('8', { searchType: '6' }), worn, climbing, insulating],
    ...[makers.length, count(scrapped), rate(due('7'), due('9')), rate(patrolled.length, stores.length)],
    ...[all('12'), all('3'), all('2')],
  ].map(ALLCOUNT => ({ ALLCOUNT }))
})

// --- the whole province --------------------------------------------------------------------------------------------

const overview: Record<string, (call: Call, person: Person) => Json[]> = {
  allStatistics: ({ world, now }) =>
    below(world, world.organisations[0]!, false).map(({ orgName, asked: path }) => {
      const count = (status: string) => watchedTools(world, { path, status }, now).length
      return {
        orgName,
        inExpermentCount: count('5'),
        inLibraryCount: count('0'),
        inUseCount: count('1'),
        exceptionCount: count('2') + count('3'),
      }
    }),
  applianceTypeStatistics: (call, person) =>
    toolTypes.map(({ id, name }) => ({
      categoryName: name,
      allCount: seen(call, person, { categoryId: id }).length,
    })),
  manufacturerNameTop: (call, person) =>
    makers.map(({ id, name }) => ({
      manufacturerName: name,
      allCount: seen(call, person, { manufacturerId: id }).length,
    })),
  toExpCenter: ({ world, now }) =>
    testCentres.map(({ expCenterName }, at) => ({
      expCenterName,
      allCount: watchedTools(world, { status: '4' }, now).filter((_, index) => index % 2 === at).length,
    })),
  overdueStation: ({ world, now }) =>
    below(world, world.organisations[0]!, false).map(({ orgName, asked: path }) => ({
      orgName,
      allCount: new Set(watchedTools(world, { path, status: '3' }, now).map(({ stationId }) => stationId))
        .size,
    })),
  scrapTop: ({ world, now }) =>
    scrappedOf(world)
      .slice(0, 10)
      .map(tool => ({
        applianceId: tool.id,
        categoryName: toolRecord(world, tool, now).categoryName,
        reason: tool.reason,
      })),
}
for (const [name, rows] of Object.entries(overview))
  into('GET', `home/province/${name}/*`, (call, person) => ({ data: rows(call, person) }))

/*
 * Answers the monitoring tables with figures worked out from the world on each request; nothing
 * here assigns to it. The tool tables run in one direction: asked narrows the tools by the query,
 * listed turns them into rows, and flat or deep counts all rows and cuts out the page, so filters
 * must come before that last step. The tables by city, maker or reason count tools first and page
 * the counts. history is the shared frame for routes about a single tool, which meant finds among
 * stocked and scrapped ones.
 */
import { formatDate } from '../../src/common/public/dates'
import { openRoute, type Call, type Json } from '../server/routes'
import {
  allotmentsOf,
  countyId,
  faultKinds,
  faultsOf,
  isAsked,
  listedTool,
  movesOf,
  namesOf,
  patrolsOf,
  placeOf,
  scrappedWhile,
  testsOf,
  usesOf,
  type Asked,
} from '../world/toolLives'
import {
  makers,
  stateOf,
  stockOf,
  storedTools,
  toolTypes,
  unitId,
  unitOf,
  unitPath,
  type Tool,
} from '../world/toolStock'
import { scrappedOf, scrapReasons, watchedStates, watchedTools } from '../world/watchedTools'

// The tables by which a province watches its tools. They name nobody.

const get = (path: string, answer: (call: Call) => unknown) =>
  openRoute('GET', `/into/api/mobile/${path}`, answer)

/**
 * pageIndex counts from 0, so index 2 with size 20 gives rows 40 to 59; past the end the page is
 * empty.
 */
function pageOf<R>(rows: R[], { query }: Call): R[] {
  const { pageIndex = '0', pageSize = '20' } = query
  return rows.slice(Number(pageIndex) * Number(pageSize)).slice(0, Number(pageSize))
}
/** The lists don't agree on where they put rows and total. */
const flat = (rows: Json[], call: Call) => ({ data: pageOf(rows, call), total: rows.length })
const deep = (rows: Json[], call: Call, more: Json = {}) => ({ data: { ...flat(rows, call), ...more } })

const asked = ({ world, query, now }: Call, tools: Tool[] = storedTools(world)) =>
  tools.filter(tool => isAsked(world, tool, query as Asked, now))
/**
 * Gives one row for each tool, in the same order; infoAllocateDetailList relies on this when it
 * pairs rows with tools by index. The id is written last, under the key its table reads.
 */
const listed = ({ world, now }: Call, tools: Tool[], id = 'facilityId') =>
  tools.map((tool): Json => ({ ...listedTool(world, tool, now), [id]: tool.id }))

const cities = ({ world }: Call) =>
  world.organisations.filter(({ unitLevel, classification }) => unitLevel === 2 && classification === 'UNIT')

// --- what can be chosen --------------------------------------------------------------------------------------------

const option = (id: string, text: string) => ({ id, text })
/**
 * An unknown id gives an empty list: without the test of above, reading its id would fail.
 */
const below = ({ world }: Call, id: string | undefined) => {
  const above = unitOf(world, id)
  return world.organisations
    .filter(({ parentId }) => above && parentId === above.id)
    .map(unit => option(unitId(unit), unit.name))
}
get('select/common/listCity', call => cities(call).map(city => option(unitId(city), city.name)))
get('select/countyList', ({ world, query }) => {
  const city = unitOf(world, query.cityOrgId)
  return city ? [option(countyId(unitId(city)), city.name)] : []
})
// The county list offers the city itself under an id made by countyId; cutting off the first
// character has to give back an id that unitOf knows.
get('select/departList', call => below(call, call.query.countyCompanyId?.slice(1)))
get('select/groupList', call => below(call, call.query.departmentId))
get('select/category/list', () => toolTypes.map(({ id, name }) => option(id, name)))
get('select/spec/list', ({ query }) =>
  (toolTypes.find(({ id }) => id === query.categoryId)?.specs ?? []).map(({ id, spec }) => option(id, spec)),
)
get('select/manufacturer/list', () => makers.map(({ id, name }) => option(id, name)))
get('select/listReason', () => [...scrapReasons, undefined].map(scrapReason => ({ scrapReason })))
get('experiment/facility/status', () => Object.values(watchedStates).map(FCSTATUS => ({ FCSTATUS })))
get('facility/abnormal/monitor/infoList', () => ({ data: faultKinds.map(TYPENAME => ({ TYPENAME })) }))

// --- tests ---------------------------------------------------------------------------------------------------------

const planned = ({ world, now }: Call, path: string, month: number) => {
  // Month 3 becomes '03', the two-digit form in which watchedTools is asked.
  const nextExpTimeFormat = String(month).padStart(2, '0')
  const count = (searchType: string) =>
    watchedTools(world, { path, searchType, nextExpTimeFormat }, now).length
  return { planCount: count('9'), planMount: count('7'), planUnMount: count('8') }
}
get('experiment/plan/list', call => {
  const { countyOrg, planYear, planMonth } = call.query
  // Any other year, or none, gives an empty table, since a missing year becomes NaN and equals
  // nothing.
  const isThisYear = Number(planYear) === new Date(call.now).getFullYear()
  const rows = cities(call)
    .filter(({ name }) => isThisYear && (!countyOrg || name === countyOrg))
    .flatMap(city =>
      call.world.organisations
        .filter(({ parentId }) => parentId === city.id)
        .map(unit => ({
          countyOrg: city.name,
          countyDep: unit.name,
          ...planned(call, unitPath(unit), Number(planMonth)),
        })),
    )
  return deep(rows, call)
})
get('experiment/plan/skipPlanList', call =>
  deep(
    listed(
      call,
      asked(call).filter(({ expPeriod }) => expPeriod),
    ),
    call,
  ),
)
get('experiment/status/list', call =>
  deep(
    listed(call, asked(call), 'fcId').map(({ statusName, nextTime, ...row }) => ({
      ...row,
      fcStatus: statusName,
      checkDate: nextTime,
    })),
    call,
  ),
)
get('home/queryExperimentPlanStat/more', call => {
  const month = new Date(call.now).getMonth() + 1
  const rows = cities(call)
    .filter(city => !call.query.cityOrgId || unitId(city) === call.query.cityOrgId)
    .map(city => ({ cityOrgName: city.name, ...planned(call, unitPath(city), month) }))
  return deep(rows, call)
})
get('home/queryFacilityOverdue/more', call => {
  const rows = cities(call).map(city => ({
    cityName: city.name,
    total: watchedTools(call.world, { path: unitPath(city), status: '3' }, call.now).length,
  }))
  return { data: pageOf(rows, call) }
})

// --- what was allotted, what goes wrong ------------------------------------------------------------------------------

get('facilityDetail/listChart', call => {
  // The city of each tool is looked up once and then matched by name, so a city without tools
  // still gets a row, with total 0.
  const tools = asked(call).map(tool => placeOf(call.world, tool).city)
  const rows = cities(call)
    .filter(city => !call.query.cityOrgId || unitId(city) === call.query.cityOrgId)
    .map(({ name }) => ({ itemName: name, total: tools.filter(city => city === name).length }))
  return pageOf(rows, call)
})
get('facilityDetail/detailList', call => deep(listed(call, asked(call), 'fcId'), call))

const events = (call: Call, found: ReturnType<typeof faultsOf>) => {
  const { startTime, endTime, TYPENAME } = call.query
  return found
    .filter(({ tool, at, kind }) => {
      const date = formatDate(new Date(at))
      // Only the city goes to isAsked, so other fields of the query don't narrow the events that
      // way. Both ends of the period are included and compared as text, so they must be written as
      // formatDate writes dates.
      return (
        isAsked(call.world, tool, { cityOrgId: call.query.cityOrgId }, call.now) &&
        (!startTime || date >= startTime) &&
        (!endTime || date <= endTime) &&
        (!TYPENAME || kind === TYPENAME)
      )
    })
    .map(({ tool, at, kind, text }) => ({
      FACILITYID: tool.id,
      SERIALNUM: tool.serialNum,
      GROUPIN: placeOf(call.world, tool).group,
      FACILITYTYPENAME: namesOf(tool).type,
      FACILITYSPECNAME: namesOf(tool).spec,
      HAPPENDATE: String(at),
      kind,
      text,
    }))
}
get('facility/abnormal/monitor/list', call =>
  deep(
    events(call, faultsOf(call.world)).map(({ kind, text, ...row }) => ({
      ...row,
      TYPEID: kind,
      ABNORMALDESC: text,
    })),
    call,
  ),
)
get('facility/outIn/monitor/list', call =>
  flat(
    events(call, movesOf(call.world)).map(({ kind: _, text, ...row }) => ({ ...row, BEWRITE: text })),
    call,
  ),
)

// --- quality -------------------------------------------------------------------------------------------------------

function shares(tools: Tool[], of: (tool: Tool) => unknown) {
  // Names come in the order first met. With 3 of 8 tools a name gets '37.50'; without tools there
  // are no names, so nothing is divided by 0. Each rate is rounded alone, so three equal parts
  // give 33.33 each and 99.99 together.
  const names = [...new Set(tools.map(of))]
  return names.map(name => {
    const count = tools.filter(tool => of(tool) === name).length
    return { name, count, rate: ((100 * count) / tools.length).toFixed(2) }
  })
}
const byReason = (call: Call, phase: 'used' | 'new') =>
  shares(asked(call, scrappedWhile(call.world, phase)), ({ reason }) => reason).map(
    ({ name, count, rate }) => ({
      scrapReason: name,
      scrapCount: count,
      rate,
    }),
  )
get('quality/listLife', call => flat(byReason(call, 'used'), call))
get('quality/productList', call => deep(byReason(call, 'new'), call))
// Tools without a group are dropped before shares runs, so they don't count in the total behind
// each rate either.
get('quality/listAnalysis', call =>
  deep(
    shares(
      asked(call, scrappedOf(call.world)).filter(tool => placeOf(call.world, tool).group),
      tool => placeOf(call.world, tool).group,
    ).map(({ name, count, rate }) => ({ groupInLi: name, sumStatus: count, rate })),
    call,
  ),
)
get('quality/listQuality', call => flat(listed(call, asked(call, scrappedWhile(call.world, 'used'))), call))
get('quality/listHandover', call => flat(listed(call, asked(call, scrappedWhile(call.world, 'new'))), call))
get('quality/detailList', call => flat(listed(call, asked(call, scrappedOf(call.world)), 'fcId'), call))

/**
 * The first of scrapReasons counts as normal and the others as abnormal, so the order of that list
 * matters.
 */
const isWorn = ({ reason }: Tool) => reason === scrapReasons[0]
const scrapped = (tools: Tool[]) => ({
  planMount: tools.filter(isWorn).length,
  planUnMount: tools.filter(tool => !isWorn(tool)).length,
})
get('home/queryListSupplierMore', call => {
  const rows = makers
    .filter(({ id }) => !call.query.supplierId || id === call.query.supplierId)
    .map(({ id, name }) => {
      const gone = scrappedOf(call.world).filter(({ manufacturerId }) => manufacturerId === id)
      // planMount is all scrapped tools of the maker here, not just the worn ones as in scrapped;
      // planUnMount is the part of them with another reason, and planCount comes from the stock.
      return {
        suName: name,
        planCount: stockOf(call.world).tools.filter(({ manufacturerId }) => manufacturerId === id).length,
        planMount: gone.length,
        planUnMount: scrapped(gone).planUnMount,
      }
    })
  return deep(rows, call)
})
get('home/queryFacilityScrap/more', call => {
  const tools = asked(call, scrappedOf(call.world))
  // Both sums are taken before the split by city, so paging the rows doesn't change them.
  const { planMount: normal, planUnMount: abnormal } = scrapped(tools)
  const rows = cities(call)
    .filter(city => !call.query.cityOrgId || unitId(city) === call.query.cityOrgId)
    .map(({ name }) => {
      const own = tools.filter(tool => placeOf(call.world, tool).city === name)
      return { cityOrgName: name, planCount: own.length, ...scrapped(own) }
    })
  return deep(rows, call, { extraData: { normal, abnormal } })
})

// --- the life of one tool ------------------------------------------------------------------------------------------

const meant = ({ world, query }: Call) =>
  [...stockOf(world).tools, ...scrappedOf(world)].find(({ id }) => id === query.facilityId)

/**
 * Opens a route that answers an unknown tool with an empty page and otherwise puts the tool's id,
 * type, specification and group into each row. A field of the same name in the row wins, as it is
 * spread last.
 */
function history(path: string, of: (call: Call, tool: Tool) => Json[]) {
  get(`facility/${path}`, call => {
    const tool = meant(call)
    if (!tool) return deep([], call)
    const { fcType, fcSpec, groupIn } = listedTool(call.world, tool, call.now)
    const known = { fcId: tool.id, fcType, fcSpec, groupIn }
    return deep(
      of(call, tool).map(row => ({ ...known, ...row })),
      call,
    )
  })
}
history('listFacilityHistory', ({ world, now }, tool) => [listedTool(world, tool, now)])
history('infoUseHistoryList', ({ world }, tool) => usesOf(world, tool))
history('infoAllocateList', ({ world }, tool) => allotmentsOf(world, tool))
history('infoCheckList', ({ world }, tool) =>
  patrolsOf(world, tool).map(({ time, ...row }) => ({
    ...row,
    checkDate: formatDate(new Date(time as number), 'yyyy-MM-dd HH:mm:ss'),
  })),
)
history('infoList', ({ world }, tool) =>
  testsOf(world, tool).map(row => ({ ...row, facilityTypeId: tool.categoryId })),
)

/** Days are compared as text: "2023-03-5 ". */
const dayText = (time: number) => {
  const date = new Date(time)
  return `${formatDate(date, 'yyyy-MM')}-${date.getDate()} `
}
get('facility/infoAllocateDetailList', call => {
  const { world, query, now } = call
  const tool = meant(call)
  // All three values of the query must fit, and a missing groupIn counts as ''. The date has to
  // come exactly as dayText writes it, with no leading zero on the day and with the blank at the
  // end.
  const found =
    tool &&
    allotmentsOf(world, tool).find(
      ({ groupIn = '', allocateUser, allocateDate }) =>
        groupIn === query.groupIn &&
        allocateUser === query.allocateUser &&
        dayText(allocateDate) === query.allocateDate,
    )
  // The rows are the tools now at the same station as this tool, whatever the date of the
  // allotment found; without a match the table is empty.
  const tools = found ? stockOf(world).tools.filter(({ stationId }) => stationId === tool.stationId) : []
  const rows = listed(call, tools, 'fcId').map(({ statusName, ...row }, at) => {
    // The index in the rows is also the index in tools, so nothing may filter or sort between the
    // two. The date is read as midnight local time, and a missing one stays missing.
    const { nextExpTime } = stateOf(tools[at]!, now).dates
    return {
      ...row,
      fcStatus: statusName,
      nextTime: nextExpTime && new Date(`${nextExpTime as string}T00:00:00`).getTime(),
    }
  })
  return { data: { data: pageOf(rows, call), totle: rows.length } }
})

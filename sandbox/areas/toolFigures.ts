/*
 * Answers the requests for figures on tools, stores, orders and tests. counter turns one unit and
 * the query into lists and counting helpers, and the routes built on it pick their figures from
 * those. table does this once for each row that unitRows asks for, while home does it once,
 * through ownCounter, for the asked unit or the person's company. No figure is kept between
 * requests, so each follows the world as it stands at the time of the call.
 */
import type { Call, Json } from '../server/routes'
import { strict } from '../server/strict'
import { wmq } from '../server/toolService'
import { requisitionsOf } from '../world/toolOrders'
import {
  companyOf,
  homeOf,
  isPatrolled,
  makers,
  stateOf,
  stationsIn,
  stockOf,
  toolsIn,
  toolTypes,
  unitId,
  unitOf,
  unitPath,
  unitRows,
} from '../world/toolStock'
import { centresIn } from './toolChoices'
import { ownerOf } from './toolTests'

// What is counted of tools, stores and orders. Each figure is the length of the list behind it.

type Query = Record<string, string | undefined>
/**
 * Passed as stationTypes where a figure is limited to these kinds of store. A figure that leaves
 * it out, such as count('6') in rates, has no such limit, so two figures for the same state can
 * differ.
 */
const own = '0,2,3,4'

/** Counts inside a unit or a store, as far as the tabs of the table leave them. */
function counter({ world, person, query, now }: Call, unit: Query) {
  const { anqijuType, professional } = query
  // The unit is spread last, so a key that it carries wins over the tab of the same name.
  const where = { anqijuType, professional, ...unit }
  const stations = stationsIn(world, where)
  const places = stations.map(({ id }) => id)
  // The tool figures go through this function. What is in more is spread last, so it can add a
  // condition or replace one from where.
  const tools = (more: Query = {}) => toolsIn(world, { ...where, ...more }, now)
  // An order belongs to a unit through its store alone, so a tab that drops a store drops its
  // orders as well.
  const orders = requisitionsOf(world).filter(({ stationId }) => places.includes(stationId))
  const underWay = orders.filter(({ collectStatus }) => collectStatus < 2)
  return {
    stations,
    unpatrolled: stations.filter(station => !isPatrolled(station, now)),
    tools,
    count: (statuss?: string, more: Query = {}) => tools({ statuss, ...more }).length,
    // The kind isn't on the tool but on its type, so a tool whose categoryId matches no type falls
    // under no kind.
    ofKind: (kind: number) =>
      tools().filter(tool => toolTypes.some(type => type.id === tool.categoryId && type.kind === kind)),
    // Adds up days instead of counting tools. A tool whose state has no chaoQiDays adds 0, so
    // three tools with 4, 10 and none give 14.
    days: (statuss: string) =>
      tools({ statuss, stationTypes: own }).reduce(
        (sum, tool) => sum + (stateOf(tool, now).chaoQiDays ?? 0),
        0,
      ),
    orders,
    underWay,
    late: underWay.filter(({ planEndTime }) => new Date(String(planEndTime)).getTime() < now),
    /** Tests are seen by those whose unit sends the tools. */
    tests: (expStatus: number) => {
      const home = unitPath(homeOf(world, person))
      const asked = unitOf(world, unit.orgId)
      // An order counts if its owner lies within both the person's home unit and the unit of the
      // row. An order without an owner gets an empty path, which doesn't start with a home path
      // that has any text.
      return stockOf(world).orders.filter(order => {
        // ownerOf gets an object with nothing but the world, so it must not come to read the
        // query, the person or the time.
        const owner = ownerOf({ world } as Call, order)
        const path = owner ? unitPath(owner) : ''
        return order.expStatus === expStatus && path.startsWith(home) && path.startsWith(unitPath(asked!))
      })
    },
  }
}
type Counter = ReturnType<typeof counter>
/**
 * Takes the part that fails and gives the share that is left, as text with at most one decimal: 1
 * of 8 gives '87.5' and 1 of 3 gives '66.7'. With nothing to count the divisor becomes 1, and the
 * answer is '100'.
 */
const rate = (part: number, all: number) => String(Math.round((1 - part / (all || 1)) * 1000) / 10)
/**
 * Counts the lines, not the orders: two orders with 3 and 1 lines give 4.
 */
const linesOf = (orders: Counter['orders']) => orders.reduce((sum, { lines }) => sum + lines.length, 0)

/**
 * Registers a route whose rows come from unitRows, with a new counter for each. Unless wholeName
 * is given, strict mode takes it from the length of the path: odd gives 全部, even gives an empty
 * name. A changed path can therefore change that name too.
 */
const table = (
  path: string,
  figures: (of: Counter, call: Call) => Json,
  { stores = false, wholeName = strict && path.length % 2 ? '全部' : '' } = {},
) =>
  wmq('GET', path, call =>
    unitRows(call.world, call.person, call.query.orgId, unit => figures(counter(call, unit), call), {
      stores,
      wholeName,
    }),
  )
const withStores = { stores: true }

const sub = 'app/appliance/subData'
table(`${sub}/applianceStationStatusData`, ({ count }) => ({
  repertoryCount: count('1'),
  usingCount: count('2'),
  experiCount: count('3'),
  preUseCount: count('13'),
}))
table(`${sub}/applianceStationStatusInStationData`, ({ count }) => ({
  yesUse: count('1'),
  toExp: count('4'),
  unExp: count('6'),
  toOverdue: count('7'),
  overdue: count('8'),
  xunshiErr: count('5'),
}))
table(`${sub}/applianceStationStatusExpData`, ({ count, tests }) => {
  // Counts the tools inside the orders, so one order with five toolIds adds 5. expIng below comes
  // from the state of the tools instead.
  const inTests = (state: number) => tests(state).reduce((sum, { toolIds }) => sum + toolIds.length, 0)
  return { toExp: inTests(1) + inTests(2), expIng: count('3'), toPf: inTests(7), toInStation: inTests(8) }
})
table(`${sub}/applianceStationStatusWorkData`, ({ count, late }) => ({
  useIng: count('2'),
  unBack: linesOf(late),
}))
/**
 * Returns four texts in a fixed order: the mean, then the rates for completeness, for state 6 and
 * for patrols. Callers take them apart by position, so a new rate can't go in between.
 */
const rates = ({ count, stations, unpatrolled }: Counter) => {
  const all = count()
  const three = [
    rate(count(undefined, { isComplete: '2' }), all),
    rate(count('6'), all),
    rate(unpatrolled.length, stations.length),
  ]
  // The mean is taken from the rounded rates, which are text and need Number first. 87.5, 100 and
  // 66.7 add up to 254.2 and give 84.7.
  const whole = Math.round((three.reduce((sum, each) => sum + Number(each), 0) / 3) * 10) / 10
  return [String(whole), ...three]
}
table('app/appliance/data/dataApplianceTotal', of => {
  // Who has no tools has no rate.
  const [completeRate, completeRate1, completeRate2, completeRate3] = of.count() ? rates(of) : []
  return { completeRate, completeRate1, completeRate2, completeRate3 }
})
table('app/appliance/data/xunshiRateDataAppliance', ({ stations, unpatrolled }) => ({
  haveNum: stations.length,
  haveUnOkNum: unpatrolled.length,
  completeRate: rate(unpatrolled.length, stations.length),
}))
table(
  'app/appliance/data/backRateDataAppliance',
  ({ underWay }) => ({ haveOkNum: underWay.length, haveNum: linesOf(underWay) }),
  withStores,
)

/**
 * The keys are the last parts of the paths, odd spelling included, so renaming one moves its
 * route. What stands here is the figure that sets a table apart; the loop below adds the total.
 */
const abnormal = {
  applianceUnCheckCountData: ({ count }) => ({ exceedUnCheckCount: count('6', { stationTypes: own }) }),
  applianceDueScrapCountData: ({ count }) => ({ dueScrapCount: count('8') }),
  appliancEdueBackCountData: ({ underWay }) => ({ dueBackCount: underWay.length }),
  applianceToExpCountData: ({ count }) => ({ toExp: count('4') }),
  applianceToDueCountData: ({ count }) => ({ toExp: count('7') }),
} satisfies Record<string, (of: Counter) => Json>
for (const [name, figures] of Object.entries(abnormal))
  table(`${sub}/${name}`, of => ({ ...figures(of), applianceTotalNum: of.count() }), withStores)
table(`${sub}/applianceDueXunshiCountData`, ({ stations, unpatrolled }) => ({
  dueXunshiCount: unpatrolled.length,
  applianceTotalNum: stations.length,
}))
table(`${sub}/applianceToOutStationCountData`, ({ tests }) => ({ toOutStation: tests(1).length }))
table(`${sub}/applianceToInStationCountData`, ({ tests }) => ({ toInStation: tests(8).length }))
table(`${sub}/applianceUnCheckAndDueScrapCountData`, ({ count }) => ({
  exceedUnCheckCount: count('6'),
  dueScrapCount: count('8'),
}))

/**
 * Needs no more than ofKind, so that bought can hand in one that looks at the tools of a single
 * maker.
 */
const kindCounts = ({ ofKind }: Pick<Counter, 'ofKind'>) => ({
  oneCategory: ofKind(1).length,
  twoCategory: ofKind(2).length,
  threeCategory: ofKind(3).length,
  fourCategory: ofKind(4).length,
})
table(`${sub}/applianceCatagoryData`, kindCounts)
/** The codes of two classes are swapped between these tables and those of manufacturers. */
const classes: Query = { F03: '1', F02: '2', F01: '3', F06: '4' }
const boughtClasses: Query = { F01: '1', F02: '2', F03: '3', F06: '4' }
/**
 * An empty orgId falls back to the person's company just as a missing one does.
 */
const ownCounter = (call: Call) =>
  counter(call, { orgId: call.query.orgId || unitId(companyOf(call.world, call.person)) })
wmq('GET', `${sub}/applianceMiniCatagoryData`, call => {
  const of = ownCounter(call)
  // A code that isn't in the table becomes NaN, which equals no kind, and the answer is an empty
  // list. F01 stands for kind 3 here, but for kind 1 in bought.
  const kind = Number(classes[call.query.bigCategoryCode ?? ''])
  const all = of.ofKind(kind).length
  return toolTypes
    .filter(type => type.kind === kind)
    .map(({ id, name }) => {
      const num = of.count(undefined, { categoryIds: id })
      // The share is of the tools of this kind, not of all tools: 3 of 8 gives '37.5%'. If the
      // kind has no tools the divisor is 1 and each type reads '0.0%'.
      return { categoryId: id, categoryName: name, num, rate: `${((num / (all || 1)) * 100).toFixed(1)}%` }
    })
})
table(`${sub}/applianceCatagoryDataByCategoryId`, ({ count }, { query }) => ({
  num: count(undefined, { categoryIds: query.categoryId }),
}))

/** Who made the tools that a unit bought, the largest first. */
function bought(of: Counter, { query, now }: Call) {
  // A missing or unknown code gives NaN, which counts as false below, so tools of every kind are
  // taken instead of none.
  const kind = Number(boughtClasses[query.bigCategoryCode ?? ''])
  // countType '2' keeps the tools whose archivesTime begins with the current year. Otherwise the
  // text is empty, and as every text starts with that, no year is left out.
  const year = query.countType === '2' ? String(new Date(now).getFullYear()) : ''
  const all = (kind ? of.ofKind(kind) : of.tools()).filter(
    ({ manufacturerId, archivesTime }) => manufacturerId && String(archivesTime).startsWith(year),
  )
  const found = makers.map(({ id, name }) => {
    // Hides the store types of the same name for the length of this callback.
    const own = all.filter(({ manufacturerId }) => manufacturerId === id)
    const ofKind = (wanted: number) =>
      own.filter(tool => toolTypes.some(type => type.id === tool.categoryId && type.kind === wanted))
    return {
      manufacturerName: `${name}股份有限公司`,
      totalBuyNum: own.length,
      ...kindCounts({ ofKind }),
    }
  })
  // Makers without a tool are dropped. filter has already made a new list, so sorting it leaves
  // the order of makers alone, and equal numbers keep that order.
  return found.filter(({ totalBuyNum }) => totalBuyNum).sort((a, b) => b.totalBuyNum - a.totalBuyNum)
}
table('app/applianceStat/statManufacturerCountWithCategorySubData', (of, call) => {
  // The total is for all makers found, though just the first three are named. Their places become
  // part of the field names, as in manufacturerName1 and buyNum1; with two makers there are no
  // fields ending in 3.
  const found = bought(of, call)
  return Object.assign(
    { totalBuyNum: found.reduce((sum, { totalBuyNum }) => sum + totalBuyNum, 0) },
    ...found.slice(0, 3).map(({ manufacturerName, totalBuyNum }, at) => ({
      [`manufacturerName${at + 1}`]: manufacturerName,
      [`buyNum${at + 1}`]: totalBuyNum,
    })),
  ) as Json
})
table('app/applianceStat/statStationCountSubDataForPro', ({ stations }) =>
  Object.fromEntries(
    [1, 2, 3, 4, 6].map(code => [
      `stationTotalNum${code}`,
      stations.filter(({ professional }) => professional === code).length,
    ]),
  ),
)
wmq('GET', 'app/applianceStat/statExpCenterCountSubData', ({ world, person, query }) =>
  unitRows(world, person, query.orgId, ({ orgId }) => ({ num: centresIn(world, orgId).length })),
)

const terminals = { aiSafety: '智能安全帽', redMaJia: '智能红马甲' }
const terminalCounts = ({ count }: Counter) =>
  Object.fromEntries(
    Object.entries(terminals).flatMap(([key, name]) => {
      // Found by its name, so each name in terminals must match one in toolTypes to the letter;
      // otherwise taking the id fails and the request with it.
      const { id } = toolTypes.find(type => type.name === name)!
      return [
        [`${key}Num`, count(undefined, { categoryIds: id, stationTypes: own })],
        [`${key}TypeId`, id],
      ]
    }),
  )
table('app/applianceStat/countAiDeviceSubData', terminalCounts)
// The same figures as the table above, but as one object for one unit instead of rows.
wmq('GET', 'app/applianceStat/countAiDevice', call => terminalCounts(ownCounter(call)))

table('app/appliance/data/dataAppliance', ({ count }, { query }) => {
  const { statuss, voltages, categoryIds } = query
  // Shared by both counts, so that haveUnOkNum differs from haveNum by the isComplete condition
  // alone.
  const conditions = { voltages, categoryIds, stationTypes: own }
  return {
    haveNum: count(statuss, conditions),
    haveUnOkNum: count(statuss, { ...conditions, isComplete: '2' }),
  }
})
/** Days, not tools. */
table('app/appliance/data/expRateDataAppliance', ({ days }) => ({
  haveOkNum: days('6,8'),
  haveUnOkNum: days('6'),
}))
table('collectNumberMain/statCollectNumberCountForDw', ({ orders }, { now }) => {
  // The month is a text such as '2024-05', taken in UTC, and applyTime is compared as text, so it
  // has to begin with year and month in that form.
  const month = new Date(now).toISOString().slice(0, 7)
  return { count: orders.filter(({ applyTime }) => String(applyTime).startsWith(month)).length }
})

/** Wires that tickets need, and what became of them. Some figures tell the whole behind a "/". */
table('app/appliance/data2/workRateTotalSub', ({ orders }) => {
  // Two wires are reckoned for each order: 3 orders need 6 and read '3/6'. That makes the rate
  // half whenever there are orders, and without any it is left undefined.
  const needed = orders.length * 2
  return {
    gzbjdxzs: needed,
    collectNum: `${orders.length}/${needed}`,
    groundwireNum: `${orders.length}/${needed}`,
    completeRate: needed ? '50%' : undefined,
  }
})
table('app/appliance/data2/workYiChangTotalSubList', ({ orders, late }) => ({
  gzpCount: orders.length,
  gzpNoReCount: late.length,
  gzpNoCollectCount: 0,
  gzpNoGroundWireCount: late.length,
  gzpNoGroundWirePicCount: orders.length,
}))

// --- the home tab, the dashboard and the worker menu -------------------------------------------------------------

const home = (path: string, answer: (of: Counter, call: Call) => unknown) =>
  wmq('GET', path, call => answer(ownCounter(call), call))
const stat = 'app/applianceStat'
home(`${stat}/statStatus`, of => {
  // The mean in first place is skipped. There is no check for an empty unit as in
  // dataApplianceTotal, so without tools and stores each of these reads '100%'.
  const [, standFullRatio, weekExperiRatio, fixPatrolRatio] = rates(of).map(text => `${text}%`)
  return { standFullRatio, weekExperiRatio, fixPatrolRatio }
})
home('app/appliance/data2/workRateTotal', () => ({ completeRate: '50%' }))
// What lies in a store is spread over six states, each counted by itself and then added up. A
// state that is missing from the list is missing from repertoryCount.
home(`${stat}/statAppliHomeCategoryData`, ({ count }) => ({
  repertoryCount: ['1', '4', '5', '6', '7', '8'].reduce((sum, state) => sum + count(state), 0),
  experiCount: count('3'),
  usingCount: count('2'),
  preUseCount: count('13'),
}))
home(`${stat}/statAppliHomeExceptionStatusData`, ({ count, underWay, unpatrolled, tests }) => ({
  applianceTotalNum: count(),
  exceedUnCheckCount: count('6', { stationTypes: own }),
  dueScrapCount: count('8'),
  dueBackCount: underWay.length,
  dueXunshiCount: unpatrolled.length,
  toExp: count('4'),
  toDue: count('7'),
  toOutStation: tests(1).length,
  toInStation: tests(8).length,
}))
home(`${stat}/statAppliHomeCategoryCountData`, kindCounts)
home(`${stat}/statManufacturerCountWithCategoryData`, bought)
// patrolCount is a number up to 99 and the text '99+' from 100 on, so whoever reads it must take
// both.
home(`${stat}/statAppliHomeUndoData`, ({ tests, unpatrolled, underWay }) => ({
  weeklyCount: tests(1).length,
  patrolCount: unpatrolled.length > 99 ? '99+' : unpatrolled.length,
  useBillCount: underWay.length,
  needCount: 0,
}))

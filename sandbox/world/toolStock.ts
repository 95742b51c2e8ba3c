import type { World } from '.'
import { addDays, formatDate } from '../../src/common/public/dates'
import type { Json } from '../server/routes'
import { strict } from '../server/strict'
import { switches } from '../server/switches'
import type { Organisation } from './organisations'
import type { Person } from './people'
import { begunTests, type TestMark } from './toolTests'

// Safety tools: one stock behind both tool servers.

interface ToolType {
  id: string
  name: string
  /** 1 insulating, 2 worn by a person, 3 for climbing, 4 with electronics */
  kind: number
  /** Months between two tests; nothing for what is not tested. */
  period?: number
  /** Months until it is scrapped. */
  life: number
  /** The letter of its test report. */
  report: string
  voltage?: string
  specs: { id: string; spec: string }[]
}
const typeTable = `安全帽 2 12 30 C - ABS蓝色,ABS红色,ABS白色
智能安全帽 4 12 30 C - ABS蓝色带定位,ABS红色带定位
安全带 2 12 60 C - 全身式,围杆式
绝缘手套 1 6 36 F 12kV 双层,长袖
绝缘靴 1 6 36 F 20kV 高筒,中筒
验电器 1 12 72 E 10kV 声光式,伸缩式
携带型短路接地线 1 60 120 D 10kV 25mm²三相式,25mm²单相式,35mm²四相式
接地线操作棒 1 12 84 G 10kV 两节,三节
绝缘棒 1 12 84 B 10kV 3米两节,4米三节
绝缘罩 1 6 36 A 10kV 变压器用,跌落式熔断器用
脚扣 3 12 84 C - 可调式,固定式
防毒面具 2 - 36 - - 全面罩
放电棒 1 12 84 B 10kV 伸缩式
保安线 1 12 84 D 10kV 25mm²
核相器 1 12 72 A 10kV 无线式
绝缘绳 1 6 60 A 10kV 蚕丝
绝缘隔板 1 12 60 A 10kV 环氧板
紧线器 3 12 84 C - 棘轮式
安全帽(带电) 2 12 30 C 10kV ABS黄色
智能红马甲 4 - 36 - - 带定位`
/** Of the others there is one tool each, and several of the last. */
const usual = 12
const vests = 9
export const toolTypes: ToolType[] = typeTable.split('\n').map((line, at) => {
  const [name = '', kind, period, life, report = '', voltage, specs = ''] = line.split(' ')
  const id = String(101 + at)
  return {
    id,
    name,
    kind: Number(kind),
    period: Number(period) || undefined,
    life: Number(life),
    report,
    voltage: voltage === '-' ? undefined : voltage,
    specs: specs.split(',').map((spec, index) => ({ id: `${id}${index + 1}`, spec })),
  }
})
export const makers = ['恒盾安全器材', '中联绝缘制品', '远山登高器具', '华测电气'].map((name, at) => ({
  id: `M${at + 1}`,
  name,
}))
export const testCentres = ['云溪试验中心', '青岚试验中心'].map((expCenterName, at) => ({
  expCenterId: `S${at + 1}`,
  expCenterName,
}))

export interface Station extends Json {
  id: string
  name: string
  /** 1 belongs to a test centre. */
  type: number
  professional: number
  orgId: string
  /** Whose it is: 1 the company's, 11 a labour contractor's, 12 to 14 another contractor's. */
  ownership: number
}
export interface Tool extends Json {
  id: string
  categoryId: string
  stationId: string
  /** What somebody did to it; otherwise its state follows from its dates. */
  given?: number
  isPeriod: number
  lastExpTime?: string
  expPeriod?: number
  produceDate: string
  shelfLife: number
}
export interface TestOrder extends Json {
  id: string
  expOrder: string
  expStatus: number
  finishDate?: string
  stationId: string
  toolIds: string[]
  /** How each of them stands, where that is not as the order does. */
  marks?: Record<string, TestMark>
}
export interface Patrol extends Json {
  id: string
  inspectNum: string
  inspectStatus: number
  stationId: string
  expOrder?: string
  rows: { id: string; applianceId: string; status?: number; reason?: string }[]
}
interface Stock {
  stations: Station[]
  tools: Tool[]
  orders: TestOrder[]
  patrols: Patrol[]
}

// --- organisations as these servers know them --------------------------------------------------------------------

export const unitId = ({ id }: Organisation): string => `W${id}`
export const unitPath = ({ pathName }: Organisation): string => `/${pathName}`
export const unitOf = (world: World, id: unknown): Organisation | undefined =>
  world.organisations.find(each => unitId(each) === id)
/** The person's id on these servers, by which alone the second of them knows anybody. */
export const toolUserId = ({ account }: Person): string => `G-${account}`
/** People of contractors see what the department sees that they work for. */
export const homeOf = (world: World, person: Person): Organisation =>
  person.organisation ??
  world.organisations.find(({ pathName }) => pathName.endsWith('云溪供电公司/配电运检部'))!

// --- the stock ---------------------------------------------------------------------------------------------------

const month = (date: string, months: number) => {
  const moved = new Date(`${date}T00:00:00`)
  moved.setMonth(moved.getMonth() + months)
  return formatDate(moved)
}
const dayOf = (now: number, days: number) => formatDate(addDays(new Date(now), days))
const daysSince = (now: number, date: string) =>
  Math.floor((now - new Date(`${date}T00:00:00`).getTime()) / 86_400_000)

/** Days since the last test of a store's tools: most are in time, some are due, some are late. */
const ages = [20, 60, 340, 120, 90, 372, 30, 160, 150, 10]

function makeStock(world: World, size: number): Stock {
  const now = world.since
  const find = (end: string) => world.organisations.find(({ pathName }) => pathName.endsWith(end))!
  const owners: [string, number, number?][] = [
    ['云溪供电公司/配电运检部/配电一班', 12],
    ['云溪供电公司/配电运检部/配电二班', 12],
    ['云溪供电公司/配电运检部/带电作业班', 8],
    ['云溪供电公司/输电运检部/云溪线路班', 2],
    ['青岚供电公司/配电运检部/配电一班', 2],
    ['临江供电公司/配电运检部/配电一班', 2],
    ['云溪供电公司/配电运检部', 1, 1],
    ['青岚供电公司/配电运检部', 1, 1],
  ]
  const stations = owners
    .flatMap(([end, count, type]) => Array.from({ length: count }, (_, at) => ({ end, at, type })))
    .map(({ end, at, type = at % 5 ? 4 : 0 }, index): Station => {
      const owner = find(end)
      const ownership = at % 6 === 4 ? 11 : at % 6 === 5 ? 12 : 1
      return {
        id: String(5001 + index),
        code: `KF${String(index + 1).padStart(4, '0')}`,
        name:
          type === 1
            ? `${owner.pathName.split('/').at(-2)!.slice(0, 2)}试验库房`
            : `${owner.name}${at + 1}号库房`,
        type,
        professional: end.includes('输电') ? 1 : 3,
        orgId: unitId(owner),
        ownership,
        principalName: ['周明远', '何平', '孙宁'][index % 3],
        inspectionTime: `${dayOf(now, -3 - (index % 40))} 09:30:00`,
      }
    })
  const orders: TestOrder[] = []
  const tools = Array.from({ length: size + toolTypes.length - usual + vests - 1 }, (_, at): Tool => {
    // Twenty for the first store; the others share the rest.
    const place = at < 20 ? 0 : 1 + (at % (stations.length - 1))
    const station = stations[place]!
    const type = toolTypes[at < size ? at % usual : Math.min(usual + at - size, toolTypes.length - 1)]!
    const spec = type.specs[at % type.specs.length]!
    const number = String(at + 1)
    const tested = dayOf(now, -ages[place % ages.length]!)
    const produceDate = month(dayOf(now, -(at % 27)), -1 - ((at * 7) % (type.life + 1)))
    const tags = at % 4 === 0 ? 2 : at % 4 === 1 ? 1 : 0
    return {
      id: `013${number.padStart(12, '0')}`,
      // Tags are of two lengths.
      code: `E2003412${number.padStart(at % 5 === 3 ? 12 : 14, '0')}`,
      virtualId: at % 9 === 0 ? `XN${number}` : '',
      ulvoGroup: Array.from({ length: tags }, (_, tag) => `${tag}A${number.padStart(8, '0')}`).join(),
      categoryId: type.id,
      specId: spec.id,
      stationId: station.id,
      serialNum: `#${(at % 40) + 1}`,
      pairCount: type.name.includes('手套') || type.name.includes('靴') ? 2 : 1,
      voltage: type.voltage,
      given:
        ({ 7: 2, 13: 3, 23: 5, 31: 10, 37: 13 } as Record<number, number>)[at % 41] ??
        // A team has its grounding wires out.
        (station.name.startsWith('配电二班') && type.name === '携带型短路接地线' ? 2 : undefined),
      isPeriod: type.period ? 0 : 1,
      lastExpTime: type.period ? tested : undefined,
      expPeriod: type.period,
      produceDate,
      shelfLife: type.life,
      // Some records were never completed.
      manufacturerId: at % 29 === 25 ? undefined : makers[at % makers.length]!.id,
      archivesTime: formatDate(addDays(new Date(`${produceDate}T00:00:00`), 7)),
      userAccount: at % 24 === 12 ? 'worker1' : '',
      operating: `使用前检查${type.name}外观完好、在试验有效期内；使用后擦净放回原位。`,
      descStand: '外观无破损、无变形，标签清晰，部件齐全。',
    }
  })
  for (const [place, station] of stations.entries()) {
    const toolIds = tools.filter(tool => tool.stationId === station.id && tool.expPeriod).map(({ id }) => id)
    for (const year of [0, 1]) {
      const days = ages[place % ages.length]! + year * 365
      orders.push({
        id: String(9001 + orders.length),
        expOrder: `SY${dayOf(now, -days).replaceAll('-', '')}${station.id}`,
        expStatus: 9,
        applyDate: `${dayOf(now, -days - 9)} 08:40:00`,
        finishDate: dayOf(now, -days),
        stationId: station.id,
        toolIds,
        ...testCentres[0],
      })
    }
  }
  // One store is being looked through, another has been.
  const patrols = [1, 2].map((place): Patrol => {
    const station = stations[place]!
    const inspectNum = `XS${dayOf(now, -place).replaceAll('-', '')}001`
    const isDone = place === 2
    return {
      id: String(7000 + place),
      inspectNum,
      inspectStatus: place,
      stationId: station.id,
      applyDate: `${dayOf(now, -place)} 08:40:00`,
      inspectDate: isDone ? `${dayOf(now, -place)} 10:05:00` : undefined,
      inspectByName: station.principalName as string,
      rows: tools
        .filter(({ stationId }) => stationId === station.id)
        .map(({ id }, at) => ({
          id: `${inspectNum}-${id}`,
          applianceId: id,
          status: isDone || at < 3 ? 0 : undefined,
        })),
    }
  })
  orders.push(...begunTests(tools, testCentres[0]!, now))
  return { stations, tools, orders, patrols }
}

/** Orders that bring tools of their own: the stock has these before anybody counts it. */
const brought: ((world: World) => unknown)[] = []
export const bringsTools = (orders: (world: World) => unknown): unknown => brought.push(orders)

export function stockOf(world: World): Stock {
  const isNew = !world.parts.has('tools')
  const stock = world.part('tools', () => makeStock(world, switches.tools || 300))
  if (isNew) for (const orders of brought) orders(world)
  return stock
}

// --- what both servers tell ----------------------------------------------------------------------------------------

/** How a tool stands today. */
export function stateOf(tool: Tool, now: number): { newStatus: number; chaoQiDays?: number; dates: Json } {
  // Who edits a tool may leave its dates empty.
  const expiryTime = tool.produceDate ? month(tool.produceDate, tool.shelfLife) : undefined
  const nextExpTime = tool.lastExpTime ? month(tool.lastExpTime, tool.expPeriod ?? 0) : undefined
  const dates = { expiryTime, nextExpTime }
  if (tool.given) return { newStatus: tool.given, chaoQiDays: tool.given === 10 ? 3 : undefined, dates }
  const [expired, late] = [expiryTime, nextExpTime].map(date => daysSince(now, date ?? '9999-12-31'))
  if (expired! > 0) return { newStatus: 8, chaoQiDays: expired, dates }
  if (late! > 0) return { newStatus: 6, chaoQiDays: late, dates }
  if (expired! > -30) return { newStatus: 7, dates }
  return { newStatus: late! > -30 ? 4 : 1, dates }
}

/** A tool that is new in the ledger. */
export function addTool(world: World, about: Partial<Tool>, now: number): Tool {
  const { tools } = stockOf(world)
  const type = toolTypes.find(({ id }) => id === about.categoryId)
  const today = formatDate(new Date(now))
  const tool = {
    given: 13,
    ...about,
    id: `013${String(tools.length + 1).padStart(12, '0')}`,
    isPeriod: type?.period ? 0 : 1,
    expPeriod: type?.period,
    shelfLife: type?.life ?? 0,
    produceDate: about.produceDate || today,
    archivesTime: today,
  } as Tool
  tools.push(tool)
  return tool
}

/** Without those on their way between two stores. */
export const storedTools = (world: World): Tool[] => stockOf(world).tools.filter(({ stationId }) => stationId)

export const stationOf = (world: World, id: unknown): Station | undefined =>
  stockOf(world).stations.find(station => station.id === String(id))

export function toolRecord(world: World, tool: Tool, now: number): Json {
  const type = toolTypes.find(({ id }) => id === tool.categoryId)
  const station = stationOf(world, tool.stationId)
  const owner = unitOf(world, station?.orgId)
  const { dates, ...state } = stateOf(tool, now)
  return {
    ...tool,
    ...state,
    ...dates,
    given: undefined,
    categoryName: type?.name,
    specName: type?.specs.find(({ id }) => id === tool.specId)?.spec,
    stationName: station?.name,
    orgName: owner?.name,
    orgPath: owner && unitPath(owner),
    manufacturerName: makers.find(({ id }) => id === tool.manufacturerId)?.name,
  }
}

type Query = Record<string, string | undefined>
const among = (list: string | undefined, value: unknown) => !list || list.split(',').includes(String(value))

/** The stores of a unit and of those below it. */
export function stationsIn(world: World, query: Query): Station[] {
  const { orgId, orgPath, stationIds, stationTypes, anqijuType, professional, name = '' } = query
  const unit = orgId ? unitOf(world, orgId) : undefined
  if (orgId && !unit) return []
  const above = orgPath || (unit && unitPath(unit)) || ''
  // 2 stands for labour contractors where statistics ask.
  const ownerships = anqijuType === '2' ? '11' : anqijuType === '0' ? '' : anqijuType
  return stockOf(world).stations.filter(station => {
    const owner = unitOf(world, station.orgId)!
    return (
      `${unitPath(owner)}/`.startsWith(above ? `${above}/` : '') &&
      among(stationIds, station.id) &&
      among(stationTypes, station.type) &&
      among(ownerships, station.ownership) &&
      among(professional === '0' ? '' : professional, station.professional) &&
      `${station.name} ${station.code as string}`.includes(name)
    )
  })
}

/** A store is looked through each month. */
export const isPatrolled = ({ inspectionTime }: Station, now: number): boolean =>
  String(inspectionTime) >= formatDate(new Date(now), 'yyyy-MM')

/** What every count counts, and every list lists. */
export function toolsIn(world: World, query: Query, now: number): Tool[] {
  const places = new Set(stationsIn(world, { ...query, name: '' }).map(({ id }) => id))
  return stockOf(world).tools.filter(
    tool =>
      places.has(tool.stationId) &&
      (!query.id || tool.id.includes(query.id)) &&
      among(query.categoryIds, tool.categoryId) &&
      among(query.specIds, tool.specId) &&
      among(query.voltages, tool.voltage) &&
      (query.isComplete !== '2' || !tool.manufacturerId) &&
      (!query.statuss || among(query.statuss, stateOf(tool, now).newStatus)),
  )
}

/** The company of a person, or the province: whose figures the first line of a table tells. */
export const companyOf = (world: World, person: Person): Organisation => {
  const own = homeOf(world, person)
  return (
    world.organisations.findLast(
      ({ id, classification }) => classification === 'UNIT' && own.path.split('/').includes(id),
    ) ?? own
  )
}

/** The rows of a table of organisations: the asked one, or the person's own, first as a whole, then what lies below. */
export function unitRows(
  world: World,
  person: Person,
  orgId: string | undefined,
  figures: (query: Query, unit?: Organisation) => Json,
  /** A unit's own stores stand below it, too. Some tables call each whole 全部. */
  { stores = false, wholeName = '' } = {},
): Json[] {
  const top = orgId ? unitOf(world, orgId) : companyOf(world, person)
  if (!top) return []
  const unitsBelow = (unit: Organisation) =>
    world.organisations.filter(({ parentId }) => parentId === unit.id)
  const storesOf = (unit: Organisation) =>
    stores ? stockOf(world).stations.filter(station => station.orgId === unitId(unit)) : []
  return [
    ...[top, ...unitsBelow(top)].map((unit, at) => ({
      orgId: unitId(unit),
      orgName: at || orgId ? (!at && wholeName) || unit.name : '全部',
      orgPath: unitPath(unit),
      subNum: unitsBelow(unit).length + storesOf(unit).length,
      ...figures({ orgId: unitId(unit) }, unit),
    })),
    ...storesOf(top).map(({ id, name }, at, all) => ({
      orgId: id,
      // One can be called like its team.
      orgName: strict && at && at === all.length - 1 ? top.name : name,
      subNum: 0,
      ...figures({ stationIds: id }),
    })),
  ]
}

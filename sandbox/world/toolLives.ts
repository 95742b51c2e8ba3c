import type { World } from '.'
import type { Json } from '../server/routes'
import {
  makers,
  stateOf,
  stationOf,
  stockOf,
  storedTools,
  toolTypes,
  unitId,
  unitOf,
  type Tool,
} from './toolStock'
import { scrappedOf, watchedState, watchedStates } from './watchedTools'

// What the tool server tells a province: where each tool is, and what has become of it.

const day = 86_400_000
const numberOf = ({ id }: Tool) => Number(id.slice(-6))

/** Every company of a city has the counties' work done by itself: it stands for its only county. */
export const countyId = (cityId: string): string => `X${cityId}`

export function placeOf(world: World, tool: Tool) {
  const owner = unitOf(world, stationOf(world, tool.stationId)?.orgId)!
  const [, city, department, group] = owner.path
    .split('/')
    .map(id => world.organisations.find(each => each.id === id)!)
  const ids = [city && unitId(city), department && unitId(department), group && unitId(group)]
  return { city: city?.name, department: department?.name, group: group?.name, ids }
}

/** Conditions of every table; "" stands for all. */
export interface Asked {
  cityOrgId?: string
  countyOrgId?: string
  countyOrg?: string
  countyDeptId?: string
  countyDept?: string
  /** An id, or a name. */
  groupInId?: string
  facilityTypeId?: string
  facilitySpecId?: string
  supplierId?: string
  scrapReason?: string
  FCSTATUS?: string
}
const fits = (asked: string | undefined, ...values: unknown[]) => !asked || values.includes(asked)

export function isAsked(world: World, tool: Tool, asked: Asked, now: number): boolean {
  const { city, department, group, ids } = placeOf(world, tool)
  return (
    fits(asked.cityOrgId, ids[0]) &&
    fits(asked.countyOrgId, countyId(ids[0]!)) &&
    fits(asked.countyOrg, city) &&
    fits(asked.countyDeptId, ids[1]) &&
    fits(asked.countyDept, department) &&
    fits(asked.groupInId, ids[2], group) &&
    fits(asked.facilityTypeId, tool.categoryId) &&
    fits(asked.facilitySpecId, tool.specId) &&
    fits(asked.supplierId, tool.manufacturerId) &&
    fits(asked.scrapReason, tool.reason) &&
    fits(asked.FCSTATUS, watchedStates[watchedState(world, tool, now)])
  )
}

/** Of the scrapped ones some were at work, others had just been delivered. */
export const scrappedWhile = (world: World, phase: 'used' | 'new'): Tool[] =>
  scrappedOf(world).filter((_, at) => (at % 3 === 2) === (phase === 'new'))

export function namesOf(tool: Tool) {
  const type = toolTypes.find(({ id }) => id === tool.categoryId)!
  return {
    type: type.name,
    spec: type.specs.find(({ id }) => id === tool.specId)?.spec,
    maker: makers.find(({ id }) => id === tool.manufacturerId)?.name,
  }
}

/** A row of the lists of tools. */
export function listedTool(world: World, tool: Tool, now: number): Json {
  const { city, department, group } = placeOf(world, tool)
  const { type, spec, maker } = namesOf(tool)
  const { nextExpTime } = stateOf(tool, now).dates
  return {
    fcType: type,
    fcSpec: spec,
    suName: maker,
    countyOrg: city,
    countyDept: department,
    groupIn: group,
    serialNum: tool.serialNum,
    lastTime: tool.lastExpTime && `${tool.lastExpTime} 08:00:00`,
    nextTime: nextExpTime && `${nextExpTime as string} 08:00:00`,
    statusName: watchedStates[watchedState(world, tool, now)],
  }
}

// --- what happens to tools -----------------------------------------------------------------------------------------

export const faultKinds = ['未按期巡视', '离库未登记', '标签损坏']
interface Event {
  tool: Tool
  at: number
  kind: string
  text: string
}
/** One every few hours, most of them in the first city. */
const eventsOf = (
  world: World,
  hours: number,
  told: (at: number) => Pick<Event, 'kind' | 'text'>,
): Event[] => {
  const tools = storedTools(world)
  return Array.from({ length: 60 }, (_, at) => ({
    tool: tools[(at * 5) % tools.length]!,
    at: world.since - at * hours * 3_600_000,
    ...told(at),
  }))
}
export const faultsOf = (world: World): Event[] =>
  eventsOf(world, 9, at => {
    const kind = faultKinds[at % faultKinds.length]!
    return { kind, text: `系统发现器具${kind}，请班组核实` }
  })
export const movesOf = (world: World): Event[] =>
  eventsOf(world, 5, at => (at % 2 ? { kind: '出库', text: '领用出库' } : { kind: '入库', text: '归还入库' }))

/** The last of the days on which something is done every so many days. */
const daysOf = (world: World, tool: Tool, count: number, every: number) =>
  Array.from({ length: count }, (_, at) => world.since - (at * every + (numberOf(tool) % every)) * day)

export const usesOf = (world: World, tool: Tool): Json[] =>
  daysOf(world, tool, 23, 11).map((time, at) => ({
    useDate: time,
    outTime: time,
    inTime: at ? time + 8 * 3_600_000 : undefined,
    useName: ['林小川', '何平', '孙宁'][at % 3],
    workOrder: `GZ${String(2400 - at).padStart(6, '0')}`,
    useDesc: at % 2 ? '配电线路检修' : undefined,
  }))

/** All tools of a group come to it together. The last ones wait to be taken over. */
interface Allotment extends Json {
  groupIn?: string
  allocateUser: string
  allocateDate: number
}
export const allotmentsOf = (world: World, tool: Tool): Allotment[] =>
  [3, 400].map((days, at) => ({
    groupIn: placeOf(world, tool).group,
    allocateUser: ['程审之', '顾长河'][at]!,
    allocateDate: world.since - days * day,
    happenTime: world.since - days * day,
    sureUser: at ? '何平' : undefined,
    sureDate: at ? world.since - (days - 1) * day : undefined,
  }))

export const patrolsOf = (world: World, tool: Tool): Json[] =>
  daysOf(world, tool, 4, 90).map((time, at) => ({
    time,
    checkUser: '陈立',
    checkResult: at === 2 ? '异常' : '正常',
  }))

/** The report of the oldest one is lost. */
export const testsOf = (world: World, tool: Tool): Json[] =>
  stockOf(world)
    .orders.filter(({ toolIds, expStatus }) => expStatus === 9 && toolIds.includes(tool.id))
    .map((order, at, all) => ({
      submitTime: order.applyDate,
      experimentTime: order.finishDate,
      experimentMan: '郑试验',
      experimentStatus: '合格',
      speechId: `R${order.id}${at === all.length - 1 && at ? 0 : 1}`,
    }))

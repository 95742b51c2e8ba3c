import type { World } from '.'
import { toGcj02, wgs84 } from '../../src/common/util/geography'
import type { Json } from '../server/routes'
import { fieldworkOf } from './fieldwork'
import { ticketsOf, type Ticket } from './tickets'
import { stateOf, stockOf, toolTypes, type Tool } from './toolStock'

// Tools that left their stores, and what they were taken for. A tool that is out is "at work" in the stock.

interface Kind {
  categoryId: string
  specId: string
}
interface Line extends Partial<Kind> {
  id: string
  toolId?: string
  /** 1 out, 2 back */
  workStatus?: number
  startTime?: number
  reason?: string
  /** How the tool stood before. */
  given?: number
}
export interface Issue {
  /** Of a collect order, a ticket or a day's plan. */
  number: string
  kind: 'collect' | 'ticket' | 'plan'
  orgId: string
  applyTime: number
  chargePersonName: string
  lines: Line[]
  /** As the phone told it when tools last came back. */
  returnedAt?: string
}
/** How far the work of a ticket is, and which kinds of tools it needs. */
export interface ToolTicket {
  number: string
  orgId: string
  /** 2 not started, 0 under way, 1 finished */
  taskStatus: number
  kinds: (Kind & Json & { aCount: number | string })[]
}
interface Issues {
  issues: Issue[]
  tickets: ToolTicket[]
  /** What groups say they need, by the group. */
  chosen: Record<string, Json[]>
  /** Of a store: "longitude,latitude" as chosen on a map, and how near one has to be. */
  places: Record<
    string,
    { location?: string; range?: number; locationByName?: string; locationTime?: number }
  >
}

/** Each group has a tool that is at work on an order, another one on a ticket, and an order that is finished. */
function firstOrders(world: World): Issue[] {
  const { stations, tools } = stockOf(world)
  const groups = [...new Set(stations.filter(({ type }) => type !== 1).map(({ orgId }) => orgId))]
  const tickets = ticketsOf(world)
  return groups.flatMap((orgId, group) => {
    const own = tools.filter(tool => stations.find(({ id }) => id === tool.stationId)?.orgId === orgId)
    const [first, ...others] = own.filter(({ given }) => given === 2)
    const ticket = tickets.findIndex(each => orgOf(world, each) === orgId)
    const issue = (number: string, kind: Issue['kind'], taken: (Tool | undefined)[], workStatus: number) => {
      const days = workStatus === 1 ? 2 : 7
      const time = world.since - days * 86_400_000
      const lines = taken.flatMap(tool =>
        tool ? [{ ...newLine(tool.id), workStatus, startTime: time }] : [],
      )
      return { number, kind, orgId, applyTime: time, chargePersonName: '陈立', lines }
    }
    return [
      issue(`LY${group * 2 + 1}`, 'collect', [first], 1),
      issue(`LY${group * 2 + 2}`, 'collect', own.filter(({ given }) => !given).slice(0, 3), 2),
      ...(ticket < 0 ? [] : [issue(tickets[ticket]!.ticketNo, 'ticket', others, 1)]),
    ]
  })
}
const orgOf = (world: World, ticket: Ticket) => {
  const plan = fieldworkOf(world).plans.find(({ directorId }) => directorId === ticket.directorId)
  return `W${plan?.groupId as string}`
}

export const issuesOf = (world: World): Issues =>
  world.part('toolIssues', () => {
    const issues = firstOrders(world).filter(({ lines }) => lines.length)
    return {
      issues,
      chosen: {},
      tickets: ticketsOf(world).map((ticket, at) => ({
        number: ticket.ticketNo,
        orgId: orgOf(world, ticket),
        taskStatus: issues.some(({ number }) => number === ticket.ticketNo) ? 0 : at % 4 === 3 ? 1 : 2,
        kinds: [],
      })),
      places: Object.fromEntries(
        stockOf(world).stations.map(({ id }, at) => {
          const [longitude, latitude] = toGcj02(wgs84(112.1 + at * 0.01, 28.2 + at * 0.01))
          // Nobody has been to the third one.
          return [
            id,
            at === 2 ? {} : { location: `${longitude.toFixed(6)},${latitude.toFixed(6)}`, range: 100 },
          ]
        }),
      ),
    }
  })

let lines = 0
export function newLine(toolId?: string): Line {
  return { id: `L${++lines}`, toolId }
}

export function takeOut(tool: Tool, line: Line, now: number): void {
  Object.assign(line, { toolId: tool.id, workStatus: 1, startTime: now, given: tool.given })
  tool.given = 2
}
export function bringBack(tool: Tool, line: Line): void {
  line.workStatus = 2
  tool.given = line.given
}

/** What a day's plan needs. The helmet is chosen already. */
const needed = ['安全帽', '绝缘手套', '验电器', '接地线', '接地线']
export function planIssue(world: World, planId: string): Issue | undefined {
  const { issues } = issuesOf(world)
  const day = fieldworkOf(world).days.find(({ id }) => id === planId)
  const known = issues.find(({ number }) => number === planId)
  if (known || !day) return known
  const { stations, tools } = stockOf(world)
  const orgId = `W${day.groupId as string}`
  const issue: Issue = {
    number: planId,
    kind: 'plan',
    orgId,
    applyTime: world.since,
    chargePersonName: String(day.directorName),
    lines: needed.map((name, at) => {
      const type = toolTypes.find(each => each.name.endsWith(name))!
      const own = tools.find(
        tool =>
          tool.categoryId === type.id &&
          stateOf(tool, world.since).newStatus === 1 &&
          stations.some(({ id, orgId: owner }) => id === tool.stationId && owner === orgId),
      )
      const kind = { categoryId: type.id, specId: String(own?.specId ?? type.specs[0]!.id) }
      return { ...newLine(at ? undefined : own?.id), ...kind }
    }),
  }
  issues.push(issue)
  return issue
}

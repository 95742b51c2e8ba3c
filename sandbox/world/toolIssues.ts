import type { World } from '.'
import { toGcj02, wgs84 } from '../../src/common/util/geography'
import { stockOf, type Tool } from './toolStock'

// Tools that left their stores, and what they were taken for. A tool that is out is "at work" in the stock.

export interface Line {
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
interface Issues {
  issues: Issue[]
  /** Of a store: "longitude,latitude" as chosen on a map, and how near one has to be. */
  places: Record<string, { location?: string; range?: number }>
}

/** Each group has its tools that are at work on one order, and another order that is finished. */
function firstOrders(world: World): Issue[] {
  const { stations, tools } = stockOf(world)
  const groups = [...new Set(stations.filter(({ type }) => type !== 1).map(({ orgId }) => orgId))]
  return groups.flatMap((orgId, group) => {
    const own = tools.filter(tool => stations.find(({ id }) => id === tool.stationId)?.orgId === orgId)
    return [own.filter(({ given }) => given === 2), own.filter(({ given }) => !given).slice(0, 3)].map(
      (taken, isOver): Issue => ({
        number: `LY${group * 2 + isOver + 1}`,
        kind: 'collect',
        orgId,
        applyTime: world.since - (2 + 5 * isOver) * 86_400_000,
        chargePersonName: '陈立',
        lines: taken.map(({ id }) => ({
          ...newLine(id),
          workStatus: 1 + isOver,
          startTime: world.since - (2 + 5 * isOver) * 86_400_000,
        })),
      }),
    )
  })
}

export const issuesOf = (world: World): Issues =>
  world.part('toolIssues', () => ({
    issues: firstOrders(world).filter(({ lines }) => lines.length),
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
  }))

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

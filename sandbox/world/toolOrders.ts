import type { World } from '.'
import { moment, no, numbered } from '../server/toolService'
import type { Call, Json } from '../server/routes'
import {
  homeOf,
  stateOf,
  stationOf,
  stockOf,
  toolRecord,
  unitId,
  unitOf,
  unitPath,
  type Tool,
} from './toolStock'

/** Tools that a team takes out of a store for a job. */
export interface Requisition extends Json {
  id: string
  collectNumber: string
  /** 0 they are gathered, 1 they are out, 2 they are back. */
  collectStatus: number
  stationId: string
  workTicket?: string
  lines: { id: string; applianceId: string; collectStatus: number }[]
}

/** Tools that are at work were taken by somebody. */
export const requisitionsOf = (world: World): Requisition[] =>
  world.part('requisitions', () =>
    stockOf(world).stations.flatMap((station, at): Requisition[] => {
      const out = stockOf(world).tools.filter(tool => tool.given === 2 && tool.stationId === station.id)
      const owner = unitOf(world, station.orgId)!
      const taken = world.since - (at + 1) * 7_200_000
      const order = {
        id: String(7901 + at),
        collectNumber: `LY${station.id}`,
        collectStatus: 1,
        stationId: station.id,
        stationName: station.name,
        orgId: station.orgId,
        orgPath: unitPath(owner),
        applyByName: String(station.principalName),
        applyTime: moment(taken),
        startTime: moment(taken),
        planEndTime: moment(taken + 28_800_000),
        workContent: '东线 23 号杆消缺',
        lines: out.map(({ id }) => ({ id: `${station.id}-${id}`, applianceId: id, collectStatus: 0 })),
      }
      return out.length ? [order] : []
    }),
  )

export function newRequisition({ world, person, now }: Call, about: Json): Requisition {
  const station = stationOf(world, about.stationId) ?? no('库房不存在')
  const all = requisitionsOf(world)
  const home = homeOf(world, person)
  const order: Requisition = {
    ...about,
    id: String(8001 + all.length),
    collectNumber: numbered(now, 'LY', all.length),
    collectStatus: 0,
    stationId: station.id,
    stationName: station.name,
    orgId: unitId(home),
    orgPath: unitPath(home),
    applyByName: person.name,
    applyTime: moment(now),
    lines: [],
  }
  all.unshift(order)
  return order
}

const names: Record<number, string> = {
  2: '作业中',
  3: '试验中',
  5: '巡视异常',
  6: '超期未送检',
  10: '报废中',
  13: '新品',
}

/** A tool joins an order while it is gathered, if it may be used and nobody else has it. */
export function gather({ world, now }: Call, order: Requisition, tool: Tool): void {
  const { newStatus } = stateOf(tool, now)
  const holder = requisitionsOf(world).find(({ lines }) =>
    lines.some(line => line.applianceId === tool.id && !line.collectStatus),
  )
  if (order.collectStatus) no('该领用单已出库')
  if (holder) no(holder === order ? '该器具已在领用单中' : `该器具已在领用单${holder.collectNumber}中`)
  if (tool.stationId !== order.stationId) no(`该器具不属于${String(order.stationName)}`)
  if (![1, 4].includes(newStatus)) no(`该器具${names[newStatus] ?? '已过期'}，不能领用`)
  order.lines.unshift({ id: `${order.id}-${tool.id}`, applianceId: tool.id, collectStatus: 0 })
}

export const lineRecord = (world: World, applianceId: string, now: number): Json => {
  const tool = stockOf(world).tools.find(({ id }) => id === applianceId)!
  const { categoryName, specName, serialNum, stationName } = toolRecord(world, tool, now)
  return { applianceId, categoryName, specName, serialNum, stationName }
}

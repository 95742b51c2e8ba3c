import type { World } from '.'
import { formatDate } from '../../src/common/public/dates'
import {
  addTool,
  homeOf,
  stationOf,
  stockOf,
  testCentres,
  unitId,
  type Station,
  type Tool,
} from './toolStock'

// What teams need: spares of a test centre, or new tools.

export interface NeedLine {
  needDetailId: string
  categoryId: string
  specId?: string
  voltage?: string
  /** Where new tools go. */
  stationId?: string
  needNum: number
  applianceUser?: string
  manufacturerId?: string
}
/** A tool that came for a line. */
export interface NeedTool {
  applianceId: string
  needDetailId: string
  /** 0 waits for the team, 1 is on its way, 2 is in the store. */
  allocateStatus: number
  createTime: string
  inStationTime?: string
}
export interface Need {
  id: string
  needOrder: string
  /** 0 spares, 1 new tools. */
  mainNeedType: number
  needStatus: number
  applyDate: string
  needNote?: string
  stationId?: string
  expCenterId?: string
  orgId: string
  /** The account of who asks. */
  applicant: string
  reviewByName?: string
  review2ByName?: string
  lines: NeedLine[]
  tools: NeedTool[]
}

/** The store in which a centre keeps its spares. */
const spareStore = (world: World, centreId: unknown): Station | undefined => {
  const name = testCentres.find(({ expCenterId }) => expCenterId === centreId)?.expCenterName ?? '-'
  return stockOf(world).stations.find(each => each.type === 1 && each.name.startsWith(name.slice(0, 2)))
}
export const sparesOf = (
  world: World,
  centreId: unknown,
  like: { categoryId?: string; specId?: string } = {},
): Tool[] => {
  const store = spareStore(world, centreId)
  const { categoryId, specId } = like
  return stockOf(world).tools.filter(
    tool =>
      store &&
      tool.stationId === store.id &&
      tool.given === 13 &&
      (!categoryId || tool.categoryId === categoryId) &&
      (!specId || tool.specId === specId),
  )
}

/** Tools leave the centre's store; the last line gets so many less than it asked for. */
export function handOut(world: World, need: Need, lacks: number, now: number): void {
  const createTime = formatDate(new Date(now), 'yyyy-MM-dd HH:mm:ss')
  for (const line of need.lines) {
    const count = line.needNum - (line === need.lines.at(-1) ? lacks : 0)
    for (const tool of sparesOf(world, need.expCenterId, line).slice(0, Math.max(0, count))) {
      tool.stationId = ''
      const { needDetailId } = line
      need.tools.push({ applianceId: tool.id, needDetailId, allocateStatus: 1, createTime })
    }
  }
  need.needStatus = 6
}
export function takeIn(world: World, need: Need, tool: NeedTool, now: number): void {
  Object.assign(tool, { allocateStatus: 2, inStationTime: formatDate(new Date(now), 'yyyy-MM-dd HH:mm:ss') })
  const found = stockOf(world).tools.find(({ id }) => id === tool.applianceId)!
  Object.assign(found, { stationId: need.stationId, given: undefined })
}
/** Tools that were bought for a line. */
export function receive(world: World, need: Need, line: NeedLine, about: Partial<Tool>, now: number): void {
  const { categoryId, voltage, stationId = '', needDetailId } = line
  const tool = addTool(world, { ...about, categoryId, voltage, stationId }, now)
  const createTime = formatDate(new Date(now), 'yyyy-MM-dd HH:mm:ss')
  need.tools.push({ applianceId: tool.id, needDetailId, allocateStatus: 2, createTime })
}

const [helmet, rod] = [
  { categoryId: '101', specId: '1011' },
  { categoryId: '109', specId: '1091' },
]

function makeNeeds(world: World): Need[] {
  const now = world.since
  const store = spareStore(world, 'S1')!
  const tested = { lastExpTime: formatDate(new Date(now)), manufacturerId: 'M1', pairCount: 1 }
  for (const kind of [helmet, helmet, helmet, helmet, helmet, helmet, rod, rod, rod])
    addTool(world, { ...kind, ...tested, stationId: store.id, serialNum: '#1' }, now)
  const team = homeOf(
    world,
    world.people.find(({ account }) => account === 'director')!,
  )
  const need = (at: number, mainNeedType: number, needStatus: number, lines: Partial<NeedLine>[]): Need => ({
    id: String(7700 + at),
    needOrder: `XQ000${at}`,
    mainNeedType,
    needStatus,
    applyDate: formatDate(new Date(now - at * 86_400_000), 'yyyy-MM-dd 09:10:00'),
    needNote: ['', '新车随车器具', '更换旧安全帽', '', '补充绝缘棒', '新人入职'][at],
    orgId: unitId(team),
    applicant: at % 2 ? 'director' : 'member',
    lines: lines.map((line, index) => ({
      needDetailId: `${7700 + at}-${index + 1}`,
      needNum: 1,
      categoryId: '',
      ...line,
    })),
    tools: [],
    ...(mainNeedType === 0 && { stationId: '5001', expCenterId: 'S1' }),
  })
  const bought = { categoryId: '109', voltage: '10kV', stationId: '5001' }
  const needs = [
    need(1, 0, 0, [helmet]),
    need(2, 0, 1, [{ ...helmet, needNum: 2 }, rod]),
    need(3, 0, 4, [{ ...helmet, needNum: 2 }, rod]),
    need(4, 1, 3, [{ ...bought, needNum: 3 }]),
    need(5, 1, 2, [{ ...bought, needNum: 2 }]),
    need(6, 1, 1, [bought]),
  ]
  handOut(world, needs[2]!, 0, now)
  receive(world, needs[3]!, needs[3]!.lines[0]!, { specId: '1091', ...tested }, now)
  return needs
}
/** The newest first. */
export const needsOf = (world: World): Need[] => world.part('needs', () => makeNeeds(world))

export const storeOfLine = (world: World, need: Need, line: NeedLine): Station | undefined =>
  stationOf(world, line.stationId ?? need.stationId)

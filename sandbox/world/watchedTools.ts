import type { World } from '.'
import { settings } from '../../src/settings'
import type { Json } from '../server/routes'
import {
  stateOf,
  stationOf,
  stockOf,
  storedTools,
  toolTypes,
  unitOf,
  unitPath,
  type Station,
  type Tool,
} from './toolStock'
import { markOf } from './toolTests'

// What the tool server counts and lists. It sees the same stock as the other service, with states of its own.

export const watchedStates: Readonly<Record<string, string>> = {
  0: '可使用',
  1: '使用中',
  2: '巡视异常',
  3: '超期未检',
  4: '待试验',
  5: '试验中',
  6: '待配发',
  7: '已配发',
  8: '待报废',
  9: '已返厂',
  10: '报废出库',
  11: '新品待分拣',
  12: '即将到期',
}
/** By the codes of the other service. */
const codes: Readonly<Record<number, string>> = {
  ...{ 1: '0', 2: '1', 3: '5', 4: '12', 5: '2', 6: '3', 7: '8' },
  ...{ 8: '8', 9: '10', 10: '8', 11: '9', 13: '11' },
}
export function watchedState(world: World, tool: Tool, now: number): string {
  const order = stockOf(world).orders.find(
    ({ expStatus, toolIds }) => expStatus < 9 && toolIds.includes(tool.id),
  )
  const step = order && markOf(order, tool.id).expStatus
  if (step && step < 3) return '4'
  if (step && step > 5 && step < 9) return '6'
  return codes[stateOf(tool, now).newStatus] ?? '0'
}

/** Only this server still knows what was scrapped. */
export const scrapReasons = ['超过使用年限', '外观破损', '试验不合格', '涮电']
export const scrappedOf = (world: World): Tool[] =>
  world.part('scrappedTools', () =>
    stockOf(world)
      .tools.filter((_, at) => at % 7 === 3)
      .map((tool, at) => ({
        ...tool,
        id: `0139${String(at + 1).padStart(11, '0')}`,
        code: `E2009${String(at + 1).padStart(17, '0')}`,
        given: 9,
        // Nobody wrote down why the first one was scrapped.
        reason: at ? scrapReasons[(at % 7) % scrapReasons.length] : undefined,
      })),
  )

/** The classes of kinds, and which kinds belong to them. */
export const toolClasses = [
  { id: settings.toolClasses.protecting, name: '个体防护装备', kinds: [2, 4] },
  { id: settings.toolClasses.insulating, name: '绝缘安全工器具', kinds: [1] },
  { id: settings.toolClasses.climbing, name: '登高工器具', kinds: [3] },
]
export const typesOf = (classId: string | undefined) => {
  const kinds = toolClasses.find(({ id }) => id === classId)?.kinds
  return toolTypes.filter(({ kind }) => kinds?.includes(kind))
}

/** Whether a store lies there. A path that ends in "局本部" means what a unit holds itself, not the units below it. */
export function liesIn(world: World, { orgId }: Station, path: string): boolean {
  const owner = unitPath(unitOf(world, orgId)!)
  const unit = path.replace(/\/局本部$/, '')
  return unit === path ? `${owner}/`.startsWith(`${path}/`) : owner === unit
}

/** Conditions of figures and lists alike, as they come in a request. */
export interface Watched {
  path?: string
  /** The unit again. */
  objId?: string
  status?: string
  /** A kind or a whole class of them. */
  categoryId?: string
  specId?: string
  manufacturerId?: string
  reason?: string
  /** 6 sees what was scrapped, too; 7, 8 and 9 those whose test fell due in a month: tested, not tested, all. */
  searchType?: string
  /** A month without its year. */
  nextExpTimeFormat?: string
}

/** Whether the tool was tested in that month of this year, or should have been by its end. */
function isDue(tool: Tool, { searchType, nextExpTimeFormat: month }: Watched, now: number): boolean {
  const asked = `${new Date(now).getFullYear()}-${month}`
  const tested = !!tool.lastExpTime?.startsWith(asked)
  const next = stateOf(tool, now).dates.nextExpTime as string | undefined
  const missed = !tested && !!next && next <= `${asked}-31`
  return searchType === '7' ? tested : searchType === '8' ? missed : tested || missed
}

/** What every figure counts, and every list lists. */
export function watchedTools(world: World, asked: Watched, now: number): Tool[] {
  const { path = '', objId, status, categoryId, specId, manufacturerId, reason, searchType = '' } = asked
  const unit = objId ? unitOf(world, objId) : undefined
  const kinds = typesOf(categoryId).map(({ id }) => id)
  const all = [...storedTools(world), ...(searchType === '6' ? scrappedOf(world) : [])]
  return all.filter(tool => {
    const station = stationOf(world, tool.stationId)!
    return (
      liesIn(world, station, path) &&
      (!unit || liesIn(world, station, unitPath(unit))) &&
      (!status || watchedState(world, tool, now) === status) &&
      (!categoryId || tool.categoryId === categoryId || kinds.includes(tool.categoryId)) &&
      (!specId || tool.specId === specId) &&
      (!manufacturerId || tool.manufacturerId === manufacturerId) &&
      (!reason || tool.reason === reason) &&
      (!['7', '8', '9'].includes(searchType) || isDue(tool, asked, now))
    )
  })
}

/** Whether a store was looked through in a month, written "2026-05", or at all in a year. */
export function wasPatrolled({ id }: Json, period: string): boolean {
  const [, month] = period.split('-').map(Number)
  return Number(id) % 4 !== 0 && (!month || (Number(id) + month) % 5 !== 0)
}

/*
 * Lists figures as tiles and turns them into cells of a grid. `cellsOf` looks up each key through
 * `known`, so a cell shows a dash until the block has data, and 0 where the data lack the key.
 */
import type { Sums } from '@/common/records'
import type { CountCell } from '@/components/card/CountGrid.vue'
import { known, type Kept } from './useKept'

type Tile = [label: string, key: string, report: string, tone?: 'bad']
/** What is not as it should be, and the page that tells whose it is. */
export const exceptions: Tile[] = [
  ['超期未送检', 'exceedUnCheckCount', '3-1', 'bad'],
  ['过期未报废', 'dueScrapCount', '3-2', 'bad'],
  ['超期未归还', 'dueBackCount', '3-3', 'bad'],
  ['本月待巡视', 'dueXunshiCount', '3-4'],
  ['即将到期', 'toExp', '3-5'],
  ['即将过期', 'toDue', '3-6'],
]
export const waitingOrders: Tile[] = [
  ['待出库送检单', 'toOutStation', '3-7'],
  ['待入库送检单', 'toInStation', '3-8'],
]
export const cellsOf = (tiles: Tile[], block: Kept<Sums>): CountCell[] =>
  tiles.map(([label, key, , tone]) => ({ label, value: known(block, key), tone }))

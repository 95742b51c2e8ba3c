import type { World } from '.'
import { formatDate } from '../../src/common/public/dates'
import { stockOf } from './toolStock'

// Patrols of stores on the tool server, one for each store and quarter.

export interface StorePatrol {
  inspectNum: string
  stationId: string
  orgId: string
  /** Bad tools can be looked at again once they are back from their test. */
  state: 'waiting' | 'bad' | 'finished'
  inspectBy?: string
  inspectDate?: number
  results: { toolId: string; status: 0 | 1; reason?: string }[]
}

export const storePatrolsOf = (world: World): StorePatrol[] =>
  world.part('storePatrols', () => {
    const { stations, tools } = stockOf(world)
    const day = formatDate(new Date(world.since), 'yyyyMMdd')
    return stations
      .filter(({ type }) => type !== 1)
      .map(({ id, orgId }, at): StorePatrol => {
        const isOver = at % 4 === 3
        return {
          inspectNum: `XJ${day}${String(at + 1).padStart(3, '0')}`,
          stationId: id,
          orgId,
          state: isOver ? 'finished' : 'waiting',
          ...(isOver && {
            inspectBy: '陈立',
            inspectDate: world.since - (at + 1) * 86_400_000,
            results: [],
          }),
          results: isOver
            ? tools.filter(tool => tool.stationId === id).map(tool => ({ toolId: tool.id, status: 0 }))
            : [],
        }
      })
  })

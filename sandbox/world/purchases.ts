import type { World } from '.'
import type { Json } from '../server/routes'
import { formatDate } from '../../src/common/public/dates'
import { stockOf, testCentres, toolTypes, unitOf, unitPath } from './toolStock'

/** Tools that were bought for a team, and how many of them have a record by now. */
export interface Purchase extends Json {
  ebeln: string
  /** The team's place among the organisations. */
  path: string
  buyNum: number
  harvestNum: number
  lines: Json[]
}

/** Two orders for each team with stores. */
export const purchasesOf = (world: World): Purchase[] =>
  world.part('purchases', () =>
    [...new Set(stockOf(world).stations.flatMap(({ type, orgId }) => (type === 1 ? [] : [orgId])))]
      .flatMap(orgId => [orgId, orgId])
      .map((orgId, at): Purchase => {
        const path = unitPath(unitOf(world, orgId)!)
        const [company, department, team] = path.split('/').slice(-3)
        const ebeln = String(4500000001 + at)
        // The second one has more lines than a page.
        const kinds = at === 1 ? Array.from({ length: 30 }, (_, nth) => nth % 12) : [at % 12, (at + 5) % 12]
        const lines = kinds.map((type, nth) => ({
          ebeln,
          txz01: `${toolTypes[type]!.name} ${toolTypes[type]!.specs[0]!.spec}`,
          categoryName: toolTypes[type]!.name,
          matnr: String(500100 + type),
          menge: 4 + nth * 2 + at,
          afnam: '许采宁',
        }))
        const buyNum = lines.reduce((sum, { menge }) => sum + menge, 0)
        const harvestNum = at % 2 ? buyNum : buyNum - 3
        return {
          ebeln,
          path,
          orgId: department,
          orgIdSub: team,
          name1: company,
          afnam: '许采宁',
          backNum: 0,
          buyNum,
          harvestNum,
          unBuildNum: buyNum - harvestNum,
          aedat: formatDate(new Date(world.since - (at + 4) * 86_400_000)),
          expCenterId: at % 3 ? testCentres[0]!.expCenterId : undefined,
          buyerStatus: harvestNum < buyNum ? 1 : 2,
          lines,
        }
      }),
  )

/*
 * Lists purchase orders and their lines for the caller's company, and adds up per unit how much of
 * what was bought has arrived. Both lists share one filter, so the same question gives matching
 * orders and lines.
 */
import type { Call } from '../server/routes'
import { paged, wmq } from '../server/toolService'
import { purchasesOf, type Purchase } from '../world/purchases'
import { companyOf, unitPath, unitRows } from '../world/toolStock'

// What was bought by the company's ERP system. It knows units by their names.

const found = ({ world, person, query }: Call): Purchase[] => {
  const { ebeln = '', orgId, orgIdSub, unBuild } = query
  const own = unitPath(companyOf(world, person))
  // Units are compared with whole segments of the path, so a name that is only part of another
  // does not match.
  return purchasesOf(world).filter(
    order =>
      order.path.startsWith(own) &&
      order.ebeln.includes(ebeln) &&
      [orgId, orgIdSub].every(name => !name || order.path.split('/').includes(name)) &&
      (!unBuild || order.harvestNum < order.buyNum),
  )
}
wmq('GET', 'erp/intoErpEkko/list', call =>
  paged(
    found(call).map(order => ({ ...order, path: undefined, lines: undefined })),
    call.query,
  ),
)
wmq('GET', 'erp/intoErpEkpoDetail/list', call =>
  paged(
    found(call).flatMap(({ lines }) => lines),
    call.query,
  ),
)

const filed = ({ world, person, query }: Call) =>
  unitRows(world, person, query.orgId, (_, unit) => {
    // The closing slash on both sides keeps a unit `a/1` from taking the orders of `a/10`, while
    // its own orders still count.
    const orders = purchasesOf(world).filter(({ path }) => `${path}/`.startsWith(`${unitPath(unit!)}/`))
    const sum = (key: 'buyNum' | 'harvestNum') => orders.reduce((all, order) => all + order[key], 0)
    // With 8 bought and 6 received, 2 are open and the rate is 75.0%; with nothing bought there is
    // no rate.
    const [haveNum, haveOkNum] = [sum('buyNum'), sum('harvestNum')]
    return {
      buyOrderNum: orders.length,
      haveNum,
      haveOkNum,
      haveUnOkNum: haveNum - haveOkNum,
      completeRate: haveNum ? `${((haveOkNum / haveNum) * 100).toFixed(1)}%` : undefined,
    }
  })
wmq('GET', 'app/appliance/data/bookBuildTotal', filed)
wmq('GET', 'app/appliance/data/bookBuildTotalSub', filed)

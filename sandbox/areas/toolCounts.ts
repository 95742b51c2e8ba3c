/*
 * Counts stores, test centres and contractors' tools. The figures for the home page cover the
 * person's company, while the other two routes let unitRows call back once per row and measure the
 * lists for that row's unit.
 */
import { wmq } from '../server/toolService'
import { companyOf, stationsIn, toolsIn, unitId, unitRows } from '../world/toolStock'
import { centresIn } from './toolChoices'

wmq('GET', 'app/applianceStat/statAppliHomeExpCenterAndStationCountData', ({ world, person }) => {
  const orgId = unitId(companyOf(world, person))
  return { stationNum: stationsIn(world, { orgId }).length, expCenterNum: centresIn(world, orgId).length }
})
wmq('GET', 'app/applianceStat/statStationCountSubDataForDw', ({ world, person, query }) =>
  unitRows(world, person, query.orgId, unit => {
    // Without an argument the type stays undefined, which gives the total.
    const count = (anqijuType?: string) => stationsIn(world, { ...unit, anqijuType }).length
    return {
      stationTotalNum: count(),
      stationMainNum: count('1'),
      stationSubcontractNum: count('11'),
      stationOutNum: count('11'),
      stationApprovalNum: count('12,13,14'),
    }
  }),
)
/** Tools of contractors' teams by state; those without a code are still looked at. */
const outside = { yesUse: '1', baoshen: '13', toExp: '4', unExp: '6', toOverdue: '7', overdue: '8' }
// The names in outside become the fields of a row, and their codes the states counted. The first
// row is then renamed to 全部, so it has to remain the one for the whole.
wmq('GET', 'stat/wfb/applianceStatus', ({ world, person, query, now }) =>
  unitRows(world, person, query.orgId, unit =>
    Object.fromEntries(
      Object.entries(outside).map(([name, statuss]) => [
        name,
        toolsIn(world, { ...unit, statuss, anqijuType: '12,13,14' }, now).length,
      ]),
    ),
  ).map((row, at) => (at ? row : { ...row, orgName: '全部' })),
)

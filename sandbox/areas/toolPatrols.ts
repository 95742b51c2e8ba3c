/*
 * Runs patrols, in which the tools of one station are looked at row by row.
 * createStationInspection takes a snapshot of the station's tools as rows, updateToAppliance
 * writes a finding on a row and moves the patrol to inspectStatus 1, and confirm closes it at 2. A
 * finding of status 1 also sets given on the shared tool. toExperiment gathers those findings into
 * one test order, added to the stock's orders.
 */
import type { Call, Json } from '../server/routes'
import { moment, no, numbered, paged, toolOf, wmq } from '../server/toolService'
import { stationOf, stationsIn, stockOf, testCentres, toolRecord, type Patrol } from '../world/toolStock'

const patrolOf = ({ world }: Call, { inspectNum, id }: Json): Patrol =>
  stockOf(world).patrols.find(each => each.inspectNum === inspectNum || each.id === id) ?? no('巡视单不存在')
const bad = ({ rows }: Patrol) => rows.filter(({ status }) => status === 1)
/**
 * The rows give way to two counts. bad wants a whole patrol, so one is put together again for it.
 */
const patrolRecord = ({ world }: Call, { rows, ...patrol }: Patrol): Json => ({
  ...patrol,
  stationName: stationOf(world, patrol.stationId)?.name,
  applianceNum: rows.length,
  badNum: bad({ ...patrol, rows } as Patrol).length,
})

wmq('GET', 'inspection/page', call => {
  const { statuss = '', startTime, endTime, orgId, orgPath, stationIds, ...query } = call.query
  const places = stationsIn(call.world, { orgId, orgPath, stationIds }).map(({ id }) => id)
  const found = stockOf(call.world).patrols.filter(
    ({ inspectStatus, stationId, applyDate }) =>
      (!statuss || statuss.split(',').includes(String(inspectStatus))) &&
      places.includes(stationId) &&
      (!startTime || String(applyDate) >= startTime) &&
      (!endTime || String(applyDate) <= `${endTime} 24`),
  )
  return paged(
    found.map(patrol => patrolRecord(call, patrol)),
    query,
  )
})
wmq('POST', 'inspection/createStationInspection', call => {
  const { patrols, tools } = stockOf(call.world)
  const station = stationOf(call.world, call.body.stationId) ?? no('库房不存在')
  const inspectNum = numbered(call.now, 'XS', patrols.length)
  // A row has no status until somebody looks at the tool, and confirm relies on that. Tools that
  // reach the station later are not in the patrol.
  const rows = tools
    .filter(({ stationId }) => stationId === station.id)
    .map(({ id }) => ({ id: `${inspectNum}-${id}`, applianceId: id }))
  if (!rows.length) no('该库房没有器具')
  // The id follows from the length before the insertion: with three patrols present it is 7004.
  // The newest goes first, so patrols[0] below is the one just made.
  patrols.unshift({
    id: String(7001 + patrols.length),
    inspectNum,
    inspectStatus: 0,
    stationId: station.id,
    applyDate: moment(call.now),
    inspectByName: call.person.name,
    rows,
  })
  return patrolRecord(call, patrols[0]!)
})
wmq('GET', 'inspection/getInspection', call => patrolRecord(call, patrolOf(call, call.query)))
wmq('GET', 'inspection/pageToAppliance', call => {
  const { applianceId, status, ...query } = call.query
  const patrol = patrolOf(call, query)
  // The status arrives as text, so '0' does filter. A row not yet looked at has no status and
  // fails it.
  const found = patrol.rows.filter(
    row => (!applianceId || row.applianceId === applianceId) && (!status || row.status === Number(status)),
  )
  return paged(
    found.map(row => {
      const tool = toolRecord(call.world, toolOf(call, row.applianceId), call.now)
      const { categoryName, serialNum, specName, descStand, newStatus } = tool
      return {
        ...row,
        ...{ inspectNum: patrol.inspectNum, categoryName, serialNum, specName, descStand },
        applianceNewStatus: newStatus,
      }
    }),
    query,
  )
})
wmq('POST', 'inspection/updateToAppliance', call => {
  const { id, status, reason } = call.body
  // The id in this body names a row, so the patrol has to be found by inspectNum.
  const patrol = patrolOf(call, call.body)
  if (patrol.inspectStatus === 2) no('该巡视单已完成')
  const row = patrol.rows.find(each => each.id === id) ?? no('此器具不在当前巡检范围内')
  const tool = toolOf(call, row.applianceId)
  Object.assign(row, { status: Number(status), reason })
  // A good finding takes back nothing but 5; a tool out on a requisition keeps its 2.
  if (row.status === 1) tool.given = 5
  else if (tool.given === 5) tool.given = undefined
  patrol.inspectStatus = 1
})
wmq('POST', 'inspection/toExperiment', call => {
  const patrol = patrolOf(call, call.body)
  const centre =
    testCentres.find(({ expCenterId }) => expCenterId === call.body.expCenterId) ?? no('试验中心不存在')
  const toolIds = bad(patrol).map(({ applianceId }) => applianceId)
  if (!toolIds.length) no('没有异常器具')
  // expOrder on the patrol records that its bad tools were sent, so a repeated call adds no second
  // order.
  if (patrol.expOrder) no('异常器具已送检')
  const { orders } = stockOf(call.world)
  patrol.expOrder = numbered(call.now, 'SJ', orders.length)
  orders.push({
    ...centre,
    id: String(9001 + orders.length),
    expOrder: patrol.expOrder,
    expType: 0,
    expStatus: 1,
    applyDate: moment(call.now),
    applyByName: call.person.name,
    stationId: patrol.stationId,
    toolIds,
  })
})
wmq('POST', 'inspection/confirm', call => {
  const patrol = patrolOf(call, call.body)
  if (patrol.inspectStatus === 2) no('该巡视单已完成')
  // One row with a finding is enough to close the patrol.
  if (patrol.rows.every(({ status }) => status === undefined)) no('还没有巡视任何器具')
  Object.assign(patrol, { inspectStatus: 2, inspectDate: moment(call.now) })
  // If the station is not found, the time lands on a throwaway object and the patrol still closes.
  Object.assign(stationOf(call.world, patrol.stationId) ?? {}, { inspectionTime: moment(call.now) })
})

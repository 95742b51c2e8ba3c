/*
 * Takes a test order from its start to the return of its tools. startExp opens it at status 1,
 * scans put tools on it, expOutConfirm moves it to 2, the sandbox route tests it and sets 8, and
 * the last tool taken in sets 9. Each step checks the status the one before it left, so they work
 * only in this order. Orders live in the world's stock, and the state and result of each tool sit
 * in the order's marks, read through markOf.
 */
import { openRoute, type Call, type Json } from '../server/routes'
import { moment, no, numbered, paged, toolOf, wmq } from '../server/toolService'
import { lineRecord, requisitionsOf } from '../world/toolOrders'
import {
  homeOf,
  stateOf,
  stationOf,
  stockOf,
  testCentres,
  unitId,
  unitOf,
  unitPath,
  type TestOrder,
} from '../world/toolStock'
import { markOf, type TestMark } from '../world/toolTests'

// Orders for a test: the team sends tools, the centre tests them, the team takes them back.

/** Its number goes under the same name as its id. */
const orderOf = ({ world }: Call, { id, expOrder }: Json): TestOrder =>
  stockOf(world).orders.find(each => each.expOrder === expOrder || [id, expOrder].includes(each.id)) ??
  no('试验单不存在')
/**
 * The order's own unit wins; the unit of its station is used only when orgId is null or undefined.
 */
export const ownerOf = ({ world }: Call, { orgId, stationId }: TestOrder) =>
  unitOf(world, orgId ?? stationOf(world, stationId)?.orgId)
const marksOf = (order: TestOrder) => order.toolIds.map(id => markOf(order, id))

/**
 * Tool ids and marks are blanked and two counts stand in for them. goodNum counts only a result of
 * exactly 0, so a tool without a result is not good yet. The expType of 1 is just a default, which
 * the order's own value replaces.
 */
const orderRecord = (call: Call, order: TestOrder): Json => {
  const owner = ownerOf(call, order)
  return {
    expType: 1,
    ...order,
    ...{ toolIds: undefined, marks: undefined },
    ...(owner && { orgId: unitId(owner), orgName: owner.name, orgPath: unitPath(owner) }),
    applianceNum: order.toolIds.length,
    goodNum: marksOf(order).filter(({ result }) => result === 0).length,
  }
}
/**
 * The route's own rule comes in as isMeant and gets the order with its owner's path. Each other
 * filter falls away when its parameter is empty, and orgPath goes before orgId.
 */
const ordersPage = (call: Call, isMeant: (order: TestOrder, path: string) => unknown) => {
  const { expStatuss, orgId, orgPath, startTime, endTime, ...page } = call.query
  const unit = orgId ? unitOf(call.world, orgId) : undefined
  const above = orgPath || (unit && unitPath(unit)) || ''
  const found = stockOf(call.world).orders.filter(order => {
    const owner = ownerOf(call, order)
    const path = owner ? unitPath(owner) : ''
    // Times are compared as text. The " 24" behind endTime takes in the whole last day, because an
    // hour such as " 23" sorts before it.
    return (
      isMeant(order, path) &&
      path.startsWith(above) &&
      (!expStatuss || expStatuss.split(',').includes(String(order.expStatus))) &&
      (!startTime || String(order.applyDate) >= startTime) &&
      (!endTime || String(order.applyDate) <= `${endTime} 24`)
    )
  })
  // Newest first. The filter made a new array, so sorting in place leaves the stock's own order
  // alone.
  found.sort((a, b) => String(b.applyDate).localeCompare(String(a.applyDate)))
  return paged(
    found.map(order => orderRecord(call, order)),
    page,
  )
}
wmq('GET', 'experimentmain/page', call => {
  const own = unitPath(homeOf(call.world, call.person))
  return ordersPage(call, (_, path) => path.startsWith(own))
})
/** A centre belongs to the department that owns its store. */
wmq('GET', 'experimentmain/expCenterPage', call => {
  const home = unitId(homeOf(call.world, call.person))
  const store = stockOf(call.world).stations.find(({ type, orgId }) => type === 1 && orgId === home)
  // With no store of type 1 in the caller's unit the page is empty. Otherwise the first two
  // characters of the centre's and the store's names must agree.
  return ordersPage(
    call,
    ({ expCenterName }) => store && String(expCenterName).slice(0, 2) === store.name.slice(0, 2),
  )
})
wmq('POST', 'experimentmain/startExp', call => {
  const centre =
    testCentres.find(({ expCenterId }) => expCenterId === call.body.expCenterId) ?? no('试验中心不存在')
  const { orders } = stockOf(call.world)
  // The station stays empty here, and scanOut fills it from the first tool that joins.
  const order: TestOrder = {
    ...centre,
    id: String(9001 + orders.length),
    expOrder: numbered(call.now, 'SJ', orders.length),
    expType: 0,
    expStatus: 1,
    applyDate: moment(call.now),
    applyByName: call.person.name,
    orgId: unitId(homeOf(call.world, call.person)),
    stationId: '',
    toolIds: [],
  }
  orders.push(order)
  return orderRecord(call, order)
})
wmq('POST', 'experimentmain/delete', call => {
  const { orders } = stockOf(call.world)
  for (const id of call.body as unknown as string[]) {
    const order = orderOf(call, { id })
    // A refusal throws, so the removal below runs only for an order without tools.
    if (order.toolIds.length) no('试验单中还有器具')
    orders.splice(orders.indexOf(order), 1)
  }
})
wmq('GET', 'experimentmain/getExperiment', call => orderRecord(call, orderOf(call, call.query)))
wmq('GET', 'experimentmain/countStatusNumByExpOrder', call => ({
  status2Num: marksOf(orderOf(call, call.query)).filter(({ expStatus }) => expStatus === 2).length,
}))
wmq('GET', 'experimentmain/stationListByExpOrder', call => {
  const ids = new Set(orderOf(call, call.query).toolIds.map(id => toolOf(call, id).stationId))
  return [...ids].map(stationId => ({ stationId, stationName: stationOf(call.world, stationId)?.name }))
})
wmq('GET', 'experimentmain/pageToAppliance', call => {
  const order = orderOf(call, { expOrder: call.query.expOrder })
  const { stationId } = call.query
  const ids = order.toolIds.filter(id => !stationId || toolOf(call, id).stationId === stationId)
  // The row id joins order and tool, and deleteExpAppliance splits it again. The mark is spread
  // last, so its status and result win over fields of the same name in the line.
  return paged(
    ids.map(id => ({
      id: `${order.id}-${id}`,
      ...lineRecord(call.world, id, call.now),
      ...markOf(order, id),
    })),
    call.query,
  )
})

/**
 * Builds a new marks object instead of changing the old one, which expOut relies on for its way
 * back. Fields not given in `as` keep their value, so a later status does not wipe the test
 * result.
 */
const mark = (order: TestOrder, id: string, as: TestMark) =>
  (order.marks = { ...order.marks, [id]: { ...markOf(order, id), ...as } })

/** Scans a tool out; one that is not on the order yet joins it. */
function scanOut(call: Call, order: TestOrder, id: string): void {
  const tool = toolOf(call, id)
  const { orders } = stockOf(call.world)
  // A tool already on the order only changes its status; the tests for joining below do not apply
  // to it.
  if (order.toolIds.includes(id)) {
    if (markOf(order, id).expStatus === 2) no('该器具已扫码出库')
    return void mark(order, id, { expStatus: 2 })
  }
  const owner = unitOf(call.world, stationOf(call.world, tool.stationId)?.orgId)
  const team = ownerOf(call, order)
  // The team's path must be the start of the owner's, so tools of the team itself and of units
  // below it may join.
  if (!owner || !team || !unitPath(owner).startsWith(unitPath(team))) no('该器具不属于申请班组')
  // An order holds its tools until it reaches 9. This order cannot turn up here, since its own
  // tools were dealt with above.
  const other = orders.find(({ expStatus, toolIds }) => expStatus < 9 && toolIds.includes(id))
  if (other) no(`该器具已在试验单${other.expOrder}中`)
  // A requisition line holds the tool as long as its collectStatus is unset or 0.
  const isTaken = requisitionsOf(call.world).some(({ lines }) =>
    lines.some(({ applianceId, collectStatus }) => applianceId === id && !collectStatus),
  )
  if (isTaken) no('该器具已领用')
  if (!tool.expPeriod) no('该器具无需试验')
  if (![1, 4, 5, 6, 13].includes(stateOf(tool, call.now).newStatus)) no('该器具当前状态不能送检')
  order.toolIds = [id, ...order.toolIds]
  order.stationId ||= tool.stationId
  mark(order, id, { expStatus: 2 })
}
wmq('POST', 'experimentToAppliance/expOut', call => {
  const order = orderOf(call, call.body)
  if (order.expStatus !== 1) no('该试验单已出库')
  // Keeping the two references is enough for the way back, because scanOut assigns a new array and
  // a new marks object. Pushing into the old ones there would break it.
  const { toolIds, marks } = order
  try {
    for (const id of call.body.applianceIdList as string[]) scanOut(call, order, id)
  } catch (refusal) {
    // All of them or none.
    Object.assign(order, { toolIds, marks })
    throw refusal
  }
})
wmq('POST', 'experimentToAppliance/deleteExpAppliance', call => {
  // The id is that of a row from pageToAppliance: "9001-T5" gives order "9001" and tool "T5", so
  // neither id may hold a hyphen.
  const [orderId, toolId = ''] = String(call.body.id).split('-')
  const order = orderOf(call, { id: orderId })
  if (order.expStatus !== 1) no('该试验单已出库')
  if (!order.toolIds.includes(toolId)) no('该器具不在试验单中')
  order.toolIds = order.toolIds.filter(id => id !== toolId)
  delete order.marks?.[toolId]
})
wmq('POST', 'experimentmain/expOutConfirm', call => {
  const order = orderOf(call, call.body)
  if (order.expStatus !== 1) no('该试验单已出库')
  if (!order.toolIds.length) no('试验单中没有器具')
  // A tool can be on the order without having been scanned, so every mark must stand at 2 before
  // the order leaves.
  if (marksOf(order).some(({ expStatus }) => expStatus !== 2)) no('请扫描出库所有试验器具')
  order.expStatus = 2
  for (const id of order.toolIds) toolOf(call, id).given = 3
})

function takeIn(call: Call, order: TestOrder, id: string): void {
  const { result } = markOf(order, id)
  // The tool is marked before the test for completeness below, so the last one taken in closes the
  // order. A result of 0 or none counts as passed and renews lastExpTime; a failed tool keeps its
  // old date.
  mark(order, id, { expStatus: 9 })
  // What failed can only be scrapped.
  const passed = { given: undefined, lastExpTime: moment(call.now).slice(0, 10) }
  Object.assign(toolOf(call, id), result ? { given: 10 } : passed)
  if (marksOf(order).every(({ expStatus }) => expStatus === 9))
    Object.assign(order, { expStatus: 9, finishDate: moment(call.now) })
}
const returning = (call: Call): TestOrder => {
  const order = orderOf(call, call.body)
  if (order.expStatus === 9) no('该试验单已完成')
  if (order.expStatus !== 8) no('试验未完成，不能入库')
  return order
}
wmq('POST', 'experimentToAppliance/expIn', call => {
  const order = returning(call)
  for (const id of call.body.applianceIdList as string[]) {
    if (!order.toolIds.includes(id)) no('该器具不在试验单中')
    // This also refuses an id given twice, since takeIn has marked it 9 by then.
    if (markOf(order, id).expStatus === 9) no('该器具已入库')
    takeIn(call, order, id)
  }
})
wmq('POST', 'experimentToAppliance/expInAll', call => {
  const order = returning(call)
  // Tools that are back already are skipped, so this can finish what expIn began.
  for (const id of order.toolIds) if (markOf(order, id).expStatus !== 9) takeIn(call, order, id)
})

/** The centre's work, for which the app has no page: everything passes but those that fail. */
openRoute('POST', '/sandbox/tests', ({ world, body }) => {
  const { expOrder, fails = [] } = body as { expOrder: string; fails?: string[] }
  const order = stockOf(world).orders.find(each => each.expOrder === expOrder)
  // Only an order sent out but not yet tested goes on. An unknown one, or a second call for the
  // same order, reports 0.
  if (order?.expStatus !== 2) return { tested: 0 }
  order.expStatus = 8
  for (const id of order.toolIds) {
    // For tools A, B and C with fails ["B"], B gets result 1 and a reason, the other two get 0,
    // and the answer says 3 tested.
    const result = fails.includes(id) ? { result: 1, reason: '耐压试验击穿' } : { result: 0 }
    mark(order, id, { expStatus: 8, ...result })
  }
  return { tested: order.toolIds.length }
})

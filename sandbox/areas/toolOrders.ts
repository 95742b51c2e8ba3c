/*
 * Answers requests about requisitions, which live in the list that requisitionsOf gives for the
 * world. A requisition gathers lines while its collectStatus is 0, goes out at 1 through
 * collectConfirm, and is closed at 2 by backAll. While it is out, collectAndBackAppliance marks
 * its lines as back one at a time, and backAll refuses as long as a line is still out. The
 * handlers lean on no to end the call at a failed check.
 */
import type { Call, Json } from '../server/routes'
import { moment, no, ownUnit, paged, toolOf, wmq } from '../server/toolService'
import { gather, lineRecord, newRequisition, requisitionsOf, type Requisition } from '../world/toolOrders'
import { stationsIn, toolRecord, toolsIn } from '../world/toolStock'

// Requisitions: tools that leave a store for a job and come back to it.

const orderOf = ({ world }: Call, { collectNumber, id }: Json): Requisition =>
  requisitionsOf(world).find(each => each.collectNumber === collectNumber || each.id === id) ??
  no('领用单不存在')
const orderRecord = ({ lines, ...order }: Requisition): Json => ({ ...order, applianceNum: lines.length })

wmq('GET', 'collectNumberMain/page', call => {
  const { world } = call
  const { statuss, startTime, endTime, workTicket, orgId, orgPath, stationIds, ...page } = ownUnit(
    call,
    call.query,
  )
  const places = stationsIn(world, { orgId, orgPath, stationIds }).map(({ id }) => id)
  // Times are compared as text. The suffix 24 keeps the last day whole: "2024-05-01 23:59:59"
  // sorts before "2024-05-01 24". An empty status, ticket or time filter is skipped.
  const found = requisitionsOf(world).filter(
    order =>
      (!statuss || statuss.split(',').includes(String(order.collectStatus))) &&
      (!workTicket || order.workTicket === workTicket) &&
      places.includes(order.stationId) &&
      (!startTime || String(order.applyTime) >= startTime) &&
      (!endTime || String(order.applyTime) <= `${endTime} 24`),
  )
  return paged(found.map(orderRecord), page)
})
wmq('POST', 'collectNumberMain/createCollectNumber', call => {
  const { stationId, startTime, planEndTime, workContent, workTicket } = call.body
  return orderRecord(newRequisition(call, { stationId, startTime, planEndTime, workContent, workTicket }))
})
wmq('POST', 'collectNumberMain/delete', call => {
  const order = orderOf(call, { id: call.body.id })
  if (order.lines.length) no('领用单中还有器具')
  const all = requisitionsOf(call.world)
  all.splice(all.indexOf(order), 1)
})
wmq('GET', 'collectNumberMain/getById', call => orderRecord(orderOf(call, call.query)))
wmq('GET', 'collectNumberMain/pageToAppliance', call => {
  const { lines, collectNumber } = orderOf(call, call.query)
  // The line is spread after lineRecord, so its own fields win where both have a key.
  const records = lines.map(line => ({
    ...lineRecord(call.world, line.applianceId, call.now),
    ...line,
    collectNumber,
  }))
  return paged(records, call.query)
})

// The caller sends 0 to collect and 1 to bring back. Math.min folds the order states 0, 1, 2 into
// 0, 1, 1, so 0 sent for an order already at 1 is refused.
wmq('POST', 'collectNumberMain/collectAndBackAppliance', call => {
  const order = orderOf(call, call.body)
  const tool = toolOf(call, call.body.applianceId)
  // A colleague may have confirmed the order meanwhile.
  if (Number(call.body.collectStatus) !== Math.min(order.collectStatus, 1)) no('领用单状态已变化，请刷新')
  if (!order.collectStatus) return gather(call, order, tool)
  const line = order.lines.find(({ applianceId }) => applianceId === tool.id) ?? no('该器具不在领用单中')
  if (line.collectStatus) no('该器具已归还')
  line.collectStatus = 1
  tool.given = undefined
})
wmq('POST', 'collectNumberMain/collectAppliance', call => {
  const order = orderOf(call, { collectNumber: call.body.collectNumber })
  // Copies the array, so a refusal at the third tool also drops the two gathered before it.
  const before = [...order.lines]
  try {
    for (const id of call.body.applianceIdList as string[]) gather(call, order, toolOf(call, id))
  } catch (refusal) {
    // All of them or none.
    order.lines = before
    // Without this the caller would be told of success.
    throw refusal
  }
})
wmq('POST', 'collectNumberMain/deleteToAppliance', call => {
  const order = orderOf(call, { collectNumber: call.body.collectNumber })
  if (order.collectStatus) no('该领用单已出库')
  const at = order.lines.findIndex(({ id }) => id === call.body.id)
  // splice with -1 would take out the last line instead.
  if (at < 0) no('该器具不在领用单中')
  order.lines.splice(at, 1)
})
wmq('POST', 'collectNumberMain/collectConfirm', call => {
  const order = orderOf(call, call.body)
  if (order.collectStatus) no('该领用单已出库')
  if (!order.lines.length) no('领用器具数量为0不能出库')
  order.collectStatus = 1
  // The mark 2 stays on the tool until collectAndBackAppliance clears it.
  for (const { applianceId } of order.lines) toolOf(call, applianceId).given = 2
})
wmq('POST', 'collectNumberMain/backAll', call => {
  const order = orderOf(call, call.body)
  // States 0 and 2 both fail here, each with its own message.
  if (order.collectStatus !== 1) no(order.collectStatus ? '该领用单已归还' : '该领用单未出库')
  const out = order.lines.filter(({ collectStatus }) => !collectStatus).length
  if (out) no(`还有${out}件器具未归还`)
  Object.assign(order, { collectStatus: 2, backTime: moment(call.now) })
})

wmq('GET', 'appliance/simpleListByLike', ({ world, query, now }) => {
  const { keyword = '', stationId, statuses, categoryIds, ...rest } = query
  // The keyword is sought in the id and category name joined by a space, so the records have to be
  // built before filtering and paging.
  const found = toolsIn(world, { ...rest, stationIds: stationId, statuss: statuses, categoryIds }, now)
    .map(tool => toolRecord(world, tool, now))
    .filter(({ id, categoryName }) => `${String(id)} ${String(categoryName)}`.includes(keyword))
  return paged(found, rest)
})

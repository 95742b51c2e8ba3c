import type { Call, Json } from '../server/routes'
import { moment, no, paged, toolOf, wmq } from '../server/toolService'
import { ticketsOf, type Ticket } from '../world/tickets'
import { lineRecord, requisitionsOf } from '../world/toolOrders'
import { homeOf, toolUserId, unitPath } from '../world/toolStock'
import { toolTicketsOf, type ToolTicket } from '../world/ticketTools'

// What work tickets need, and where their grounding wires hang.

const ticketOf = ({ world }: Call, { workTicket }: Json): ToolTicket =>
  toolTicketsOf(world).find(each => each.workTicket === workTicket) ?? no('作业票不存在')
const ordersOf = ({ world }: Call, ticket: ToolTicket) =>
  requisitionsOf(world).filter(({ workTicket }) => workTicket === ticket.workTicket)

/** 0 asked for, 1 drawn, 2 installed, 3 dismantled, 4 all is back. */
function workStatus(call: Call, ticket: ToolTicket): number {
  const orders = ordersOf(call, ticket)
  if (orders.length && orders.every(({ collectStatus }) => collectStatus === 2)) return 4
  if (ticket.places.every(({ dismantleBy }) => dismantleBy)) return 3
  if (ticket.places.every(({ applianceId }) => applianceId)) return 2
  return orders.some(({ collectStatus }) => collectStatus) ? 1 : 0
}
const ticketRecord = (call: Call, ticket: ToolTicket): Json => ({
  ...ticket,
  ...{ places: undefined, needs: undefined, members: undefined },
  workStatus: workStatus(call, ticket),
})

wmq('GET', 'workTicket/page', call => {
  const { statuss, startTime, endTime, orgPath, ...query } = call.query
  const found = toolTicketsOf(call.world)
    .map(ticket => ticketRecord(call, ticket))
    .filter(
      ({ workStatus, functionDate }) =>
        (!statuss || statuss.split(',').includes(String(workStatus))) &&
        (!orgPath || unitPath(homeOf(call.world, call.person)).startsWith(orgPath)) &&
        (!startTime || String(functionDate) >= startTime) &&
        (!endTime || String(functionDate) <= `${endTime} 24`),
    )
  return paged(found, query)
})
wmq('GET', 'workTicket/getWorkTicket', call => ticketRecord(call, ticketOf(call, call.query)))

/** The tools of its orders, of one kind. */
const drawn = (call: Call, ticket: ToolTicket, categoryName: string) =>
  ordersOf(call, ticket)
    .filter(({ collectStatus }) => collectStatus)
    .flatMap(({ lines }) => lines)
    .filter(({ applianceId }) => lineRecord(call.world, applianceId, call.now).categoryName === categoryName)

wmq('GET', 'workTicket/pageApplianceRequest', call => {
  const ticket = ticketOf(call, call.query)
  return paged(
    ticket.needs.map(need => ({ ...need, collectNum: drawn(call, ticket, need.categoryName).length })),
    call.query,
  )
})
wmq('GET', 'workTicket/getWorkTicketForCollect', call => {
  const ticket = ticketOf(call, call.query)
  return ticket.needs.map(({ stationName, categoryName, voltage }) => {
    const lines = drawn(call, ticket, categoryName)
    const backNum = lines.filter(({ collectStatus }) => collectStatus).length
    return { stationName, categoryName, voltage, collectNum: lines.length, backNum }
  })
})

const placeRecord = (
  { world, now }: Call,
  ticket: ToolTicket,
  place: ToolTicket['places'][number],
): Json => ({
  ...(place.applianceId && lineRecord(world, place.applianceId, now)),
  ...place,
  workTicket: ticket.workTicket,
})
wmq('GET', 'workTicket/pagePlace', call => {
  const ticket = ticketOf(call, call.query)
  return paged(
    ticket.places.map(place => placeRecord(call, ticket, place)),
    call.query,
  )
})
wmq('GET', 'workTicket/getWorkTicketForPlace', call => {
  const { places } = ticketOf(call, call.query)
  return [
    {
      categoryName: '携带型短路接地线',
      voltage: '10kV',
      collectNum: places.length,
      bindNum: places.filter(({ applianceId }) => applianceId).length,
      unBindNum: places.filter(({ dismantleBy }) => dismantleBy).length,
    },
  ]
})

const personOf = ({ world }: Call, account: unknown) =>
  world.people.find(each => each.account === account) ?? no('未查到该账号')
const guardOf = ({ members }: ToolTicket) => members.find(({ userType }) => userType === 1)?.userRealname

wmq('POST', 'workTicket/bindPlace', call => {
  const { account, applianceId, noteNumber } = call.body
  const ticket = ticketOf(call, call.body)
  const place = ticket.places.find(each => each.noteNumber === noteNumber) ?? no('作业地点不存在')
  const look = { installTime: moment(call.now), installLookBy: guardOf(ticket) }
  if (account) {
    if (place.installBy) no('该地点已有装设人')
    return void Object.assign(place, { installBy: personOf(call, account).name }, look)
  }
  const { id } = toolOf(call, applianceId)
  if (place.applianceId) no('该地点已装设器具')
  const isDrawn = ordersOf(call, ticket).some(
    ({ collectStatus, lines }) =>
      collectStatus === 1 && lines.some(line => line.applianceId === id && !line.collectStatus),
  )
  if (!isDrawn) no('该器具不在本票已领用的器具中')
  if (ticket.places.some(each => each.applianceId === id && !each.dismantleBy)) no('该器具已装设在其他地点')
  Object.assign(place, { applianceId: id }, look)
})
wmq('POST', 'workTicket/unBindPlace', call => {
  const ticket = ticketOf(call, call.body)
  const place =
    ticket.places.find(each => each.applianceId === call.body.applianceId && !each.dismantleBy) ??
    no('该器具没有装设')
  const dismantleLookBy = guardOf(ticket)
  Object.assign(place, { dismantleBy: call.person.name, dismantleTime: moment(call.now), dismantleLookBy })
})

wmq('GET', 'workTicket/listWorkTicketMember', call =>
  ticketOf(call, call.query).members.map(({ id, orgName, userRealname, userType }) => ({
    ...{ id, orgName, userRealname, userType },
  })),
)
wmq('POST', 'workTicket/addWorkTicketMember', call => {
  if (!Array.isArray(call.body)) no('成员信息有误')
  return (call.body as unknown as Json[]).map(each => {
    const ticket = ticketOf(call, each)
    const who = each.userId
      ? call.world.people.find(person => toolUserId(person) === each.userId)
      : personOf(call, each.account)
    if (!who) no('未查到该用户')
    const userType = Number(each.userType)
    if (
      ticket.members.some(
        ({ userRealname, ...member }) => userRealname === who!.name && member.userType === userType,
      )
    )
      no('该成员已绑定')
    const member = {
      id: `C${call.now}`,
      orgName: homeOf(call.world, who!).name,
      userRealname: who!.name,
      userType,
    }
    if (userType === 2) ticket.chargePerson = who!.name
    ticket.members.push(member)
    return member
  })
})
wmq('POST', 'workTicket/removeWorkTicketMember', call => {
  for (const { members } of toolTicketsOf(call.world)) {
    const at = members.findIndex(({ id }) => id === call.body.id)
    if (at >= 0) return void members.splice(at, 1)
  }
  return no('成员不存在')
})

/** A ticket as the production system writes it. */
const produced = ({ world }: Call, ticket: Ticket): Json => ({
  ph: ticket.ticketNo,
  jhkgsj: ticket.beginTime,
  jhjssj: ticket.endTime,
  gznr: ticket.content,
  needList: toolTicketsOf(world).find(({ workTicket }) => workTicket === ticket.ticketNo)?.needs,
})
wmq('GET', 'quvnew/syncKrdGZPJL/getByPh', call => {
  const ticket = ticketsOf(call.world).find(({ ticketNo }) => ticketNo === call.query.ph)
  return ticket && produced(call, ticket)
})
wmq('GET', 'quvnew/syncKrdGZPJL/getListByPh', call =>
  ticketsOf(call.world)
    .filter(({ ticketNo }) => ticketNo.includes(call.query.ph ?? ''))
    .map(ticket => produced(call, ticket)),
)

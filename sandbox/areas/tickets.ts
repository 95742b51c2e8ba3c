import { refuse, route, type Call } from '../server/routes'
import { wholeOf } from '../world/fieldwork'
import { ticketsOf } from '../world/tickets'
import { fits } from './library'
import { pageOf } from './people'

const linksOf = ({ world, query }: Call) => {
  const whole = wholeOf(world, query.planId)
  return ticketsOf(world)
    .filter(ticket => ticket.planId === whole.id)
    .map(({ id, ticketNo }) => ({ ticketId: id, ticketNo }))
}
const ticketOf = ({ world, query }: Call) =>
  ticketsOf(world).find(ticket => ticket.id === query.ticketId) ?? refuse(404, '工作票不存在')

route('GET', '/quv-pla/plans/planId/tickets', linksOf)
route('GET', '/quv-sync/sync/planId/tickets', linksOf)
route('GET', '/quv-pla/tickets/ticketId', ticketOf)
route(
  'GET',
  '/quv-pla/tickets/ticketNo/_no',
  ({ world, query }) => ticketsOf(world).find(ticket => ticket.ticketNo === query.ticketNo) ?? {},
)
route('GET', '/quv-pla/ticket/_query', ({ world, query }) => {
  const { groupId, dataSources = '', beginTime = '', ticketStatus, ticketNo, dicrectorName } = query
  const unit = world.organisations.find(each => each.id === groupId)?.pathName ?? ''
  const found = ticketsOf(world).filter(
    ticket =>
      dataSources.split(',').includes(String(ticket.dataSource)) &&
      String(ticket.beginTime) >= beginTime &&
      (!ticketStatus || ticket.status === ticketStatus) &&
      fits(ticket, { ticketNo: ticketNo ?? '', directorName: dicrectorName ?? '' }, [
        'ticketNo',
        'directorName',
      ]) &&
      String(ticket.workUnitName).startsWith(unit),
  )
  return pageOf(found, query)
})
route('POST', '/quv-pla/tickets/_batch/_get', ({ world, body }) => {
  const ids = Object.values(body)
  return ticketsOf(world).filter(ticket => ids.includes(ticket.id))
})
route('POST', '/quv-pla/plans/planId/tickets', call => {
  const whole = wholeOf(call.world, call.query.planId)
  for (const ticketId of (call.body.ticketIds ?? []) as string[])
    ticketOf({ ...call, query: { ticketId } }).planId = whole.id
  return { success: true, message: '关联成功' }
})
route('POST', '/quv-pla/plans/planId/tickets/_bind', ({ world, query, body }) => {
  const whole = wholeOf(world, query.planId)
  for (const ticketNo of Object.values(body)) {
    const ticket = ticketsOf(world).find(each => each.ticketNo === ticketNo)
    if (!ticket) refuse(404, `工作票${String(ticketNo)}不存在`)
    ticket.planId = whole.id
  }
  return { success: true, message: '绑定成功' }
})
route('POST', '/quv-pla/plans/planId/tickets/ticketId', call => {
  ticketOf(call).planId = undefined
  return { success: true, message: '解绑成功' }
})

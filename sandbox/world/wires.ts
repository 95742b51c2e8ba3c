/*
 * Works out the grounding wires afresh on each call from requisitions, tool tickets and stock, and
 * stores nothing itself. Lines of requisitions with collectStatus 1 are joined to their tools,
 * narrowed to one type, then matched by applianceId with the places on tool tickets. Where neither
 * such a place nor a ticket of the requisition settles the state, the position in the list does,
 * so reordering requisitions changes what is shown.
 */
import type { World } from '.'
import type { Json } from '../server/routes'
import { ticketsOf } from './tickets'
import { toolTicketsOf } from './ticketTools'
import { requisitionsOf } from './toolOrders'
import { stockOf, toolTypes, type Station } from './toolStock'

export interface Wire extends Json {
  applianceId: string
  /** 1 is out, 2 hangs, 3 was taken down. */
  jdxStatus: number
  station: Station
  workTicket?: string
  place: string
}

const wireType = toolTypes.find(({ name }) => name === '携带型短路接地线')!.id

/** The grounding wires that are out. Those of requisitions without a ticket hang where others have put them. */
export function wiresOf(world: World): Wire[] {
  const { tools, stations } = stockOf(world)
  const number = ticketsOf(world).find(ticket => ticket.groundwireCount)?.ticketNo
  const drawn = requisitionsOf(world)
    .filter(({ collectStatus }) => collectStatus === 1)
    .flatMap(order =>
      order.lines
        .map(({ applianceId }) => tools.find(({ id }) => id === applianceId)!)
        .filter(({ categoryId }) => categoryId === wireType)
        .map(tool => ({ order, tool })),
    )
  return drawn.map(({ order, tool }, at): Wire => {
    const hung = toolTicketsOf(world)
      .flatMap(({ places }) => places)
      .find(({ applianceId }) => applianceId === tool.id)
    // A place on a tool ticket decides first, then a ticket of the requisition. Otherwise the
    // position spreads the states: at 4 gives 1 + 4 % 3 = 2, a hanging wire.
    const jdxStatus = hung ? (hung.dismantleBy ? 3 : 2) : order.workTicket ? 1 : 1 + (at % 3)
    const seeded = !hung && !order.workTicket
    return {
      applianceId: tool.id,
      jdxStatus,
      station: stations.find(({ id }) => id === order.stationId)!,
      collectNumber: order.collectNumber,
      workTicket: order.workTicket ?? (at % 4 === 3 ? undefined : number),
      place: String(hung?.workPlace ?? `10kV 东线 ${30 + (at % 2)} 号杆`),
      collectTime: order.applyTime,
      applyByName: order.applyByName,
      ...(jdxStatus > 1 && {
        installTime: seeded ? order.startTime : hung?.installTime,
        installBy: seeded ? '何平' : hung?.installBy,
      }),
      ...(jdxStatus > 2 && {
        dismantleTime: seeded ? order.planEndTime : hung?.dismantleTime,
        dismantleBy: seeded ? '孙宁' : hung?.dismantleBy,
      }),
    }
  })
}

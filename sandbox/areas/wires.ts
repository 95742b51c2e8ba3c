import type { Json } from '../server/routes'
import { no, paged, wmq } from '../server/toolService'
import { ticketsOf } from '../world/tickets'
import { companyOf, stationsIn, stockOf, toolRecord, toolsIn, unitId, unitRows } from '../world/toolStock'
import { wiresOf, type Wire } from '../world/wires'
import type { World } from '../world'

// Grounding wires that teams have taken out.

/** 4 means all of them. */
const inState = (wires: Wire[], type: number) =>
  wires.filter(({ jdxStatus }) => type === 4 || jdxStatus === type)
const wiresIn = (world: World, orgId: string | undefined) => {
  const places = stationsIn(world, { orgId }).map(({ id }) => id)
  return wiresOf(world).filter(({ station }) => places.includes(station.id))
}
const wireRecord = (world: World, now: number, { station: _, place: __, ...wire }: Wire): Json => {
  const tool = stockOf(world).tools.find(({ id }) => id === wire.applianceId)!
  const { categoryName, voltage, serialNum, stationName, orgPath } = toolRecord(world, tool, now)
  return { ...wire, categoryName, voltage, serialNum, stationName, orgPath }
}

wmq('GET', 'app/appliance/subData/applianceToJdxCountData', ({ world, person, query }) =>
  unitRows(world, person, query.orgId, ({ orgId }) => {
    const wires = wiresIn(world, orgId)
    const count = (type: number) => inState(wires, type).length
    return {
      yesCollectNum: count(4),
      unInstallNum: count(1),
      yesInstallNum: count(2),
      yesDismantleNum: count(3),
    }
  }),
)
wmq('GET', 'app/applianceStat/statStatus2', ({ world, person, now }) => {
  const orgId = unitId(companyOf(world, person))
  const cqNum = toolsIn(world, { orgId, statuss: '6,8' }, now).length
  return { yesCollectNum: wiresIn(world, orgId).length, cqNum }
})
wmq('GET', 'collectNumberMain/pageToApplianceByJdx', ({ world, person, query, now }) => {
  const wires = wiresIn(world, query.orgId || unitId(companyOf(world, person)))
  return paged(
    inState(wires, Number(query.type)).map(wire => wireRecord(world, now, wire)),
    query,
  )
})
wmq('GET', 'collectNumberMain/getPlaceInfoByWorkTicketNo', ({ world, query, now }) => {
  const ticket =
    ticketsOf(world).find(({ ticketNo }) => ticketNo === query.workTicketNo) ?? no('作业票不存在')
  const placeMap: Record<string, Json[]> = {}
  for (const wire of wiresOf(world))
    if (wire.workTicket === ticket.ticketNo) (placeMap[wire.place] ??= []).push(wireRecord(world, now, wire))
  return {
    placeMap,
    workTicketInfoVo: {
      showInfoType: 1,
      ph: ticket.ticketNo,
      workUnitName: '云溪供电公司',
      teamName: ticket.teamName,
      chargePerson: ticket.directorName,
      jobContentLocation: ticket.location,
      gznr: ticket.content,
      jhkgsj: ticket.beginTime,
      jhjssj: ticket.endTime,
    },
  }
})

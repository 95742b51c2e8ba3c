/*
 * Lists stations in pages, for any unit, for the caller's own unit or by whether they are
 * patrolled, and stores a station's position. The listings cut the page first and then turn only
 * its stations into records through stationRecord.
 */
import type { Call, Json } from '../server/routes'
import { moment, no, ownUnit, paged, wmq } from '../server/toolService'
import {
  homeOf,
  isPatrolled,
  stationOf,
  stationsIn,
  unitOf,
  unitPath,
  type Station,
} from '../world/toolStock'

const stationRecord = ({ world }: Call, station: Station): Json => {
  const owner = unitOf(world, station.orgId)
  // Setting ownership to undefined after the spread drops it from the JSON.
  return { ...station, ownership: undefined, orgPath: owner && unitPath(owner) }
}
const stationPage = (call: Call, query: Record<string, string>) => {
  const page = paged(stationsIn(call.world, query), query)
  return { ...page, records: page.records.map(station => stationRecord(call, station)) }
}
wmq('GET', 'station/getPageStation', call => stationPage(call, call.query))
wmq('GET', 'station/getPageMyStation', call => {
  const { orgId, orgPath, ...query } = call.query
  const own = unitPath(homeOf(call.world, call.person))
  const asked = orgPath || (orgId && unitPath(unitOf(call.world, orgId)!)) || ''
  // A path outside the caller's own falls back to it: with own "/a/b", "/a/b/c" is kept, while
  // "/a/x" or an empty one becomes "/a/b".
  return stationPage(call, { ...query, orgPath: asked.startsWith(own) ? asked : own })
})
wmq('GET', 'station/getPageStationByXunshi', call => {
  const { yesXun, ...query } = call.query
  // An empty yesXun keeps every station, "1" the patrolled ones, any other value the rest.
  const found = stationsIn(call.world, ownUnit(call, query)).filter(
    station => !yesXun || isPatrolled(station, call.now) === (yesXun === '1'),
  )
  return {
    ...paged(found, query),
    records: paged(found, query).records.map(each => stationRecord(call, each)),
  }
})
wmq('POST', 'station/updateStation', call => {
  const { id, longitude, latitude, location } = call.body
  const station = stationOf(call.world, id) ?? no('库房不存在')
  Object.assign(station, { longitude, latitude, location })
  Object.assign(station, { locationByName: call.person.name, locationTime: moment(call.now) })
})

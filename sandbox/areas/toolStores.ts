/*
 * Lists stores with their places, takes a new place for a store, reports readings and switches
 * lights and doors from afar. Places are kept by store id in the world's issues and merged into
 * the list. The readings hand out device ids built from the store id, and remoteOpen accepts only
 * ids built the same way.
 */
import { openRoute } from '../server/routes'
import { switches } from '../server/switches'
import { into, isOwn, knownBy } from '../server/toolServer'
import type { World } from '../world'
import { issuesOf } from '../world/toolIssues'
import { stockOf, unitOf, unitPath } from '../world/toolStock'

/** One store by its code, or all of a unit in pages. */
into('GET', 'common/station/app/station/list/*', ({ world, query }, person) => {
  const { id: code, path, locationFlag = '', pageIndex = '0', pageSize = '20' } = query
  const { places } = issuesOf(world)
  // A code skips the tests of unit, path and place. The slash added to both sides lets "/a/b"
  // match "/a/b/c" but not "/a/bc". Flag "0" keeps stores that have a location, any other value
  // those without.
  const found = stockOf(world).stations.filter(station =>
    code
      ? station.code === code
      : isOwn(world, person, station.orgId) &&
        `${unitPath(unitOf(world, station.orgId)!)}/`.startsWith(path ? `${path}/` : '') &&
        (!locationFlag || (locationFlag === '0') === !!places[station.id]?.location),
  )
  // Pages count from 0, so index 2 with size 20 starts at row 40.
  const from = Number(pageIndex) * Number(pageSize)
  return {
    total: found.length,
    data: found.slice(from, from + Number(pageSize)).map(({ id, name, principalName, orgId, ...station }) => {
      // "/a/b/c/d" splits into an empty piece, a, b, c and d, so the department is c and the group
      // d.
      const [, , , departmentShort, groupShort] = unitPath(unitOf(world, orgId)!).split('/')
      return { id, code: station.code, name, principalName, departmentShort, groupShort, ...places[id] }
    }),
  }
})
openRoute('POST', '/into/api/common/station/setLocation', call => {
  const { id, location, locationBy } = call.body
  const person = knownBy(call, String(locationBy))
  const station = stockOf(call.world).stations.find(each => each.id === id)
  // The text needs two numbers, each followed by a comma, as in "120.1,30.2,gate". A missing
  // location becomes "undefined" and fails.
  if (!person || !station || !/^[\d.]+,[\d.]+,/.test(String(location))) return { code: 500 }
  issuesOf(call.world).places[station.id] = {
    location: String(location),
    range: 100,
    locationByName: person.name,
    locationTime: call.now,
  }
  return { code: 200 }
})

into('GET', 'common/station/environment/list/*', ({ world }, person) => ({
  data: stockOf(world)
    .stations.filter(({ type, orgId }) => type === 0 && isOwn(world, person, orgId))
    .map(({ id, name, orgId }, at) => ({
      stationId: id,
      stationName: name,
      orgId,
      lightingId: `${id}-D`,
      entranceGuardId: `${id}-M`,
      aioId: `${id}-Y`,
      newHumidity: 48 + at,
      newTemperature: 19 + at,
    })),
}))
/** What was done in each store, by the code of its light or door. */
const devicesOf = (world: World) => world.part('storeDevices', () => ({}) as Record<string, number>)
openRoute('GET', '/into/api/common/station/remoteOpen', call => {
  const {
    eventType,
    stationID,
    organizationID,
    code = '',
    intergratedmachineID,
    type,
    userID,
    cmdID,
  } = call.query
  const person = knownBy(call, userID)
  // Store 7 needs machine "7-Y" and, for type 1282, code "7-D"; any other type needs "7-M".
  const isRight =
    eventType === 'Request_Control' &&
    intergratedmachineID === `${stationID}-Y` &&
    code === `${stationID}-${type === '1282' ? 'D' : 'M'}` &&
    person &&
    isOwn(call.world, person, organizationID)
  if (!isRight || switches.stores) return { code: 500 }
  devicesOf(call.world)[code] = Number(cmdID)
  return { code: 200 }
})

/*
 * Tells callers of the /into routes who a user is, which units lie below another, which stations
 * there are and which tools are watched. Users are named by id and resolved through knownBy; an
 * unknown one gets an empty answer, not an error. The user's flags and unit ids follow mostly from
 * the home unit and the chain above it. The unit lists share unitsBelow and differ mainly in the
 * query key they read.
 */
import { openRoute, type Call, type Json } from '../server/routes'
import { isOfCentre, isToolManager, seenPath } from './toolFlow'
import { strict } from '../server/strict'
import { isMeant, knownBy, storeTool } from '../server/toolServer'
import type { Organisation } from '../world/organisations'
import { homeOf, stationsIn, unitId, unitOf, unitPath } from '../world/toolStock'
import { watchedTools } from '../world/watchedTools'

const last = (path: string) => decodeURIComponent(path.split('/').at(-1) ?? '')

openRoute('GET', '/into/api/facility/getUserById', call => {
  const person = knownBy(call, call.query.userId)
  if (!person) return {}
  const home = homeOf(call.world, person)
  const chain = home.path.split('/').map(id => call.world.organisations.find(each => each.id === id)!)
  // findLast takes the unit of that kind nearest to the user: for a chain of UNIT, UNIT, DEPT,
  // TEAM the company is the second UNIT. A kind that the chain lacks gives undefined.
  const id = (kind: Organisation['classification']) => {
    const found = chain.findLast(({ classification }) => classification === kind)
    return found && unitId(found)
  }
  // A flag that is not set may be missing.
  const flag = (isSet: boolean) => (isSet ? 1 : strict ? undefined : 0)
  return {
    isProvince: flag(chain.length === 1),
    isCityUser: home.classification === 'UNIT' && chain.length > 1 ? 1 : 0,
    isCompany: flag(false),
    isDepartment: flag(home.classification === 'DEPT'),
    isSyzx: flag(isOfCentre(person)),
    isBzglyGroup: flag(isToolManager(person)),
    isGroup: flag(home.classification === 'TEAM'),
    // What may be unfolded in tables of units; below a department nothing is.
    authBmxz: home.classification === 'UNIT' && !isOfCentre(person) ? 'dw' : 'no',
    COMPANYID: id('UNIT'),
    DEPARTMENTID: id('DEPT'),
    GROUPID: id('TEAM'),
    ORGNAME: chain.findLast(({ classification }) => classification === 'UNIT')?.name,
    DEPARTMENTNAME: chain.findLast(({ classification }) => classification === 'DEPT')?.name,
  }
})

/**
 * Gives direct children, not the whole subtree. A missing or unknown id starts from the first
 * organisation. Id and name each go out under two keys, so one shape serves the different routes.
 */
const unitsBelow = ({ world }: Call, id: string | undefined): Json[] => {
  const above = unitOf(world, id) ?? world.organisations[0]!
  return world.organisations
    .filter(({ parentId }) => parentId === above.id)
    .map(unit => ({
      id: unitId(unit),
      OBJ_ID: unitId(unit),
      name: unit.name,
      NAME: unit.name,
      path: unitPath(unit),
    }))
}
openRoute('GET', '/into/api/facility/queryCompanyTree', call => ({
  child: unitsBelow(call, call.query.companyId),
}))
openRoute('GET', '/into/api/common/appliance/companyList', call => unitsBelow(call, undefined))
openRoute('GET', '/into/api/common/appliance/baseOrganizationList', call =>
  unitsBelow(call, call.query.parentId),
)
openRoute('GET', '/into/api/common/appliance/listAllByCompId', call => unitsBelow(call, call.query.compId))
openRoute('GET', '/into/api/common/appliance/findByDept', call => unitsBelow(call, call.query.deptId))
openRoute('GET', '/into/api/common/station/listStation', ({ world, query }) =>
  stationsIn(world, { orgId: query.groupId }).map(({ id, name }) => ({
    id,
    text: name,
    expcenterid: id,
    expcentername: name,
  })),
)

openRoute('GET', '/into/api/common/appliance/list/*', call => {
  const { world, path, query, now } = call
  const person = knownBy(call, last(path))
  if (!person) return { data: [], total: 0 }
  const { pageIndex = '0', pageSize = '10', id, ...asked } = query
  // With an id the search covers the whole watched list and ignores the other filters. Without
  // one, an absent or empty path falls back to seenPath for this person.
  const found = id
    ? watchedTools(world, {}, now).filter(tool => isMeant(tool, id))
    : watchedTools(world, { ...asked, path: asked.path || seenPath(world, person) }, now)
  // pageIndex counts from 0, unlike page on the tool-management service: index 2 with size 10
  // starts at row 20.
  const from = Number(pageIndex) * Number(pageSize)
  return {
    total: found.length,
    data: found.slice(from, from + Number(pageSize)).map(tool => storeTool(world, tool, now)),
  }
})

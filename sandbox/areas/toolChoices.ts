/*
 * Answers the requests behind the choices of a form: the person and home unit, units, tool types
 * and their specs, makers and test centres. The handlers read the world and the fixed lists of
 * toolStock and change neither. centresIn is shared: the page of centres uses it here, and other
 * modules count its result.
 */
import type { World } from '../world'
import { no, paged, wmq } from '../server/toolService'
import {
  homeOf,
  makers,
  testCentres,
  toolTypes,
  toolUserId,
  unitId,
  unitOf,
  unitPath,
} from '../world/toolStock'

wmq('GET', 'login/getUserInfo', ({ person, query, world }) => {
  if (query.zqUserId !== person.userId) no('用户不存在')
  const home = homeOf(world, person)
  return {
    currentUserId: toolUserId(person),
    currentAccount: person.account,
    currentRealName: person.name,
    currentOrgId: unitId(home),
    currentOrgPath: unitPath(home),
    currentOrgBmxz: { UNIT: 'dw', DEPT: 'bm', TEAM: 'bz' }[home.classification],
  }
})

wmq('GET', 'organization/getListOrganization', ({ world, query, person }) => {
  const own = homeOf(world, person).path.split('/')
  const above = unitOf(world, query.parentId)
  // With a parentId this lists the units right below it. Without one it gives a single level of
  // the person's own path: for 'a/b/c' the unit 'b', and for a path of just 'a' the unit 'a'.
  return world.organisations
    .filter(({ id, parentId }) =>
      query.parentId ? parentId === above?.id : id === own[1] || (id === own[0] && !own[1]),
    )
    .map(unit => ({
      objId: unitId(unit),
      name: unit.name,
      path: unitPath(unit),
      subNum: world.organisations.filter(({ parentId }) => parentId === unit.id).length,
    }))
})
wmq('GET', 'applianceCategory/allTwoTree', () => toolTypes.map(({ id, name }) => ({ id, name })))
wmq('GET', 'applianceSpec/page', ({ query }) =>
  paged(toolTypes.find(({ id }) => id === query.categoryId)?.specs ?? [], query),
)
wmq('GET', 'manufacturer/page', ({ query }) => paged(makers, query))
const centres = testCentres.map(centre => ({ id: centre.expCenterId, ...centre }))
/** A centre belongs to the company whose name it bears. */
export const centresIn = (world: World, orgId?: string) => {
  // Without an orgId, or with one that unitOf doesn't find, path stays empty and no centre is
  // dropped.
  const path = orgId && unitOf(world, orgId)?.pathName
  return centres.filter(({ expCenterName }) => {
    const company = world.organisations.find(({ name }) => name === `${expCenterName.slice(0, 2)}供电公司`)!
    // A centre counts if its company lies inside the asked unit or above it. The added slash makes
    // whole names match, so 'x/A' doesn't take in 'x/AB'.
    return !path || `${company.pathName}/`.startsWith(`${path}/`) || path.startsWith(`${company.pathName}/`)
  })
}
wmq('GET', 'expCenter/page', ({ world, query }) => paged(centresIn(world, query.orgId), query))
/** Every fifth is out of use. */
for (const [at, kind] of ['B', 'E', 'G'].entries())
  wmq('GET', `bindExpCenterAnd${kind}Config/listByCategoryId`, ({ query }) =>
    paged(
      Array.from({ length: at ? 4 : 32 }, (_, row) => ({
        isEnable: row % 5 === 4 ? 0 : 1,
        voltage: ['10kV', '35kV', '110kV', '220kV'][row % 4],
        barTypeVoltage: (row % 3) + 1,
        length: 1 + (row % 4) / 2,
      })),
      query,
    ),
  )
/**
 * The order matters: the place in this list plus one is the kind of the tool types, so the third
 * name gets id '13' and the types of kind 3.
 */
const classes = ['绝缘类', '个体防护类', '登高类', '智能终端类']
wmq('GET', 'applianceCategory/allTree', () =>
  classes.map((name, at) => ({
    id: String(11 + at),
    name,
    categoryGwcodeName: name,
    subList: toolTypes.filter(({ kind }) => kind === at + 1).map(({ id, name }) => ({ id, name })),
  })),
)
wmq('GET', 'expCenterToCompany/listByOrgId', () => testCentres)

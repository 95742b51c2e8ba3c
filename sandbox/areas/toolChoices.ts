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
wmq('GET', 'expCenter/page', ({ query }) => paged(centres, query))
wmq('GET', 'expCenterToCompany/listByOrgId', () => testCentres)

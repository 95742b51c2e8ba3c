import { refuse, route, type Call } from '../server/routes'
import { addDictionaries } from '../world/dictionaries'
import type { Row } from '../world/workflow'

addDictionaries('person', {
  OrganizationClassification: 'UNIT 单位;DEPT 部门;TEAM 班组',
  OrganizationCharacter: 'POWER 供电;DIRECTLY 直属;COLLECTIVE 产业;HOLDING 股份',
})

/** What an organisation tells of itself, besides its place in the tree. */
const toldOf = ({ world }: Call, id: string): Row => {
  const all = world.part('organisationRecords', () => ({}) as Record<string, Row>)
  return (all[id] ??= { sort: 1, validityDate: '2027-03-31' })
}
const organisationOf = ({ world, query }: Call) =>
  world.organisations.find(each => each.id === query.organizationId) ?? refuse(404, '机构不存在')

route('GET', '/quv-otp/organizations/organizationId', call => {
  const organisation = organisationOf(call)
  const parent = call.world.organisations.find(each => each.id === organisation.parentId)
  return { ...organisation, parentPathName: parent?.pathName, ...toldOf(call, organisation.id) }
})
route('POST', '/quv-otp/organizations/organizationId', call => {
  const { sort, validityDate, remark, factoryClassification } = call.body
  Object.assign(toldOf(call, organisationOf(call).id), { sort, validityDate, remark, factoryClassification })
  return { success: true, message: '保存成功' }
})

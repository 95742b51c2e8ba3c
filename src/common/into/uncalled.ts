import { toolServer } from './api'
import type { ToolServerUser } from './userInfo'

// Functions that wait for their page.

/** An organisation or a store of the tool server. Its levels call the id differently. */
type Row = Record<string, unknown>

/** What was found on each level below the person's own. */
interface OrganizationCascade {
  shiArray?: Row[]
  companyArray?: Row[]
  departArray?: Row[]
  groupArray?: Row[]
  storeArray?: Row[]
}

/** Every level is asked for what lies below the first row of the one before. */
const levels: {
  keep: keyof OrganizationCascade
  path: string
  query: (id: unknown) => Row
  id: string
}[] = [
  { keep: 'shiArray', path: 'appliance/companyList', query: () => ({}), id: 'id' },
  {
    keep: 'companyArray',
    path: 'appliance/baseOrganizationList',
    query: parentId => ({ parentId, bmxz: 'dw' }),
    id: 'OBJ_ID',
  },
  { keep: 'departArray', path: 'appliance/listAllByCompId', query: compId => ({ compId }), id: 'id' },
  { keep: 'groupArray', path: 'appliance/findByDept', query: deptId => ({ deptId }), id: 'id' },
  { keep: 'storeArray', path: 'station/listStation', query: groupId => ({ groupId }), id: '' },
]

function beginning(user: ToolServerUser): [level: number, id: unknown] | undefined {
  if (user.isProvince) return [0, undefined]
  if (user.isCompany && user.isCityUser) return [1, user.COMPANYID]
  if (user.isCompany && (user.isCityUser === 0 || user.isCityUser === false)) return [2, user.COMPANYID]
  return user.isDepartment ? [3, user.DEPARTMENTID] : undefined
}

/** Walks down from the person's level to the first store; an empty level or a failure ends it. */
export async function getUserList(user: ToolServerUser): Promise<OrganizationCascade> {
  const found: OrganizationCascade = {}
  let [at, id] = beginning(user) ?? [levels.length, undefined]
  for (; at < levels.length; at++) {
    const { keep, path, query, id: member } = levels[at]!
    const reply = await toolServer.get<Row[] | undefined>(`/into/api/common/${path}`, query(id))
    if (!reply.success) break
    found[keep] = reply.data ?? []
    const [first] = found[keep]
    if (!first) break
    id = first[member]
  }
  return found
}

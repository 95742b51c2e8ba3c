import { done, failed, type Result } from '@/common/result'
import { peek, write } from '@/common/storage'
import { toolServer } from './api'
import { getCurrentUser, toolUserId } from './wmqApi'

/** The person as the tool server knows them; flags come as numbers or truth values. */
export interface ToolServerUser {
  isProvince?: unknown
  isCityUser?: unknown
  /** Of a unit; of a county's, where `isCityUser` is 0. */
  isCompany?: unknown
  isDepartment?: unknown
  isGroup?: unknown
  /** Of a test centre. */
  isSyzx?: unknown
  /** Manages the tools of the group. */
  isBzglyGroup?: unknown
  /** The kind of units that can be unfolded; "no" for none. */
  authBmxz?: string
  COMPANYID?: string
  DEPARTMENTID?: string
  GROUPID?: string
  ORGNAME?: string
  DEPARTMENTNAME?: string
}

/** Paths of the tool server name the person, who is known once the other service was asked. */
export async function asToolUser<T>(ask: (userId: string) => Promise<Result<T>>): Promise<Result<T>> {
  const user = await getCurrentUser()
  if (!user.success) return user
  const userId = toolUserId()
  return userId ? ask(userId) : failed('refused', '未查到用户信息')
}

/** The person's record: asked for once, or `anew`. */
export const getToolServerUser = (anew = false): Promise<Result<ToolServerUser>> =>
  asToolUser(async userId => {
    const known = peek('toolServerUser')
    if (!anew && known?.userId === userId) return done(known.record)
    const path = '/into/api/facility/getUserById'
    const reply = await toolServer.get<ToolServerUser | undefined>(path, { userId })
    if (!reply.success) return reply
    if (!Object.keys(reply.data ?? {}).length) return failed('refused', '未查到用户信息')
    await write('toolServerUser', { userId, record: reply.data! })
    return reply as Result<ToolServerUser>
  })

/** Whose orders the person's lists hold, as a member of their requests; a province sees all. */
export function conditionOf(user: ToolServerUser): Record<string, string | undefined> {
  if (user.isProvince) return {}
  if (user.isCompany || user.isCityUser) return { companyId: user.COMPANYID }
  return user.isDepartment ? { departmentId: user.DEPARTMENTID } : { groupId: user.GROUPID }
}

// --- Not called yet ---------------------------------------------------------------------------------------------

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

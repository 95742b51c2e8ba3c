import { done, failed, type Result } from '@/common/result'
import { latestReading } from '@/common/session/readings'
import { peek, write } from '@/common/storage'
import { toolServer } from './api'
import { getCurrentUser, orKnown, toolUserId } from './wmqApi'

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

/** The reading of the person after which the record was asked for. */
let knownSince = latestReading()

async function fetchRecord(userId: string, quiet: boolean): Promise<Result<ToolServerUser>> {
  const reading = latestReading()
  const path = '/into/api/facility/getUserById'
  const reply = await toolServer.get<ToolServerUser | undefined>(path, { userId }, { quiet })
  if (!reply.success) return reply
  const record = reply.data ?? {}
  if (!Object.keys(record).length) return failed('refused', '未查到用户信息')
  knownSince = reading
  await write('toolServerUser', { userId, record })
  return done(record)
}

/** The person's record, asked for as `getCurrentUser` asks. */
export const getToolServerUser = (anew = false): Promise<Result<ToolServerUser>> =>
  asToolUser(async userId => {
    const known = peek('toolServerUser')
    const spare = !anew && known?.userId === userId ? known.record : undefined
    if (spare && knownSince === latestReading()) return done(spare)
    return orKnown(fetchRecord(userId, !!spare), spare)
  })

/** Whose orders the person's lists hold, as a member of their requests; a province sees all. */
export function conditionOf(user: ToolServerUser): Record<string, string | undefined> {
  if (user.isProvince) return {}
  if (user.isCompany || user.isCityUser) return { companyId: user.COMPANYID }
  return user.isDepartment ? { departmentId: user.DEPARTMENTID } : { groupId: user.GROUPID }
}

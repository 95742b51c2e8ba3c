import { toolServer } from '@/common/into/api'
import { asToolUser } from '@/common/into/userInfo'
import { done, type Failure, type Result } from '@/common/result'
import { isNothing, type Figure } from '@/components/card/CountTable.vue'
import { toast } from '@/platform/ui'
import { settings } from '@/settings'

const { protecting, insulating, climbing } = settings.toolClasses
/** The classes of tools as tabs. */
export const classTabs = [
  { name: '全部', value: '' },
  { name: '个体防护类', value: protecting },
  { name: '绝缘类', value: insulating },
  { name: '登高类', value: climbing },
]

/** The rows of a statistic of the tool server, which names the person in its path. */
export async function getWatched<R>(path: string, query: object = {}): Promise<Result<R[]>> {
  const reply = await asToolUser(userId =>
    toolServer.get<{ data?: R[] | null } | null>(`/into/api/home/${path}/${userId}`, query),
  )
  return reply.success ? done(reply.data?.data ?? []) : reply
}

/** Below a row of a table there is no other place for a failure. */
export function tellFailure(reply: Failure): Failure {
  toast(reply.message || '加载失败，请重试')
  return reply
}

/** 0 opens nothing. */
export const openCounted = (figure: Figure, open: () => unknown, nothing = '该条目暂无数据'): unknown =>
  isNothing(figure) ? toast(nothing) : open()

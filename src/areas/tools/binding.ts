import { haveSame, same } from '@/common/code'
import { wmqRequest } from '@/common/into/wmqApi'
import { says, type Result } from '@/common/result'
import { getTool } from './tool'

const bindUlvoGroupRequest = (applianceId: string, tags: readonly string[]): Promise<Result<unknown>> =>
  wmqRequest.post('/wmq/api/appliance/userUlvoGroupBinding', {
    type: tags.length ? 1 : 2,
    applianceId,
    ulvoGroup: tags.join(),
  })

const bindAccountRequest = (applianceId: string, userAccount = ''): Promise<Result<unknown>> =>
  wmqRequest.post('/wmq/api/appliance/userAccountBinding', {
    type: userAccount ? 1 : 2,
    applianceId,
    userAccount,
  })

export const tagsOf = ({ ulvoGroup }: { ulvoGroup?: string }): string[] =>
  (ulvoGroup ?? '').split(',').filter(Boolean)

/** An action after which the tool has these tags, and no others. */
export const bindingTags = (applianceId: string, tags: readonly string[]) => ({
  send: () => bindUlvoGroupRequest(applianceId, tags),
  isDone: async () => says(await getTool(applianceId), tool => haveSame(tagsOf(tool), tags)),
  done: '操作成功',
})
/** An action that gives the tool to an account; without one it belongs to nobody. */
export const bindingAccount = (applianceId: string, userAccount = '') => ({
  send: () => bindAccountRequest(applianceId, userAccount),
  isDone: async () => says(await getTool(applianceId), tool => same(tool.userAccount, userAccount)),
  done: '操作成功',
})

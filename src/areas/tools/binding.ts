import { wmqRequest } from '@/common/into/wmqApi'
import type { Result } from '@/common/result'

/** The tool keeps these tags, and no others. */
export const bindUlvoGroupRequest = (
  applianceId: string,
  tags: readonly string[],
): Promise<Result<unknown>> =>
  wmqRequest.post('/wmq/api/appliance/userUlvoGroupBinding', {
    type: tags.length ? 1 : 2,
    applianceId,
    ulvoGroup: tags.join(),
  })

/** Binds the tool to an account; without one it belongs to nobody. */
export const bindAccountRequest = (applianceId: string, userAccount = ''): Promise<Result<unknown>> =>
  wmqRequest.post('/wmq/api/appliance/userAccountBinding', {
    type: userAccount ? 1 : 2,
    applianceId,
    userAccount,
  })

export const tagsOf = ({ ulvoGroup }: { ulvoGroup?: string }): string[] =>
  (ulvoGroup ?? '').split(',').filter(Boolean)

import { same } from '@/common/code'
import { wmqRequest } from '@/common/into/wmqApi'
import { reached, type Operation } from '@/common/operation'
import { unsent } from '@/composables/useSend'
import { getTool } from './tool'

export const tagsOf = ({ ulvoGroup }: { ulvoGroup?: string }): string[] =>
  (ulvoGroup ?? '').split(',').filter(Boolean)

interface BoundTag {
  applianceId: string
  tag: string
  isBound: boolean
}
const toolOf = ({ applianceId }: { applianceId: string }) => getTool(applianceId)

/** A tag comes to a tool, or goes. All of them travel, so it is asked which others the tool has by now. */
export const bindingTag: Operation<BoundTag> = {
  async send({ applianceId, tag, isBound }) {
    const tool = await getTool(applianceId)
    if (!tool.success) return unsent(tool.message)
    const others = tagsOf(tool.data).filter(each => each !== tag)
    const tags = isBound ? [...others, tag] : others
    return wmqRequest.post('/wmq/api/appliance/userUlvoGroupBinding', {
      type: tags.length ? 1 : 2,
      applianceId,
      ulvoGroup: tags.join(),
    })
  },
  ...reached(toolOf, (tool, { tag, isBound }: BoundTag) => tagsOf(tool).includes(tag) === isBound),
}

interface BoundAccount {
  applianceId: string
  /** Empty where the tool is to belong to nobody. */
  userAccount: string
  /** Whose it was when the page showed it: a colleague may have given it to somebody else since. */
  former: string
}
export const bindingAccount: Operation<BoundAccount> = {
  async send({ applianceId, userAccount, former }) {
    const tool = await getTool(applianceId)
    if (!tool.success) return unsent(tool.message)
    if ((tool.data.userAccount ?? '') !== former) return unsent('该器具的绑定用户已有变更，请核对')
    return wmqRequest.post('/wmq/api/appliance/userAccountBinding', {
      type: userAccount ? 1 : 2,
      applianceId,
      userAccount,
    })
  },
  ...reached(toolOf, (tool, { userAccount }: BoundAccount) => same(tool.userAccount, userAccount)),
}

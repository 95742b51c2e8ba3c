import { personInfo, restorePlace } from '@/common/session'
import { ask } from '@/platform/ui'

/** Offers the way back from another organisation's view to the own one. */
export async function offerOwnPlace(): Promise<void> {
  const content = `是否恢复默认组织${personInfo()?.initOrganizationPathName ?? ''}`
  if (await ask({ title: '提示', content })) await restorePlace()
}

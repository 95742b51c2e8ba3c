import { personInfo, readPersonAgain, restorePlace } from '@/common/session'
import { topPage } from '@/platform/pages/stack'
import { ask } from '@/platform/ui'

/** Offers the way back from another organisation's view to the own one. */
export async function offerOwnPlace(): Promise<void> {
  const content = `是否恢复默认组织${personInfo()?.initOrganizationPathName ?? ''}`
  if (!(await ask({ title: '提示', content }))) return
  await restorePlace()
  // That may be another one by now. What is opened meanwhile begins with what is known.
  const here = topPage()
  await readPersonAgain(() => topPage() === here)
}

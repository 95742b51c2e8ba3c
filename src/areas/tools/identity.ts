import { getCurrentUser, wmqRequest } from '@/common/into/wmqApi'
import { outdate } from '@/common/session/readings'
import { busy, toast } from '@/platform/ui'

/** Any request finds out who the person is to the tool servers, where that is not known yet. */
export const meetToolServers = () =>
  wmqRequest.get(
    '/wmq/api/app/applianceStat/statAppliHomeExpCenterAndStationCountData',
    {},
    { loading: true },
  )

/** Both servers are asked who the person is. Until they answer, what they said before holds. */
export async function askAgain() {
  outdate()
  const user = await busy('加载中...', () => getCurrentUser(true))
  if (user.success) return meetToolServers()
  toast(user.message || '请求失败，请稍后再试', { icon: 'fail' })
  return user
}

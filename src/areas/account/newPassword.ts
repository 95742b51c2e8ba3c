import { post } from '@/common/httpServiceZQ'
import { getLoginMessage, reqToken } from '@/common/session'
import { busy } from '@/platform/ui'

/** Signs out on the server and in again, so that token and remembered login belong to the new password. */
export async function signInAnew(password: string): Promise<boolean> {
  const { account = '' } = getLoginMessage()
  const reply = await busy('加载中', async () => {
    await post('/commons-oauth/logout', { noErrorMessage: 1 })
    return reqToken({ account, password })
  })
  return reply.success
}

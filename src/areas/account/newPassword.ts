import { post } from '@/common/httpServiceZQ'
import {
  adoptCredentials,
  currentCredentials,
  isWrongLogin,
  reqToken,
  signedInAccount,
} from '@/common/session'
import { busy, holdToasts } from '@/platform/ui'

/**
 * Signs out on the server and in again, so that token and remembered login belong to the new password. The server has
 * taken that already: when signing in fails, the next request does it.
 */
export async function signInAnew(password: string): Promise<void> {
  const credentials = { account: signedInAccount(), password }
  const { result } = await holdToasts(() =>
    busy('加载中', async () => {
      await post('/commons-oauth/logout', {}, { quiet: true })
      return reqToken(credentials)
    }),
  )
  if (!result.success && result.why !== 'cancelled') await adoptCredentials(credentials)
}

/**
 * Whether a refused change had been made before, by an attempt whose answer got lost. The new password is tried only
 * when the old one no longer signs in: wrong attempts would lock the account.
 */
export async function holdsAlready(password: string): Promise<boolean> {
  const known = currentCredentials()
  if (!known) return false
  const reply = await reqToken(known)
  if (reply.success || !isWrongLogin(reply)) return false
  return (await reqToken({ account: signedInAccount(), password })).success
}

import { post } from '@/common/httpServiceZQ'
import type { Trail } from '@/common/operation'
import {
  adoptCredentials,
  currentCredentials,
  isWrongLogin,
  personInfo,
  reqToken,
  signedInAccount,
} from '@/common/session'
import { same } from '@/common/code'
import { done, gotNoAnswer, type Result } from '@/common/result'
import { phoneCheck } from '@/common/util/validators'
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

/** A colleague's password can be set anew on this phone, too. */
export const isOwnNumber = (phone: string): boolean =>
  [personInfo()?.phone, signedInAccount()].some(own => same(own, phone))

/** Whoever signed in with his number does so with the new one from now on, where the server takes it. */
export async function signInWith(phone: string): Promise<void> {
  const known = currentCredentials()
  if (known && phoneCheck(known.account)) await holdToasts(() => reqToken({ ...known, account: phone }))
}

/** A trace of what was sent by somebody who isn't signed in: these sign in now. */
async function signingIn(account: string, password: string): Promise<Result<string[]>> {
  const reply = await reqToken({ account, password })
  if (reply.success) return done([account])
  return isWrongLogin(reply) ? done([]) : reply
}

/** Notes when no answer came: only then `signsInSince` looks. */
export async function notingLoss<T>(
  sending: Promise<Result<T>>,
  learn: (learned: Trail) => Promise<void>,
): Promise<Result<T>> {
  const reply = await sending
  if (gotNoAnswer(reply)) await learn({ isLost: 'true' })
  return reply
}
/** A no is believed: trying a wrong password after each would lock the account, and a right one may be an old one. */
export const signsInSince = async (account: string, password: string, { isLost }: Trail) =>
  isLost ? signingIn(account, password) : done([])

/**
 * The same of a password that was changed. The new one is tried only when the old one no longer signs in: wrong attempts
 * would lock the account.
 */
export async function isChangedTo(password: string): Promise<Result<string[]>> {
  const known = currentCredentials()
  const reply = known && (await reqToken(known))
  if (!reply || reply.success) return done([])
  return isWrongLogin(reply) ? signingIn(signedInAccount(), password) : reply
}

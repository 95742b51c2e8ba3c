import { setReLogin } from '@/common/httpServiceZQ'
import { peek, setOwner } from '@/common/storage'
import { now } from '@/platform/clock'
import { restartAt } from '@/platform/pages/stack'
import { ask } from '@/platform/ui'
import type { PersonInfo } from './personInfo'
import { currentCredentials, isRefused } from './remembered'
import { isWrongLogin, reqToken } from './token'

export { beginLogin, belongsToTeam, readPersonAgain, readPlace } from './login'
export type { PersonInfo, Place } from './personInfo'
export { ownPlace, restorePlace, switchPlace } from './place'
export { isReadingDue } from './readings'
export {
  currentCredentials,
  getLoginMessage,
  isRefused,
  isReviewer,
  setLoginMessage,
  signedInAccount,
  adoptCredentials,
  type Credentials,
} from './remembered'
export { isTooLong, isWrongLogin, reqToken, signOut, takeOver, type Granted } from './token'

/** The signed-in person. */
export const personInfo = (): PersonInfo | undefined => peek('personInfo') as PersonInfo | undefined

let quietUntil = 0

/** Who answers "later" can finish what they are at, and is asked again when it is needed after that. */
async function offerSignIn(): Promise<void> {
  // At the start the sign-in page comes by itself.
  if (!peek('logFinish') || now() < quietUntil) return
  quietUntil = Infinity
  const agrees = await ask({
    content: '登录已失效，请重新登录后继续使用',
    confirmText: '重新登录',
    cancelText: '稍后',
  })
  quietUntil = now() + 60_000
  if (agrees) restartAt('pages/comm/login')
}

async function signInAgain(): Promise<void> {
  const credentials = currentCredentials()
  if (!credentials) return
  if (!isRefused(credentials)) {
    const reply = await reqToken(credentials, true)
    if (reply.success || !isWrongLogin(reply)) return
  }
  void offerSignIn()
}

/** Takes up the session that the last run of the app left. */
export function resumeSession(): void {
  setOwner(personInfo()?.id ?? '')
  setReLogin(signInAgain)
}

import { setReLogin } from '@/common/httpServiceZQ'
import { peek, setOwner } from '@/common/storage'
import { restartAt } from '@/platform/pages/stack'
import { ask } from '@/platform/ui'
import type { PersonInfo } from './personInfo'
import { currentCredentials, type Credentials } from './remembered'
import { isWrongLogin, reqToken } from './token'

export { beginLogin, getvisitorId, type DestinationWord } from './login'
export type { PersonInfo, Place } from './personInfo'
export { restorePlace, switchPlace } from './place'
export {
  getLoginMessage,
  isReviewer,
  setLoginMessage,
  signedInAccount,
  adoptCredentials,
  type Credentials,
  type LoginMessage,
} from './remembered'
export { isTooLong, longestPassword, reqToken, signOut, takeOver, type Granted } from './token'

/** The signed-in person. */
export const personInfo = (): PersonInfo | undefined => peek('personInfo') as PersonInfo | undefined

let refused: Credentials | undefined

/** A password that was changed elsewhere is tried once only: more would lock the account. */
async function signInAgain(): Promise<void> {
  const credentials = currentCredentials()
  if (!credentials || credentials === refused) return
  const reply = await reqToken(credentials)
  if (reply.success || !isWrongLogin(reply)) return
  refused = credentials
  // At the start the sign-in page comes by itself.
  if (!peek('logFinish')) return
  void ask({ content: '登录已失效，请重新登录后继续使用', confirmText: '重新登录', cancelText: '稍后' }).then(
    now => now && restartAt('pages/comm/login'),
  )
}

/** Takes up the session that the last run of the app left. */
export function resumeSession(): void {
  setOwner(personInfo()?.id ?? '')
  setReLogin(signInAgain)
}

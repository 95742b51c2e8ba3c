import { setReLogin } from '@/common/httpServiceZQ'
import { peek, setOwner } from '@/common/storage'
import type { PersonInfo } from './personInfo'
import { currentCredentials } from './remembered'
import { reqToken } from './token'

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
export { isTooLong, longestPassword, reqToken, signOut, takeOver } from './token'

/** The signed-in person. */
export const personInfo = (): PersonInfo | undefined => peek('personInfo') as PersonInfo | undefined

/** Takes up the session that the last run of the app left. */
export function resumeSession(): void {
  setOwner(personInfo()?.id ?? '')
  setReLogin(async () => {
    const credentials = currentCredentials()
    if (credentials) await reqToken(credentials)
  })
}

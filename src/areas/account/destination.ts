import { getNetStateIsOffline } from '@/common/locationSaveHelper/network'
import { beginLogin, getLoginMessage, isRefused, type Credentials } from '@/common/session'
import type { PageHandle, PagePath } from '@/platform/pages'
import { settings } from '@/settings'

/** Words that name the next page; the last five come from the servers' side only. */
type Word =
  Awaited<ReturnType<typeof beginLogin>> | 'bindUserInfo' | 'Identification' | 'error' | 'pause' | 'password'

type Way = (page: PageHandle) => unknown

const replaceBy =
  (path: PagePath, query?: Record<string, unknown>): Way =>
  page =>
    page.replace(path, query)
const openOnTop =
  (path: PagePath, query?: Record<string, unknown>): Way =>
  page =>
    page.open(path, query)

const ways: Record<Word, Way> = {
  home: page => page.switchTab('pages/comm/home'),
  me: replaceBy('pages/comm/meZQ'),
  bindUserInfo: replaceBy('pages/comm/bindUserInfo', { isMeEnter: 0 }),
  Identification: replaceBy('pages/comm/Identification'),
  offLine_myBusiness_zq: replaceBy('pages/quorlin/offLine_myBusiness_zq'),
  error: replaceBy('pages/comm/login'),
  login: replaceBy('pages/comm/login'),
  loginBind: replaceBy('pages/comm/loginBindJOV'),
  pause: page => page.restartAt('pages/comm/maintenance'),
  password: openOnTop('pages/comm/changePassword', { type: 1 }),
  loginCheckOutPerson: openOnTop('pages/comm/loginCheckOutPerson'),
}

/** Goes where the word says; a page may have ways of its own. */
export function follow(page: PageHandle, word: Word, own: Partial<Record<Word, Way>> = {}): void {
  void (own[word] ?? ways[word] ?? ways.login)(page)
}

const stay: Way = () => undefined

/** On the sign-in page the account pages open on top, so that the way back leads to what was typed. */
export const fromSignIn: Partial<Record<Word, Way>> = {
  me: openOnTop('pages/comm/meZQ'),
  bindUserInfo: openOnTop('pages/comm/bindUserInfo', { isMeEnter: 0 }),
  Identification: openOnTop('pages/comm/Identification'),
  login: stay,
  password: openOnTop('pages/comm/forget'),
}

/** The login that needs no typing: the remembered one, else the one that a sibling app handed over. */
function storedCredentials(): Credentials | undefined {
  const { account, password, isOtherJump, otherAccount } = getLoginMessage()
  if (account && password) return { account, password }
  if (isOtherJump && otherAccount)
    return { account: otherAccount, password: settings.handOverPassword, handedOver: true }
  return undefined
}

export async function signInByItself(): Promise<Word> {
  const credentials = storedCredentials()
  if (!credentials || (isRefused(credentials) && !(await getNetStateIsOffline()))) return 'login'
  return beginLogin(credentials)
}

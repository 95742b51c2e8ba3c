import { emit } from '@/common/events'
import { currentSession, get, type Options } from '@/common/httpServiceZQ'
import { getNetStateIsOffline, getNetStateIsOffline_sync } from '@/common/locationSaveHelper/network'
import { gotLost } from '@/common/locationSaveHelper/queue/verdict'
import { done, failed, foundOf, refusalIn, type Result } from '@/common/result'
import { peek, read, remove, setOwner, write } from '@/common/storage'
import { deviceId } from '@/platform/device'
import { busy, toast } from '@/platform/ui'
import { settings } from '@/settings'
import { personInfoOf, type LoginUser, type PersonInfo, type Place } from './personInfo'
import { noteReading, readSoon } from './readings'
import { adoptCredentials, isKnownHere, type Credentials } from './remembered'
import { isWrongLogin, reqToken } from './token'

/** Where a page goes after signing in. */
type DestinationWord = 'home' | 'me' | 'login' | 'loginBind' | 'loginCheckOutPerson' | 'offLine_myBusiness_zq'

/** A phone that tells no id is not asked again. @public */
export async function getvisitorId(): Promise<void> {
  if (!read('deviceCodeNew')) await write('deviceCodeNew', (await deviceId()) ?? 'getOAIDfailed')
}

/** Without the servers only the person who last signed in here may work, and only on their own records. */
async function offlineWord(credentials: Credentials): Promise<DestinationWord> {
  if (isKnownHere(credentials)) {
    // What the token is renewed with once the network is back.
    await adoptCredentials(credentials, false)
    return 'offLine_myBusiness_zq'
  }
  // Where there is a network, what went wrong stands on the screen already.
  if (getNetStateIsOffline_sync()) toast('首次登录或更换账号需要连接网络')
  return 'login'
}

interface CheckedCodes {
  data?: { checkedCodes?: string[] }
}

const askPermissions = (options?: Options) =>
  Promise.all([
    get<CheckedCodes>('/quv-app/2.0/appmenu', {}, options),
    get<CheckedCodes>('/commons-upm/user/role/menu', {}, options),
  ])
function keepPermissions(replies: Result<CheckedCodes>[]): void {
  for (const [at, key] of (['quv_power', 'quv_powerPC'] as const).entries()) {
    const reply = replies[at]!
    const told = reply.success ? reply.data?.data : undefined
    // Who has left an office has none of its rights, and an empty list may be missing.
    const codes = told?.checkedCodes ?? (told && key === 'quv_powerPC' ? [] : undefined)
    if (codes) void write(key, codes)
  }
}
/** False when it is not known what the person may do. Nobody is kept out for want of the second list. */
async function loadPermissions(): Promise<boolean> {
  const replies = await askPermissions()
  keepPermissions(replies)
  // The list of an earlier sign-in of the same person serves when there is no new one.
  return replies[0].success || !!read('quv_power')
}

const askUser = async (options?: Options) =>
  foundOf(await get<LoginUser | null>('/quv-otp/persons/getLoginUser', {}, options))
const askPerson = (options?: Options) =>
  Promise.all([askUser(options), get<{ data?: string[] }>('/commons-upm/user/role/codes', {}, options)])
function keepPerson(info: PersonInfo, { organizationViewList: views = [] }: LoginUser): void {
  const isDovrane = views.some(view => view.id === settings.dovraneOrganizationId)
  void write('isDovrane', isDovrane)
  void write('personInfo', info)
  void write('userInfoByUserld', {
    supUnitId: info.unitId,
    supUnitName: info.unitName,
    unitId: info.unitId,
    unitName: info.unitName,
    userId: info.id,
    userFullName: info.name,
  })
  void write('userInfo', { id: info.id })
  setOwner(info.id)
}
async function loadPerson(): Promise<Result<PersonInfo>> {
  const [user, roles] = await askPerson()
  if (!user.success) return user
  const codes = refusalIn(roles)
  // Those of an earlier sign-in serve when there are no new ones, until the next reading.
  const known = codes.success ? codes.data?.data : peek('personInfo')?.userRole
  const info = personInfoOf(user.data, [...(known ?? [])])
  if (!info) return failed('refused', '')
  keepPerson(info, user.data)
  noteReading()
  if (!codes.success) readSoon()
  return done(info)
}

/** Where the person belongs by now, where the service tells it. */
export async function readPlace(): Promise<Place | undefined> {
  const user = await askUser({ quiet: true })
  const info = user.success ? personInfoOf(user.data, []) : undefined
  return info?.organizationId ? info : undefined
}

/** Whether the known person may use the tabs. */
export function belongsToTeam(): boolean {
  const person = peek('personInfo')
  return !!peek('quv_power') && !!(person?.teamId || person?.groupId)
}

async function readAgain(isWanted: () => boolean): Promise<void> {
  if (!isWanted()) return
  const session = currentSession()
  const quiet = { quiet: true }
  const [permissions, [user, roles]] = await Promise.all([askPermissions(quiet), askPerson(quiet)])
  if (session !== currentSession()) return
  const codes = refusalIn(roles)
  const isWhole = refusalIn(permissions[0]).success && user.success && codes.success
  const info = isWhole ? personInfoOf(user.data, codes.data?.data ?? []) : undefined
  if (!isWhole || !info?.organizationId) return readSoon(300_000)
  if (!isWanted()) return readSoon()
  const known = () => JSON.stringify([peek('quv_power'), peek('quv_powerPC'), peek('personInfo')])
  const before = known()
  keepPermissions(permissions)
  // Who works with another organisation's eyes goes on doing so.
  if (!peek('personInfo')?.changeOrg) keepPerson(info, user.data)
  noteReading()
  if (known() === before) return
  emit('updateHomeRole', { msg: '首页角色切换' })
  emit('roleChanged')
}

let reading: Promise<void> | undefined
/**
 * Takes over what the person may do and where he belongs by now, if that is whole and `isWanted` when it is there. Else all
 * stays as it is, without a word.
 */
export const readPersonAgain = (isWanted: () => boolean): Promise<void> =>
  (reading ??= readAgain(isWanted).finally(() => (reading = undefined)))

const saysSo = (reply: Result<unknown>) =>
  reply.success && (reply.data as { success?: boolean } | undefined)?.success === true

async function login(credentials: Credentials): Promise<DestinationWord> {
  const token = await busy('登录中', () => reqToken(credentials))
  if (!token.success) return isWrongLogin(token) ? 'login' : offlineWord(credentials)
  void write('logFinish', true)
  const kind = token.data.userFullInfo?.discriminator
  if (kind !== 'MAIN_PERSON') {
    const check = await busy('外协登录验证', () => get('/quv-otp/retired/valid/login'))
    if (gotLost(check)) return offlineWord(credentials)
    if (!saysSo(check)) return 'loginCheckOutPerson'
  }
  if (!(await busy('获取用户权限', loadPermissions))) {
    toast('用户权限获取失败，请重新登录')
    return 'login'
  }
  const person = await busy('获取用户信息', loadPerson)
  if (!person.success) {
    if (gotLost(person)) return offlineWord(credentials)
    toast('用户信息获取失败，请重新登录')
    return 'login'
  }
  if (read('nameCode')) return 'loginBind'
  return belongsToTeam() ? 'home' : 'me'
}

/** Turns account and password into a whole session, and names the page that comes next. Always answers. */
export async function beginLogin(credentials: Credentials): Promise<DestinationWord> {
  await getvisitorId()
  if (await busy('获取网络状态', getNetStateIsOffline)) return offlineWord(credentials)
  void remove('inspectionData')
  return login(credentials)
}

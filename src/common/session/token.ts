import { rsaEncryptWithKey } from '@/common/cipher/rsa'
import { autoBaseHttpRequest, startSession } from '@/common/httpServiceZQ'
import { failed, type Failure, type Result } from '@/common/result'
import { read, remove, setOwner, write } from '@/common/storage'
import { now } from '@/platform/clock'
import { toast } from '@/platform/ui'
import { settings } from '@/settings'
import { adoptCredentials, forgetCredentials, noteRefusal, type Credentials } from './remembered'

export interface Granted {
  access_token: string
  userFullInfo?: { userId?: string; discriminator?: string }
}

/** More the 512-bit key cannot carry beside the time. Forms that set a password refuse a longer one. */
const longestPassword = 39
export const isTooLong = (password: string): boolean =>
  new TextEncoder().encode(password).length > longestPassword

const namesPassword = ({ message }: Failure) => message.includes('credentials')
const reason = (failure: Failure): string =>
  namesPassword(failure) ? '账号或者密码错误' : failure.message || '请求失败，请稍后再试'

/** The account service has refused account and password, in JSON; a proxy's page or a busy server has not. */
export function isWrongLogin({ status = 0, body }: Failure): boolean {
  if (typeof body !== 'object' || body === null) return false
  const said = body as { status?: unknown; code?: unknown }
  return (
    [400, 401, 403].includes(status) ||
    String(said.status) === '400' ||
    // How the account service words it.
    said.code === 'SYS/INTERNAL_SERVER_ERROR'
  )
}

/** Asks for an access token and takes everything that belongs to it over. Beside the work of somebody who is signed in it `isAside`. */
export async function reqToken(credentials: Credentials, isAside = false): Promise<Result<Granted>> {
  const { account, password } = credentials
  const sealed = rsaEncryptWithKey(`T${now()}${password}`, settings.keys.loginPublic)
  if (!sealed) {
    toast('账号或者密码错误')
    return failed('refused', '账号或者密码错误', { status: 400, body: { status: 400 } })
  }
  const reply = await autoBaseHttpRequest<Granted>(
    true,
    '/commons-oauth/user/oauth/token',
    {
      grant_type: 'password',
      client_id: settings.client.id,
      client_secret: settings.client.secret,
      username: account,
      password: encodeURIComponent(sealed),
      registrationId: read('registrationId'),
      deviceCode: read('deviceCodeNew'),
    },
    'POST',
  )
  if (!reply.success || !reply.data?.access_token) {
    const failure = reply.success ? failed('refused', '', { status: 200, body: reply.data }) : reply
    if (failure.why !== 'cancelled') toast(reason(failure), { isAside })
    // The service answers its own faults alike: these pass, and the password still holds.
    if (isWrongLogin(failure) && (failure.status !== 500 || namesPassword(failure)))
      void noteRefusal(credentials)
    return failure
  }
  await takeOver(reply.data)
  void adoptCredentials(credentials)
  return reply
}

/**
 * The granted token. When it is another person's, nothing of the former person stays in force. Else nobody waits for the
 * disk: what was written is read from memory.
 */
export async function takeOver({ access_token, userFullInfo }: Granted): Promise<void> {
  const userId = userFullInfo?.userId
  if (userId && userId !== read('zqUserId')) {
    startSession()
    setOwner('')
    await Promise.all([
      remove('personInfo'),
      remove('currentUser'),
      remove('quv_power'),
      remove('quv_powerPC'),
      write('zqUserId', userId),
    ])
  }
  void write('lgmessage', access_token)
}

export async function signOut(): Promise<void> {
  startSession()
  await Promise.all([remove('lgmessage'), forgetCredentials(), write('logFinish', false)])
}

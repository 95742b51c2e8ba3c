import { randomString } from '@/common/cipher/random'
import { change, read } from '@/common/storage'
import { moveCode, moveDeCode } from '@/common/util/letters'
import { fromBase64, toBase64 } from '@/platform/encoding'
import { settings } from '@/settings'

/** As it lies in protected storage. */
export interface RememberedLogin {
  /** account */
  info1?: string
  /** password */
  info2?: string
  /** a sibling app handed an account over */
  info3?: boolean
  /** the account handed over */
  info4?: string
  /** the account that last signed in by a hand-over, until it signs out */
  info5?: string
  /** the account whose remembered password, or hand-over, the server has refused */
  info6?: string
}

interface LoginMessage {
  account?: string
  password?: string
  isOtherJump?: boolean
  otherAccount?: string
  grantedAccount?: string
  refusedAccount?: string
}

export interface Credentials {
  account: string
  password: string
  /** From a sibling app: not remembered for the next start. */
  handedOver?: boolean
}

const wrap = (text: string, before: number, after: number) =>
  toBase64(new TextEncoder().encode(randomString(before) + text + randomString(after)))
const unwrap = (text: string, before: number, after: number) =>
  new TextDecoder().decode(fromBase64(text)).slice(before, -after)

/** The login that starts the app by itself. Members that are not remembered are missing. */
export function getLoginMessage(): LoginMessage {
  const { info1, info2, info3, info4, info5, info6 } = read('user_info')
  return {
    ...(info1 && { account: unwrap(moveDeCode(info1), 11, 14) }),
    ...(info2 && { password: unwrap(info2, 10, 15) }),
    ...(info3 && { isOtherJump: true }),
    ...(info4 && { otherAccount: info4 }),
    ...(info5 && { grantedAccount: info5 }),
    ...(info6 && { refusedAccount: info6 }),
  }
}

/** Members that are not given keep their stored values. */
export function setLoginMessage({
  account,
  password,
  isOtherJump,
  otherAccount,
  grantedAccount,
  refusedAccount,
}: LoginMessage): Promise<void> {
  return change('user_info', old => ({
    ...old,
    ...(account && { info1: moveCode(wrap(account, 11, 14)) }),
    ...(password !== undefined && { info2: password && wrap(password, 10, 15) }),
    ...(isOtherJump !== undefined && { info3: isOtherJump }),
    ...(otherAccount !== undefined && { info4: otherAccount }),
    ...(grantedAccount !== undefined && { info5: grantedAccount }),
    ...(refusedAccount !== undefined && { info6: refusedAccount }),
  }))
}

let current: Credentials | undefined

/** What an expired token is renewed with. */
export function currentCredentials(): Credentials | undefined {
  const { account, password } = getLoginMessage()
  if (account && password) current ??= { account, password }
  return current
}

/** Takes over what the server has accepted, or couldn't be asked about. */
export function adoptCredentials(credentials: Credentials, isAccepted = true): Promise<void> {
  current = credentials
  const { account, password, handedOver } = credentials
  return setLoginMessage({
    ...(handedOver ? { grantedAccount: account } : { account, password, grantedAccount: '' }),
    ...(isAccepted && { refusedAccount: '' }),
  })
}

function isRemembered({ account, password, handedOver }: Credentials): boolean {
  const known = getLoginMessage()
  return handedOver
    ? account === known.grantedAccount
    : account === known.account && password === known.password
}
/** Whether the person whose records are on this phone last signed in with these. */
export const isKnownHere = (credentials: Credentials): boolean =>
  isRemembered(credentials) && !!read('personInfo')

/** A password that was changed elsewhere is tried once only: more would lock the account. Without a network it still serves. */
export async function noteRefusal(credentials: Credentials): Promise<void> {
  if (isRemembered(credentials)) await setLoginMessage({ refusedAccount: credentials.account })
}
export const isRefused = ({ account }: Credentials): boolean => account === getLoginMessage().refusedAccount

/** The account stays to be offered. A hand-over ends with the session that it began. */
export async function forgetCredentials(): Promise<void> {
  const handOver = current?.handedOver && { isOtherJump: false, otherAccount: '' }
  current = undefined
  await setLoginMessage({ password: '', grantedAccount: '', refusedAccount: '', ...handOver })
}

/** Also that of a sibling app's hand-over, which is never the remembered one. */
export const signedInAccount = (): string => current?.account ?? getLoginMessage().account ?? ''

/** Signed in with the account with which the app stores look at the app. */
export const isReviewer = (): boolean =>
  settings.reviewAccount !== '' && signedInAccount() === settings.reviewAccount

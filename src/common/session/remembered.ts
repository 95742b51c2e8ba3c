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
}

export interface LoginMessage {
  account?: string
  password?: string
  isOtherJump?: boolean
  otherAccount?: string
}

const wrap = (text: string, before: number, after: number) =>
  toBase64(new TextEncoder().encode(randomString(before) + text + randomString(after)))
const unwrap = (text: string, before: number, after: number) =>
  new TextDecoder().decode(fromBase64(text)).slice(before, -after)

/** The login that starts the app by itself. Members that are not remembered are missing. */
export function getLoginMessage(): LoginMessage {
  const { info1, info2, info3, info4 } = read('user_info')
  return {
    ...(info1 && { account: unwrap(moveDeCode(info1), 11, 14) }),
    ...(info2 && { password: unwrap(info2, 10, 15) }),
    ...(info3 && { isOtherJump: true }),
    ...(info4 && { otherAccount: info4 }),
  }
}

/** Signed in with the account with which the app stores look at the app. */
export const isReviewer = (): boolean =>
  settings.reviewAccount !== '' && getLoginMessage().account === settings.reviewAccount

/** Members that are not given keep their stored values. */
export function setLoginMessage({
  account,
  password,
  isOtherJump,
  otherAccount,
}: LoginMessage): Promise<void> {
  return change('user_info', old => ({
    ...old,
    ...(account && { info1: moveCode(wrap(account, 11, 14)) }),
    ...(password !== undefined && { info2: password && wrap(password, 10, 15) }),
    ...(isOtherJump !== undefined && { info3: isOtherJump }),
    ...(otherAccount !== undefined && { info4: otherAccount }),
  }))
}

import { rsaEncryptWithKey } from '@/common/cipher/rsa'
import { get, post, put, withQuery } from '@/common/httpServiceZQ'
import type { Result } from '@/common/result'
import { takeOver } from '@/common/session'
import { read, write } from '@/common/storage'
import { settings } from '@/settings'

/** A password as the account service takes it when one is changed or set. */
export const sealedPassword = (password: string): string =>
  rsaEncryptWithKey(password, settings.keys.loginPublic) || ''

export const initPassword = (data: { idNumber: string; newPassword?: string }): Promise<Result<unknown>> =>
  put('/commons-oauth/user/password/init', { ...data, noToken: 1 }, { loading: true })

export const modifyPassword = (newPwd: string, oldPwd: string): Promise<Result<unknown>> =>
  post('/commons-oauth/user/password?_method=put', { newPwd, oldPwd }, { loading: true })

export const modifyPhoneNumber = (idNumber: string, name: string, phone: string, verifyCode: string) =>
  post('/commons-oauth/user/phone_id_number?_method=put', {
    idNumber,
    name,
    phone,
    verifyCode,
    userId: read('zqUserId'),
  })

export const sendSMS = (phone: string): Promise<Result<unknown>> =>
  get(withQuery('/commons-oauth/user/verifyCode/send/phone', { phone, noToken: 1 }), { noToken: 1 })

export const registOutPerson = (record: object): Promise<Result<unknown>> =>
  post('/quv-otp/user_out_persons', { ...record, noToken: 1 })

export interface PersonRecord {
  id?: string
  name?: string
  code?: string
  message?: string
  [member: string]: unknown
}
export const getUserInfo = (personId: string): Promise<Result<PersonRecord>> =>
  get(withQuery('/quv-otp/persons/personId', { personId }))

/** Turns the identity platform's data into a token. An account that is not bound yet leaves its binding code. */
export async function reqTokenByXKPData(data: object): Promise<Result<unknown>> {
  const reply = await post<{ access_token?: string; message?: string }>(
    '/commons-oauth/xkp/data/_convert/_jov',
    {
      ...data,
      client_id: settings.client.id,
      client_secret: settings.client.secret,
      deviceCode: read('deviceCodeNew'),
      ...(read('noDevice') !== true && { isValid: true }),
      noToken: 1,
    },
  )
  if (reply.success && reply.data.access_token) await takeOver({ access_token: reply.data.access_token })
  else {
    const code = reply.success ? reply.data.message : reply.message
    if (code && code !== 'nameCodeException') await write('nameCode', code)
  }
  return reply
}

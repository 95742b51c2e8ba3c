import { rsaEncryptWithKey } from '@/common/cipher/rsa'
import { autoZQHttpRequest } from '@/common/deviceHttpService'
import { get, post, withQuery } from '@/common/httpServiceZQ'
import { foundOf, refusalIn, type Result } from '@/common/result'
import { read } from '@/common/storage'
import { settings } from '@/settings'

/** A password as the account service takes it when one is changed or set. */
export const sealedPassword = (password: string): string =>
  rsaEncryptWithKey(password, settings.keys.loginPublic) || ''

export const initPassword = (data: { idNumber: string; newPassword?: string }): Promise<Result<unknown>> =>
  autoZQHttpRequest(true, '/commons-oauth/user/password/init', data, 'PUT').then(refusalIn)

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
  get(withQuery('/commons-oauth/user/verifyCode/send/phone', { phone, noToken: 1 }), {}, { anonymous: true })

export const registOutPerson = (record: object): Promise<Result<unknown>> =>
  post('/quv-otp/user_out_persons', { ...record, noToken: '1' })

interface PersonRecord {
  id?: string
  name?: string
  code?: string
  message?: string
  [member: string]: unknown
}
export const getUserInfo = (personId: string): Promise<Result<PersonRecord>> =>
  get<PersonRecord | undefined>(withQuery('/quv-otp/persons/personId', { personId })).then(foundOf)

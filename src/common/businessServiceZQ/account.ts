import { rsaEncryptWithKey } from '@/common/cipher/rsa'
import { autoZQHttpRequest } from '@/common/deviceHttpService'
import { autoHttpRequest, get, post, withQuery } from '@/common/httpServiceZQ'
import { done, foundOf, refusalIn, type Result } from '@/common/result'
import { personInfo, reqToken, takeOver, type Granted } from '@/common/session'
import { read, write } from '@/common/storage'
import { toast } from '@/platform/ui'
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

// --- Not called yet ---------------------------------------------------------------------------------------------

interface Registration {
  phoneNumber: string
  password: string
  name: string
  idNumber2: string
  [member: string]: unknown
}

/** Registers an outside person, signs in and binds this phone. The last step may fail without harm. */
export async function beginRegist(record: Registration): Promise<Result<'home'>> {
  const { phoneNumber, password, name, idNumber2: idNumber } = record
  const steps = [
    () => registOutPerson(record),
    () => reqToken({ account: phoneNumber, password }),
    () => modifyPhoneNumber(idNumber, name, phoneNumber, ''),
  ]
  for (const step of steps) {
    const reply = await step()
    if (!reply.success) return reply
  }
  await autoHttpRequest(false, 'user/device_code/', { deviceCode: read('deviceCodeNew'), idNumber }, 'PUT')
  return done('home')
}

/** Takes the signed-in person into the team and group of a scanned text, "team,group". */
export async function outWorkers(text: string): Promise<Result<unknown>> {
  const [teamId, groupId] = text.split(',')
  const reply = await autoHttpRequest(false, 'out_workers', { personId: personInfo()?.id, teamId, groupId })
  if (reply.success) toast('人员添加成功')
  return reply
}

/** A failure is told in the same place, in a sentence. */
const isBindingCode = (text: string) => /^[!-~]+$/.test(text) && text !== 'nameCodeException'

/** Turns the identity platform's data into a token. An account that is not bound yet leaves its binding code. */
export async function reqTokenByXKPData(data: object): Promise<Result<unknown>> {
  const reply = await autoZQHttpRequest<Granted & { message?: string }>(
    false,
    '/commons-oauth/xkp/data/_convert/_jov',
    {
      ...data,
      client_id: settings.client.id,
      client_secret: settings.client.secret,
      deviceCode: read('deviceCodeNew'),
      ...(read('noDevice') !== true && { isValid: true }),
    },
    'POST',
    { anonymous: true },
  )
  if (reply.success && reply.data.access_token) await takeOver(reply.data)
  else {
    const code = (reply.success ? reply.data.message : reply.message) ?? ''
    if (isBindingCode(code)) await write('nameCode', code)
  }
  return reply
}

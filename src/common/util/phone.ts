import { havePower } from '@/common/businessServiceZQ/permissions'
import { rsaDecryptWithKey } from '@/common/cipher/rsa'
import { get, withQuery } from '@/common/httpServiceZQ'
import { call, toast } from '@/platform/ui'
import { settings } from '@/settings'

/** The server gives phone numbers out encrypted only. */
export async function getCallPhone(personId: string): Promise<string | undefined> {
  const path = withQuery('/quv-otp/persons/personId/_encrypted_phone', { personId })
  const sealed = await get<string>(path, {}, { loading: true })
  return (sealed.success && rsaDecryptWithKey(sealed.data, settings.keys.phonePrivate)) || undefined
}

/** Calls the number that is found, for those who may. */
export async function dial(find: () => Promise<string | undefined>): Promise<void> {
  if (!havePower('PHONE:VIEW')) return toast('当前用户无拨打电话权限')
  const phone = await find()
  if (phone) call(phone)
  else toast('未获取到电话号码')
}
export const dailPersonPhone = (personId: string): Promise<void> => dial(() => getCallPhone(personId))

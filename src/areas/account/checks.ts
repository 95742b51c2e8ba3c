import { isTooLong } from '@/common/session'
import { idCardCheck, phoneCheck } from '@/common/util/validators'
import type { Check } from '@/composables/useAction'

export const phoneChecks = (phone: string): Check[] => [
  { when: !phone, toast: '手机号码不能为空' },
  { when: !phoneCheck(phone), toast: '手机号码输入错误' },
]

export const idNumberChecks = (idNumber: string): Check[] => [
  { when: !idNumber, toast: '身份证号码不能为空' },
  { when: !idCardCheck(idNumber), toast: '身份证号码有误' },
]

/** A password that the sign-in could not carry is refused before it is set. */
export const lengthCheck = (password: string): Check => ({
  when: isTooLong(password),
  toast: '密码过长，最多39个字符（中文占3个）',
})

import { expect, it } from 'vitest'
import { idCardCheck, phoneCheck } from './validators'

it.each(['13900000000', '19900000000'])('takes the phone number %s', text =>
  expect(phoneCheck(text)).toBe(true),
)
it.each(['12900000000', '1390000000', '139000000000', '1390000000a'])('refuses the phone number %s', text =>
  expect(phoneCheck(text)).toBe(false),
)
it.each(['99010119900230101x', '990101199001011234'])('takes the ID number %s', text =>
  expect(idCardCheck(text)).toBe(true),
)
it.each(['990101199013011234', '990101199001321234', '99010119900101123', '090101199001011234'])(
  'refuses the ID number %s',
  text => expect(idCardCheck(text)).toBe(false),
)

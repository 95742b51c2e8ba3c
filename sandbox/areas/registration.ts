/*
 * Signs up new people, resets and changes passwords, and ties phones and identity numbers to
 * accounts. The handlers check the text message code, the picture or the old password where they
 * ask for one, then find the person and write to the record in the world. Sealed values pass
 * through a helper that opens them or, failing that, takes them as they came. A refused step ends
 * the call, so the writes after it do not happen.
 */
import { rsaDecrypt } from '../../src/common/cipher/rsa'
import { openRoute, refuse, route, type Call } from '../server/routes'
import type { World } from '../world'
import type { Person } from '../world/people'
import { openPassword } from './accounts'

/** The code of every text message of the sandbox. */
const smsCode = '246810'
/**
 * The answer carries the code itself, so a tester can go on without a phone.
 */
const sent = { success: true, message: `验证码已发送（沙盒验证码 ${smsCode}）` }

const checkCode = (code: unknown) => String(code) === smsCode || refuse(400, '短信验证码错误')
/**
 * Falls back to the value as given when opening yields nothing, so forms may send the password
 * sealed or plain.
 */
const plain = (sealed: unknown) => openPassword(sealed) || String(sealed ?? '')

function checkPassword(password: string): string {
  // All four kinds must occur: eight letters and digits in both cases are still refused without a
  // special character.
  const kinds = [/\d/, /[a-z]/, /[A-Z]/, /[^\da-zA-Z]/]
  if (password.length < 8 || kinds.some(kind => !kind.test(password)))
    refuse(400, '密码需要由数字、大小写字母、特殊字符的组合，且不少于8位')
  return password
}
/**
 * The check runs before anything is assigned, so a refused password leaves the old one. Emptying
 * `checkItems` also removes the reminder that a default password sets.
 */
const setPassword = (person: Person, sealed: unknown) =>
  Object.assign(person, { password: checkPassword(plain(sealed)), checkItems: [] })
const byPhone = (world: World, phone: unknown): Person =>
  world.people.find(person => person.phone === phone) ?? refuse(400, '该手机号未注册')
const byIdNumber = (world: World, idNumber: unknown): Person =>
  world.people.find(person => person.idNumber === idNumber) ?? refuse(400, '该身份证号码未注册')

openRoute('GET', '/commons-oauth/user/verifyCode/send/phone', () => sent)

const openIdNumber = (sealed: unknown) => rsaDecrypt(String(sealed ?? '')) || String(sealed ?? '')
openRoute('POST', '/quv-otp/user_out_persons', ({ body, world }) => {
  checkCode(body.verificationCode)
  const [phone, idNumber] = [String(body.phoneNumber), openIdNumber(body.idNumber)]
  // The phone number becomes the account name below, so it must be free in both fields.
  if (world.people.some(person => person.phone === phone || person.account === phone))
    refuse(400, '该手机号已注册')
  if (world.people.some(person => person.idNumber === idNumber)) refuse(400, '该身份证号码已注册')
  // Numbers follow the length of the list: with 57 people the next gets 58, padded to 31 digits so
  // that an id has 32 characters with its letter. They stay unique as long as nobody is taken off
  // the list.
  const number = String(world.people.length + 1).padStart(31, '0')
  // The password is checked while this record is being built, before it is added, so a refused one
  // registers nobody.
  world.people.push({
    id: `P${number}`,
    userId: `U${number}`,
    account: phone,
    password: checkPassword(plain(body.password)),
    name: String(body.name),
    phone,
    idNumber,
    sex: '1',
    discriminator: 'OUT_PERSON',
    pool: 'INACTIVE',
    positionCategory: 'WORKER',
    checkItems: [],
    oauthCheckItems: [],
    roles: [],
    roleCodes: [],
    power: ['COMPANY:VIEW'],
    powerPC: [],
    position: [112.1, 28.2],
  })
  return { success: true, message: '注册成功' }
})

// --- passwords -----------------------------------------------------------------------------------------------------

const pictures = ['7K3M', 'P9XA', '4HTE']
/**
 * The colours contain `#`, which would cut a data URL short; encoding the whole drawing prevents
 * that.
 */
const picture = (text: string) =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="96" height="36"><rect width="96" height="36" fill="#eef2f7"/><text x="48" y="26" font-size="22" font-family="monospace" text-anchor="middle" fill="#33506e" transform="rotate(-4 48 18)">${text}</text></svg>`)}`
openRoute('GET', '/commons-oauth/checkCode/code/account/_string', ({ now }) => {
  // The time picks the picture: 8 % 3 gives key 2, the third text. The key goes out with the image
  // and comes back with the typed text, so nothing has to be remembered between the calls.
  const key = now % pictures.length
  return { key: String(key), images: picture(pictures[key]!) }
})
openRoute('GET', '/commons-oauth/checkCode/verify/_string', ({ query, world }) => {
  if (query.code?.toUpperCase() !== pictures[Number(query.key)]) refuse(400, '图形验证码错误')
  // Called for its refusal alone: an unknown phone gets no code.
  byPhone(world, query.phone)
  return { ...sent, proof: query.key }
})
openRoute('POST', '/commons-oauth/user/password/init/_web', ({ body, world }) => {
  checkCode(body.verifyCode)
  if (!body.code) refuse(400, '请先获取验证码')
  setPassword(byPhone(world, body.phone), body.newPassword)
  return { success: true, message: '密码重置成功' }
})
openRoute('PUT', '/commons-oauth/user/password/init', ({ body, world }) => {
  const person = byIdNumber(world, body.idNumber)
  if (body.newPassword) setPassword(person, body.newPassword)
  else Object.assign(person, { password: 'Moren#1234', checkItems: ['PASSWORD_NOT_CHANGE'] })
  return person.password
})
/** Safety officers give people of their unit the default password again. */
route('POST', '/commons-oauth/user/*', ({ path, world }) => {
  const [, personId] = /^\/commons-oauth\/user\/(\w+)\/password\/_default$/.exec(path) ?? []
  const person = world.people.find(each => each.id === personId) ?? refuse(404, '人员不存在')
  Object.assign(person, { password: 'Moren#1234', checkItems: ['PASSWORD_NOT_CHANGE'] })
  return person.password
})
route('POST', '/commons-oauth/user/password', ({ body, person }) => {
  // The old password is opened the same way as a new one, because the record holds it in plain
  // form.
  if (plain(body.oldPwd) !== person.password) refuse(400, '原密码错误')
  setPassword(person, body.newPwd)
  return { success: true, message: '密码修改成功' }
})

// --- bindings ------------------------------------------------------------------------------------------------------

route('POST', '/commons-oauth/user/phone_id_number', ({ body, person, world }) => {
  checkCode(body.verifyCode)
  if (person.idNumber !== body.idNumber) refuse(400, '身份证号码与账号不一致')
  // The person's own record is left out, so confirming the present number is no conflict.
  if (world.people.some(other => other !== person && other.phone === body.phone))
    refuse(400, '该手机号已被其他账号使用')
  // `account` keeps its value, so from here on it can differ from the phone number.
  person.phone = String(body.phone)
  return { success: true, message: '修改成功' }
})
const bindDevice = ({ body, person }: Call) => {
  checkCode(body.verifyCode)
  if (person.phone !== body.phone) refuse(400, '手机号与账号不一致')
  return { success: true }
}
route('PUT', '/commons-oauth/user/device_code/', bindDevice)
route('POST', '/quv-otp/valid/retired/info', ({ body, person }) => {
  // Mistakes are answered with `success: false` instead of a refusal, so the caller has to read
  // that field. The pool changes only after both checks.
  if (String(body.phoneCode) !== smsCode) return { success: false, message: '短信验证码错误' }
  if (person.idNumber !== body.idNumber) return { success: false, message: '身份证号码与账号不一致' }
  // From now on the person may sign in again.
  person.pool = 'INACTIVE'
  return { success: true, message: '验证通过' }
})
route('POST', '/quv-otp/bind/xkp/account', ({ body, person }) =>
  person.idNumber === body.idNumber
    ? { success: true, message: '绑定成功' }
    : { success: false, message: '身份证号码与账号不一致' },
)

/*
 * Compares the signed-in person's record with what work requires and leads them to the page where
 * the gap can be closed. Dialogs are awaited, the pages opened after them are not. setUserInfo
 * deals with one matter per call, the password before all else, and leaves only the case 'both' to
 * its caller.
 */
import { personInfo, type PersonInfo } from '@/common/session'
import type { PageHandle } from '@/platform/pages'
import { ask } from '@/platform/ui'

const rule = '按照Ostrel公司安全准入要求，请重新检查个人'
const noPower = '个人信息没有达到准入要求。'

const mustBeAdmitted = (person: PersonInfo) =>
  (person.discriminator === 'OUT_PERSON' && person.pool === 'WORKING') ||
  person.baseCharacter === 'COLLECTIVE'

/** What a person has to set right before work: the first password, then the data that admission asks for. */
export async function setUserInfo(page: PageHandle): Promise<'both' | undefined> {
  const person = personInfo()
  if (!person) return undefined
  if (person.checkItems?.includes('PASSWORD_NOT_CHANGE')) {
    const content = '按照信息安全要求，禁止使用默认密码，请重新设置'
    // There is no cancel button and the answer is not looked at: the password page opens however
    // the dialog ends.
    await ask({ title: '提示', content, confirmText: '设置密码', showCancel: false })
    void page.open('pages/comm/changePassword', { type: 'home' })
    return undefined
  }
  if (!mustBeAdmitted(person)) return undefined
  const items = person.oauthCheckItems ?? []
  const idPhone = items.includes('ID_NUMBER_MISSING') || items.includes('PHONE_INVALID')
  const photo = items.includes('PHOTO_INVALID')
  // No dialog here; the caller learns that identity or phone and the photo are wanting together.
  if (idPhone && photo) return 'both'
  if (!idPhone && !photo) return undefined
  const what = idPhone ? '身份证，电话号码' : '头像'
  const content = `${rule}${what}是否符合安全准入要求。${noPower}`
  if (!(await ask({ title: '提示', content, confirmText: '立即更新' }))) return undefined
  if (idPhone) void page.open('pages/comm/bindUserInfo', { isMeEnter: 1 })
  else void page.open('pages/comm/addUserFace')
  return undefined
}

/** Reminds of a record that lacks photo, political status or speciality. */
export async function goAddUserDataZQ(page: PageHandle): Promise<void> {
  // Only an explicit false reminds. A missing person or an unset flag asks nothing.
  if (personInfo()?.isFinishMessage !== false) return
  const question = { title: '提示', content: '您的个人信息不完整，请及时完善', cancelText: '跳过' }
  if (await ask(question)) void page.open('pages/comm/addUserDataZQ')
}

/*
 * Steps that fill in a contractor company's application, along with two that reach a team's page
 * or choose the responsible unit. Each works on the phone it is given and returns nothing, so a
 * journey strings them together in the order that it needs. The form has to be open before a
 * company is described, given papers or insured.
 */
import type { Phone } from './harness'
import { card, chooseDay, confirm, fromMenu, openRow, photographPaper, type } from './steps'

/** A paper of a company. */
export async function addCredential(phone: Phone, name: string): Promise<void> {
  await phone.page.getByRole('button', { name, exact: true }).locator('visible=true').click()
  await chooseDay(phone, '资质有效期')
  await photographPaper(phone)
  await type(phone, '请输入资质证书编号', `NO-${name}`)
  await confirm(phone)
}
export async function describeCompany(phone: Phone, name: string, shortName: string): Promise<void> {
  // Each key is the tail of a placeholder: 简称 is typed into the field that reads 请输入简称.
  const texts = {
    承包商名称: name,
    企业法人: '罗志',
    法人身份证号码: '990101198001010010',
    法人联系电话: '13800000009',
    注册地: '云溪市',
    简称: shortName,
    办公地址: '滨江路 2 号',
    统一社会信用代码: '914301000000000099',
  }
  for (const [field, text] of Object.entries(texts)) await type(phone, `请输入${field}`, text)
}
export async function insure(phone: Phone): Promise<void> {
  await phone.tap('新增保险')
  await type(phone, '请输入保险名称', '安澜财险')
  await type(phone, '请输入保险单号', 'BX1')
  await type(phone, '请输入保险额度', '500')
  await chooseDay(phone, '有效期')
  await photographPaper(phone)
  await confirm(phone)
}
export const openForm = async (phone: Phone) => {
  await fromMenu(phone, '承包商准入', 'pages/comm/contractorAdmittance')
}
/** The team at work, by way of somebody who waits to be admitted to it. */
export async function openTeam(phone: Phone): Promise<void> {
  await phone.tap('工作台')
  await phone.tap('人员准入')
  await card(phone, '吴新').first().click()
  await phone.page.getByRole('button', { name: '恒立电力施工一队' }).click()
  await phone.at('pages/comm/ranksDetail')
}
/** The unit of the grid company that answers for it. */
export const pickUnit = async (phone: Phone) => {
  await openRow(phone, '引入单位')
  const units = phone.page.getByRole('dialog')
  await units.getByRole('button', { name: '示例省电力公司', exact: true }).click()
  // Choosing in the dialog is not enough: the step ends only when the row itself names the unit,
  // so a save that follows finds it filled in.
  await phone.page.getByRole('button', { name: /引入单位.*示例省/ }).waitFor()
}

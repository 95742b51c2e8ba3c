import { glance, photograph, state, type Phone } from './harness'
import { card, inDialog, loseNetwork, openRow, type } from './steps'

interface Work {
  days: { id: string; state: string; content: string; directorName: string; [member: string]: unknown }[]
}
const daysOf = async (content: string) =>
  (await state<Work>('fieldwork')).days.filter(day => day.content.includes(content))

export async function dayOf(content: string) {
  const days = await daysOf(content)
  return days.find(day => day.state !== 'COMPLETED') ?? days.at(-1)!
}

export const dayWith = async (id: string) => (await daysOf('')).find(day => day.id === id)

/** How many photos the server has in these lists of the day. */
export async function countsOf(content: string, ...lists: string[]): Promise<number[]> {
  const day = await dayOf(content)
  return lists.map(list => (day[`${list}AttachmentIds`] as string[]).length)
}

/** How many photos of the ticket its members have there. */
export async function countOfMembers(content: string): Promise<number> {
  const { workers } = await dayOf(content)
  return (workers as { ticketAttachmentIds?: string[] }[]).flatMap(each => each.ticketAttachmentIds ?? [])
    .length
}

export async function openDay(phone: Phone) {
  await phone.tap('开工')
  await phone.at('pages/quorlin/daily/workFlow_zq')
  await phone.tap('知道了')
}

export async function takeStartPhotos(phone: Phone) {
  await photograph(phone, '票卡单', 2)
  await photograph(phone, '班前会及安全交底', 1)
}

/** Stays on the page instead of going to the offline one. */
export async function workOffline(phone: Phone) {
  await loseNetwork(phone)
  await phone.tap('取消')
  await phone.sees('无网络')
}

export async function startOffline(phone: Phone) {
  await openDay(phone)
  await workOffline(phone)
  await takeStartPhotos(phone)
  await phone.tap('离线提交')
  await phone.sees('离线保存成功')
}

/** On the form that hands a plan over: who leads it from now on, and who joins the team. */
export async function chooseTeam(phone: Phone, content: string, director: string, ...members: string[]) {
  await card(phone, content).getByRole('button', { name: '人员变更' }).click()
  await phone.at('pages/quorlin/daily/modifyTeam')
  await openRow(phone, '修改后工作负责人')
  await type(phone, '输入名字或账号搜索', director)
  await inDialog(phone).getByRole('button', { name: '查询' }).click()
  await inDialog(phone).getByText(director).click()
  await phone.tap('选择成员')
  for (const name of members) await inDialog(phone).getByText(name).click()
  await inDialog(phone).getByRole('button', { name: '确定' }).click()
  await phone.page.waitForTimeout(glance)
}

import { photograph, state, type Phone } from './harness'
import { loseNetwork } from './steps'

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

import type { Phone } from './harness'
import { fromMenu, pick } from './steps'

export const openTools = (phone: Phone): Promise<void> =>
  fromMenu(phone, '使用管理', 'pages/into/wmq/navigation/navigation')

/** A patrol of the team's first store, up to the tap that creates it. */
export async function beginPatrol(phone: Phone): Promise<void> {
  await openTools(phone)
  await phone.tap('巡视管理')
  await phone.at('pages/into/wmq/inspection/inspection')
  await phone.sees('没有更多了')
  await phone.tap('创建')
  await pick(phone, '选择巡视库房', '配电一班1号库房')
}

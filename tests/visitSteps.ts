import type { Phone } from './harness'
import { card } from './steps'

/** The form for a leader's visit. */
export const record = 'pages/quorlin/onDuty/leaderRecordAdd'

/** Opens the visit that was filed, to change it. */
export async function openFiled(phone: Phone) {
  await phone.tap('工作台')
  await phone.tap('督导记录管理')
  await phone.tap('已督导')
  await card(phone, '更换跌落式熔断器').getByRole('button', { name: '编辑' }).click()
  await phone.at(record)
}

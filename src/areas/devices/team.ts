import { askDeviceServer } from '@/common/deviceHttpService'
import type { DailyPlan } from '@/common/records'
import { toast } from '@/platform/ui'
import { getSmartDeviceList } from './wearables'

/** An order to the wearable devices of everybody on a plan. */
async function tellDevices(
  { directorId, personArray = [] }: DailyPlan,
  order: string,
  more: object,
  problem = '',
): Promise<void> {
  const people = [directorId, ...personArray.map(person => person.id)]
  const found = await getSmartDeviceList(people, { quiet: true })
  const devices = found.success ? found.data.flatMap(person => person.devices ?? []) : []
  for (const { deviceId: uuid } of devices) {
    const reply = await askDeviceServer(false, `/services/test/${order}`, { uuid, ...more }, 'POST')
    if (!reply.success && problem) toast(problem, { duration: 3000 })
  }
}

/** The devices speak to who wears them. */
export const playVoice = (plan: DailyPlan, messages: string): Promise<void> =>
  tellDevices(plan, 'playMessages', { messages })

export const startRecordings = (plan: DailyPlan): Promise<void> =>
  tellDevices(plan, 'startRecording', {}, '操作失败,请至设备详情页手动开启录像')
export const stopRecordings = (plan: DailyPlan): Promise<void> =>
  tellDevices(plan, 'stopRecording', {}, '操作失败,请至设备详情页手动关闭录像')

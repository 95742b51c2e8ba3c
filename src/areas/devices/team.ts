import { same } from '@/common/code'
import { autoBaseHttpRequest } from '@/common/deviceHttpService'
import { getPlans } from '@/common/businessServiceZQ/queries'
import type { DailyPlan } from '@/common/records'
import { ask, toast } from '@/platform/ui'
import { bindOrFree, getSmartDeviceList } from './wearables'

/** The wearable devices of everybody on a plan. */
async function devicesOfTeam({ directorId, personArray = [] }: DailyPlan): Promise<string[]> {
  const people = [directorId ?? '', ...personArray.map(person => person.id)]
  const found = await getSmartDeviceList(people, { quiet: true })
  return [...found.values()].flat().map(device => device.deviceId)
}

const tellDevices = async (plan: DailyPlan, path: string, more: object, problem = '') => {
  for (const uuid of await devicesOfTeam(plan)) {
    const reply = await autoBaseHttpRequest(false, `/services/test/${path}`, { uuid, ...more }, 'POST')
    if (!reply.success && problem) toast(problem, { duration: 3000 })
  }
}

/** The devices speak to who wears them. */
export const speakToTeam = (plan: DailyPlan, messages: string): Promise<void> =>
  tellDevices(plan, 'playMessages', { messages })

export const startRecordings = (plan: DailyPlan): Promise<void> =>
  tellDevices(plan, 'startRecording', {}, '操作失败,请至设备详情页手动开启录像')
export const stopRecordings = (plan: DailyPlan): Promise<void> =>
  tellDevices(plan, 'stopRecording', {}, '操作失败,请至设备详情页手动关闭录像')

/** After work the director's devices are freed, unless other work of today still needs them. */
export async function autoUnBindDevice({ directorId = '' }: DailyPlan): Promise<void> {
  const own = (await getSmartDeviceList([directorId])).get(directorId)
  if (!own?.length) return
  const plans = await getPlans(1)
  const open = plans.success
    ? plans.data.filter(
        plan =>
          same(plan.directorId, directorId) &&
          ['NOT_STARTED', 'WORKING', 'FINISHED'].includes(plan.state ?? ''),
      )
    : []
  if (!plans.success) {
    if (!(await ask({ content: '设备自动解绑失败，请确认是否解绑', confirmText: '解绑' }))) return
  } else if (open.some(plan => plan.state === 'NOT_STARTED')) {
    const content = '当前负责人今日仍有未开工作业，请确认是否解绑设备。解绑后请妥善保管并充电。'
    if (!(await ask({ title: '是否解绑设备？', content, confirmText: '解绑' }))) return
  } else if (open.length) return
  for (const { deviceId } of own) await bindOrFree(deviceId, directorId)
}

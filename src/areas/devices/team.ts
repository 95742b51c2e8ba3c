import { getPlanCamera, isWearable } from '@/common/businessServiceZQ/equipment'
import { same } from '@/common/code'
import { askDeviceServer } from '@/common/deviceHttpService'
import type { DailyPlan } from '@/common/records'
import { toast } from '@/platform/ui'
import { getSmartDeviceList, hadDevices, type PersonDevices } from './wearables'

/** This work is recorded from its start to its end. */
export const isRecorded = ({ workCharacter }: DailyPlan): boolean => same(workCharacter, '03')

/** Its director, and who works with him. */
export const teamOf = ({ directorId, personArray = [] }: DailyPlan): (string | undefined)[] => [
  directorId,
  ...personArray.map(({ id }) => id),
]

/**
 * Who on a plan wears which devices. When the server doesn't say it the second time either, the `problem` is told: whoever
 * works without devices reads nothing.
 */
export async function getWearers(plan: DailyPlan, problem = ''): Promise<PersonDevices[]> {
  const people = teamOf(plan)
  for (let tries = 0; tries < 2; tries++) {
    const found = await getSmartDeviceList(people, { quiet: true })
    if (found.success) return found.data
  }
  if (problem && (await hasWearables(plan))) toast(problem, { icon: 'fail', duration: 10_000 })
  return []
}

/** As far as anybody can tell without the device server. What was bound by scanning isn't among the plan's cameras. */
async function hasWearables(plan: DailyPlan): Promise<boolean> {
  // Only a recording concerns the others.
  const people = isRecorded(plan) ? teamOf(plan) : [plan.directorId]
  if (people.some(hadDevices)) return true
  const cameras = await getPlanCamera(plan.id)
  return cameras.success && cameras.data.some(({ cameraType }) => isWearable(cameraType))
}

/** An order to all of these devices. */
async function tellDevices(
  wearers: PersonDevices[],
  order: string,
  more: object,
  problem = '',
): Promise<void> {
  for (const { deviceId: uuid } of wearers.flatMap(person => person.devices ?? [])) {
    const reply = await askDeviceServer(false, `/services/test/${order}`, { uuid, ...more }, 'POST')
    if (!reply.success && problem) toast(problem, { duration: 3000 })
  }
}

/** The devices speak to who wears them. */
const playVoice = (wearers: PersonDevices[], messages: string) =>
  tellDevices(wearers, 'playMessages', { messages })

export async function startDevices(plan: DailyPlan): Promise<void> {
  const problem = isRecorded(plan) ? '操作失败,请至设备详情页手动开启录像' : ''
  const wearers = await getWearers(plan, problem)
  const told = '设备已启用，已开展远程监控，注意保护个人隐私，离开工作场所后请取下设备！'
  void playVoice(wearers, told)
  if (problem) void tellDevices(wearers, 'startRecording', {}, problem)
}

export function stopDevices(wearers: PersonDevices[]): void {
  void playVoice(wearers, '请妥善保管并充电')
  void tellDevices(wearers, 'stopRecording', {}, '操作失败,请至设备详情页手动关闭录像')
}

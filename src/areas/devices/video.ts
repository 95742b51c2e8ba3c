import { havePower } from '@/common/businessServiceZQ/permissions'
import { autoBaseHttpRequest } from '@/common/deviceHttpService'
import type { DailyPlan } from '@/common/records'
import { personInfo } from '@/common/session'
import { getPosition } from '@/common/util/positions'
import { now } from '@/platform/clock'
import type { PageHandle } from '@/platform/pages'
import { busy, toast } from '@/platform/ui'
import type { SmartDevice } from './wearables'

/** A device that reported so recently is only badly connected. */
const weakSignal = 7_200_000
const offline = '设备已离线，请与现场工作负责人联系。'

/** Why the live picture can't be watched. */
function problemOf(device: SmartDevice | undefined, day: DailyPlan | undefined): string | undefined {
  if (!havePower('CAMARASCENE:VIEW')) return '当前用户无查看视频权限。'
  if (day?.state === 'NOT_STARTED') return '当前计划未开工，不可进行远程监控！'
  if (day?.state === 'COMPLETED') return '当前计划已收工，不可进行远程监控！'
  if (day?.hasBindDevice === false) return '设备已解绑，请与现场工作负责人联系。'
  if (device?.isOnline) return undefined
  const isWeak = now() - (device?.updateTimestamp ?? -Infinity) < weakSignal
  return isWeak ? '设备因现场4G信号弱导致离线，请稍后再试。' : offline
}

let asked = -Infinity

/** Opens the live picture of a plan's device: nobody gets there without these checks. */
export async function playVideo(
  page: PageHandle,
  device: SmartDevice | undefined,
  day: DailyPlan | undefined,
  limit = false,
): Promise<void> {
  if (now() - asked < 1000) return
  asked = now()
  const problem = problemOf(device, day)
  if (problem) return toast(problem, { duration: 5000 })
  const here = await busy('加载中...', getPosition)
  if (!here.success) toast('定位获取失败，请稍后再试')
  if (!device || !day) return
  const path = `/cap/safeDevice/queryByCode/${encodeURIComponent(device.deviceId)}`
  const reply = await autoBaseHttpRequest<SmartDevice>(true, path, {}, 'GET')
  if (!reply.success && reply.why === 'unanswered') return
  const found = reply.success ? reply.data.result : undefined
  if (!found?.isOnline) return toast(offline, { duration: 5000 })
  const me = personInfo()
  void page.open('pages/comm/gbplayer', {
    param: {
      location: day.location,
      speciality: day.speciality,
      coverGroupId: day.groupId,
      coverGroupName: day.groupName,
      coverGroupPath: day.groupPath,
      planId: day.id,
      user: me?.id,
      username: me?.name ?? '',
      address: here.success ? here.data.location : null,
      uuid: device.deviceId,
      sipCode: found.sipCode,
      limit,
    },
  })
}

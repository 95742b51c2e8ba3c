import { same, type CodeLike } from '@/common/code'
import { autoBaseHttpRequest } from '@/common/deviceHttpService'
import { get, withQuery } from '@/common/httpServiceZQ'
import { dealZqTime, formatDate } from '@/common/public/dates'
import { personInfo } from '@/common/session'
import { today } from '@/platform/clock'
import { ask, toast } from '@/platform/ui'
import { bindOrFree, toldLong } from './wearables'

interface SafeDevice {
  deviceId: string
  /** Who has it. */
  receiver?: string
  isOnline?: boolean
  electricity?: CodeLike
}

/** Whether the person directs work that is under way today; nothing when it could not be found out. */
async function hasOpenWork(
  personId: string | undefined,
  directorName: string | undefined,
  groupId: string | undefined,
): Promise<boolean | undefined> {
  const path = withQuery('/quv-pla/extra/plans/_query', {
    page: 1,
    size: 10,
    directorName,
    period: dealZqTime(formatDate(today())),
    states: 'WORKING,FINISHED',
    periodType: 'DAILY',
    groundwireMode: 0,
    produceDeviceMode: 0,
    groupMode: 1,
    groupId,
  })
  const reply = await get<{ items?: { plan?: { directorId?: string } }[] }>(path, {}, { loading: true })
  if (!reply.success) return undefined
  return (reply.data?.items ?? []).some(({ plan }) => same(plan?.directorId, personId))
}

interface FullPerson {
  person?: { name?: string }
  organization?: { id?: string }
  team?: { id?: string }
  group?: { id?: string }
}

async function holderIsWorking(personId: string): Promise<boolean | undefined> {
  const path = withQuery('/quv-otp/extra/full_worker_persons/personId', { personId })
  const found = await get<FullPerson | null>(path)
  const holder = found.success ? found.data : undefined
  if (!holder?.person) return false
  return hasOpenWork(personId, holder.person.name, (holder.organization ?? holder.team ?? holder.group)?.id)
}

/** Binds a scanned wearable device to the user, or frees the user's own. Nobody loses a device during work. */
export async function scanDeviceCode(scanned: string): Promise<void> {
  const code = scanned.replace(/[\s()]+/, '')
  const path = `/cap/safeDevice/queryByCode/${encodeURIComponent(code)}`
  const reply = await autoBaseHttpRequest<SafeDevice>(true, path, {}, 'GET')
  const device = reply.success ? reply.data.result : undefined
  if (!device) {
    const why = reply.success ? '' : reply.message
    return toast(`绑定失败。${why}。二维码信息：${code}。`, toldLong)
  }
  const me = personInfo()
  if (same(device.receiver, me?.id)) {
    const content = '请确认是否解绑设备，解绑后请妥善保管并充电。作业中请勿解绑。'
    if (!(await ask({ title: '解绑设备', content, confirmText: '解绑' }))) return
    const working = await hasOpenWork(me?.id, me?.name, me?.organizationId ?? me?.groupId ?? me?.teamId)
    if (working === undefined) return
    if (working) return toast('解绑失败。您有未收工的作业，不可进行解绑。', toldLong)
    return bindOrFree(device.deviceId, me?.id)
  }
  if (device.receiver) {
    const working = await holderIsWorking(device.receiver)
    if (working === undefined) return
    if (working)
      return toast('绑定失败。当前设备正在被其它人使用，并且使用者有未收工的作业，不可进行绑定。', toldLong)
  }
  const told = device.isOnline
    ? `电量${device.electricity}%。设备已启用，已开展远程监控，注意保护个人隐私，离开工作场所后请取下设备！`
    : '设备已离线，请确认设备运行状态。如您已在充电，开始应用后请注意个人隐私，离开工作场所后请取下设备。'
  await bindOrFree(device.deviceId, me?.id, told)
}

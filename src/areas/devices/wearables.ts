import { codeText, type Code } from '@/common/code'
import { autoBaseHttpRequest } from '@/common/deviceHttpService'
import { emit } from '@/common/events'
import { put, type Options } from '@/common/httpServiceZQ'
import { toast } from '@/platform/ui'

export interface SmartDevice {
  deviceId: string
  deviceName?: string
  cameraName?: string
  deviceType?: Code
  isOnline?: boolean
  /** When it last reported. */
  updateTimestamp?: number
  sipCode?: string
}

/** The wearable devices of these persons, by their ids; none when the device server does not answer. */
export async function getSmartDeviceList(
  personIds: string[],
  options?: Options,
): Promise<Map<string, SmartDevice[]>> {
  const ids = [...new Set(personIds.filter(Boolean))]
  if (!ids.length) return new Map()
  const reply = await put<{ result?: { personId: string; devices?: SmartDevice[] }[] }>(
    '/smartDevice/services/device/list/person',
    ids,
    options,
  )
  const found = (reply.success && reply.data?.result) || []
  return new Map(found.map(({ personId, devices = [] }) => [codeText(personId), devices]))
}

export const toldLong = { duration: 10_000 }
const careful = '当前设备已解绑，请妥善保管并充电！'

/** Gives a free device to a person, or takes the person's own back. */
export async function bindOrFree(deviceId: string, personId = '', told = careful): Promise<void> {
  const path = `/services/device/bindDevice/${encodeURIComponent(deviceId)}/${encodeURIComponent(personId)}`
  const reply = await autoBaseHttpRequest(true, path, {}, 'POST')
  if (!reply.success) return void (reply.message && toast(reply.message, toldLong))
  toast(`${reply.data.message ?? '操作成功'}！${told}`, toldLong)
  emit('updateHomeDailyData')
}

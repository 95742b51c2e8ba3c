import { askDeviceServer } from '@/common/deviceHttpService'
import { recordOpenings } from '@/common/locationSaveHelper/openings'
import { personInfo } from '@/common/session'
import { change } from '@/common/storage'
import { addressOf } from '@/common/util/addresses'
import { getLocationStorageInfo, getPosition } from '@/common/util/positions'
import { now } from '@/platform/clock'
import { toast } from '@/platform/ui'
import { unLockByName } from './lockUtil'

const refusal = { icon: 'fail' } as const

/** So that the last known position is where the person stands now. */
async function locate(): Promise<void> {
  const fix = await getPosition()
  if (fix.success && !fix.data.location) await addressOf(fix.data)
}

/** Opens the padlock with this code, if the server allows it to the user. Each try is put on record, also a failed one. */
export async function openPadlock(qrCode: string): Promise<void> {
  const operator = personInfo()?.id
  const path = `/zhihui/zhLock/openLock/${encodeURIComponent(qrCode)}`
  const allowed = await askDeviceServer<unknown>(true, path, { userId: operator }, 'GET')
  if (!allowed.success) return void (allowed.why === 'refused' && toast(allowed.message, refusal))
  if (!allowed.data.result)
    return toast(`当前设备无法开锁，请联系运维人员补充必要信息 二维码：${qrCode}`, refusal)
  void locate()
  const opening = await unLockByName(qrCode.slice(4, 6), qrCode.slice(4, 12))
  if (!opening) return
  if (!opening.success) toast(`开锁失败请联系管理员${qrCode}`, refusal)
  const place = getLocationStorageInfo()
  const record = {
    qrCode,
    operator,
    longitude: place?.longitude,
    latitude: place?.latitude,
    location: place?.location || undefined,
    electricity: opening.data?.power,
    openTimestamp: now(),
  }
  await change('lockOpenings', all => [...all, record]).catch(() => undefined)
  void recordOpenings()
}

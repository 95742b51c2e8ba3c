import { binding, isWearable, unbinding } from '@/common/businessServiceZQ/equipment'
import { getPlanTicketInfo } from '@/common/businessServiceZQ/tickets'
import { same, type CodeLike } from '@/common/code'
import { askDeviceServer } from '@/common/deviceHttpService'
import { post, withQuery } from '@/common/httpServiceZQ'
import { reached } from '@/common/operation'
import { useSend } from '@/composables/useSend'
import type { PageHandle } from '@/platform/pages'
import { queryJson } from '@/platform/pages'
import { scanCode } from '@/platform/scan'
import { ask, toast } from '@/platform/ui'
import type { PlanRow } from './planRow'

interface Device {
  deviceId: string
  deviceName?: string
  deviceType?: CodeLike
  sipCode?: string
}

/** An edge box belongs to the day, everything else to the whole plan. */
async function toggleDevice(row: PlanRow, device: Device): Promise<boolean> {
  if (isWearable(device.deviceType)) {
    toast('操作无效！智能穿戴设备，需要在首页-快捷操作-设备绑定中进行扫码绑定。', { duration: 8000 })
    return false
  }
  const bound = row.cameras.some(camera => same(camera.cameraId, device.deviceId))
  const what = bound ? '解绑' : '绑定'
  const cameraName = device.deviceName || '便携终端'
  if (!(await ask({ title: `${what}设备`, content: `设备:${cameraName}`, confirmText: what }))) return false
  const planId = (same(device.deviceType, '28') && row.day?.id) || row.id
  const { deviceType: cameraType, sipCode, deviceId: cameraId } = device
  const camera = { cameraType, sipCode, cameraName, cameraId, dataSource: 'quv-app' }
  await useSend(() => (bound ? unbinding(planId, cameraId) : binding(planId, [camera])))()
  // A refused choice came from a list that was no longer right.
  return true
}

/** A text that no device has may be a ticket's number; only the user can tell. */
async function bindTicket(row: PlanRow, ticketNo: string): Promise<boolean> {
  const content = `没有找到此设备。是否作为工作票号绑定到该作业？\n${ticketNo}`
  if (!(await ask({ title: '绑定工作票', content, confirmText: '绑定' }))) return false
  const path = withQuery('/quv-pla/plans/planId/tickets/_bind', { planId: row.day?.id })
  await useSend(() => ({
    send: () => post(path, [ticketNo]),
    ...reached(
      () => getPlanTicketInfo(row.plan.dataSource, row.id),
      all => all.some(ticket => same(ticket.ticketNo, ticketNo)),
    ),
    done: '绑定成功',
  }))()
  return true
}

/** Binds what was scanned to a plan. True when something changed. */
export async function scanAndBind(page: PageHandle, row: PlanRow): Promise<boolean> {
  const code = await scanCode()
  if (!code) return false
  if (queryJson<{ devType?: string }>(code)?.devType === 'helmet') {
    if (row.cameras.some(camera => same(camera.cameraType, '28')))
      void page.open('pages/quorlin/daily/digitalTerminal', { planId: row.day?.id, code })
    else toast('该作业计划未先扫描绑定智能终端，无法绑定安全帽')
    return false
  }
  const path = `/cap/safeDevice/queryByCode/${encodeURIComponent(code)}`
  const found = await askDeviceServer<Device>(true, path, {}, 'GET')
  if (found.success && found.data.result) return toggleDevice(row, found.data.result)
  // Only a server that does not know the code says so; a failed question says nothing.
  if (found.success || [200, 404].includes(found.status ?? 0)) return bindTicket(row, code)
  if (found.why === 'refused') toast(found.message, { icon: 'fail' })
  return false
}

/*
 * Turns scanned text into the page that belongs to it. The form of the text is judged first: a
 * person's code goes to the people lookup, everything else to the device server, whose `type`
 * picks the page. Tickets are the last resort, tried when that server gives no id or a type
 * without a page here. A person found by code or as the holder of a device ends in
 * queryDailyPlans. Wherever gotNoAnswer holds, the search stops without calling the code unknown.
 */
import { findPlans } from '@/areas/plans/findPlans'
import { askDeviceServer, autoZQHttpRequest } from '@/common/deviceHttpService'
import { withQuery } from '@/common/httpServiceZQ'
import { openPerson } from '@/common/pages'
import { formatDate } from '@/common/public/dates'
import { personInfo } from '@/common/session'
import { same, type CodeLike } from '@/common/code'
import { gotNoAnswer } from '@/common/result'
import { isPersonCode, personByCode } from '@/components/pickers/people'
import { today } from '@/platform/clock'
import type { PageHandle } from '@/platform/pages'
import { toast } from '@/platform/ui'

const unknown = (what: string, text: string) =>
  toast(`数据异常，查不到相关信息。${what}：${text}`, { duration: 5000 })

/** The page of a person's plans, opened on today's when there are any. */
async function queryDailyPlans(page: PageHandle, person: { id: string; name?: string }, applianceId = '') {
  const day = formatDate(today())
  const reply = await findPlans(
    { page: 1, size: 20, offset: 0 },
    {
      beginDate: day,
      endDate: day,
      directorId: person.id,
      periodType: 'WHOLE',
      groupMode: 1,
      groupId: personInfo()?.currentOrgId,
    },
  )
  if (!reply.success) return
  // With an appliance the page starts at index 1, otherwise at 0. One plan today is enough to
  // select tab 1; a failed search has returned before and opens nothing.
  void page.open('pages/quorlin/daily/infoIdentify', {
    personId: person.id,
    pageIndex: applianceId ? 1 : 0,
    selTab: reply.data.rows.length ? 1 : 0,
    name: person.name,
    applianceId,
  })
}

async function scanTickNo(page: PageHandle, text: string) {
  const path = withQuery('/quv-pla/tickets/ticketNo/_no', { ticketNo: text })
  const ticket = await autoZQHttpRequest<{ id?: string }>(true, path, {}, 'GET')
  if (gotNoAnswer(ticket)) return
  if (ticket.success && ticket.data?.id)
    void page.open('pages/into/workEquipment/workAppliance/work-detail-TN', { item: ticket.data })
  else unknown('二维码信息', text)
}

interface DeviceInfo {
  id?: string
  type?: string
  data?: { id?: string; deviceType?: CodeLike }
}

const tool = 'pages/into/wmq/applianceDetail/applianceDetail'

async function openDevice(page: PageHandle, id: string, type: CodeLike, text: string) {
  // Both checks stand before the request, so these types never cost a question about the holder.
  if (same(type, '21') || same(type, '28')) return toast('该设备类型不支持查看', { duration: 3000 })
  if (same(type, '0')) return void page.open(tool, { applianceId: id })
  const path = `/services/device/person/info/${encodeURIComponent(id)}`
  const holder = await askDeviceServer<{ id?: string; name?: string }>(false, path, {}, 'GET')
  if (gotNoAnswer(holder)) return
  if (!holder.success) return unknown('异常编号', text)
  const person = holder.data.result
  // The holder's plans open with the appliance id along. A device without a holder shows its own
  // page, which also gets the scanned text.
  if (person?.id) await queryDailyPlans(page, { id: person.id, name: person.name }, id)
  else void page.open(tool, { applianceId: id, qrCode: text })
}

/** Opens what a scanned code stands for: a person, a device, a lock, a door or a ticket. */
export async function recognise(page: PageHandle, scanned: string): Promise<void> {
  const text = scanned.replace(/[\s()]+/, '')
  // Eleven characters with a leading 0, such as 01234567890, go to the device server even where
  // isPersonCode accepts them.
  const isPerson = isPersonCode(text) && !(text.length === 11 && text.startsWith('0'))
  if (isPerson) {
    const found = await personByCode(text)
    if (gotNoAnswer(found)) return
    if (found.success && found.data?.personId)
      return queryDailyPlans(page, { id: found.data.personId, name: found.data.name })
    // A person's code that finds nobody ends here; it is not tried as a device or a ticket.
    return unknown('二维码信息', text)
  }
  const path = `/services/device/info/${encodeURIComponent(text)}`
  const reply = await askDeviceServer<DeviceInfo>(true, path, {}, 'GET')
  if (gotNoAnswer(reply)) return
  // A refusal counts as nothing found, so `id` stays undefined and the ticket lookup gets its
  // turn.
  const found = reply.success ? reply.data.result : undefined
  const { id, type, data } = found ?? {}
  if (!id) return scanTickNo(page, text)
  if (type === 'DEVICE') return openDevice(page, id, data?.deviceType, text)
  if (type === 'PERSON') return void openPerson(page, id)
  // Locks and doors are opened by the id inside `data`, devices and persons by the outer one.
  if (type === 'LOCK') return void page.open('pages/quorlin/smartLock/lockDetail', { id: data?.id })
  if (type === 'DOOR') return void page.open('pages/quorlin/smartLock/gmDetail', { id: data?.id })
  return scanTickNo(page, text)
}

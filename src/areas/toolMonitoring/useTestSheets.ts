/*
 * Leads from a tool's test to its report: `fcType` picks the page, the server is asked whether a
 * report exists, and a toast answers where nothing can be opened.
 */
import { hasTaskReport } from '@/areas/toolReports/sheet'
import { sheetPageOf } from '@/areas/toolReports/sheets'
import { done } from '@/common/result'
import { usePage } from '@/platform/pages'
import { busy, toast } from '@/platform/ui'

export interface ToolTest {
  fcId?: string
  fcType?: string
  facilityTypeId?: string
  /** The report's id. */
  speechId?: string
}

/** Opens the sheet of a test, where there is one. */
export function useTestSheets() {
  const page = usePage()
  return async ({ fcId = '', fcType = '', facilityTypeId = '', speechId = '' }: ToolTest) => {
    const sheet = sheetPageOf(fcType)
    // The defaults above replace undefined alone; `??` turns a null into '' as well.
    const query = { fcId, facilityTypeId: facilityTypeId ?? '', reportId: speechId ?? '' }
    // A type without a sheet costs no request and ends in the last toast.
    const reply = sheet ? await busy('加载中...', () => hasTaskReport(query)) : done(false)
    if (!reply.success) toast(reply.message || '试验报告加载失败')
    else if (sheet && reply.data) await page.open(sheet, query)
    else toast('该试验记录下没有实验报告', { icon: 'fail' })
  }
}

import type { ToolUnit } from '@/areas/tools/useToolPages'
import { usePage, type PagePath } from '@/platform/pages'

/**
 * Tables of one figure, whose total opens, too. The name of a unit that was unfolded leads to a page of its own, with
 * the conditions `kept`.
 */
export function useLedger(route: PagePath) {
  const page = usePage()
  const { orgId, orgName, statuss = '', voltages = '' } = page.query
  const own = { statuss, voltages }
  return {
    page,
    /** What the page was opened with. */
    own: { ...own, orgId },
    ledger: {
      total: orgName || '总数',
      heading: '单位名称',
      totalOpens: true,
      keeps: true,
      openName: (unit: ToolUnit, kept: object = {}) =>
        page.open(route, { orgName: unit.name, orgId: unit.id, ...own, ...kept }),
    },
  }
}

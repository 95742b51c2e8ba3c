import { usePage } from '@/platform/pages'

/** A unit whose tools or stores are listed. */
export interface ToolUnit {
  id: string
  name: string
}

/** What a list of tools is limited to. Several codes or ids are joined by ",". */
export interface ToolConditions {
  /** States of `toolState`. */
  statuss?: string
  stationIds?: string
  categoryIds?: string
  stationTypes?: string
  voltages?: string
  isComplete?: string
  anqijuIs?: string
}

/** Where the figures and scans of all tool pages lead. */
export function useToolPages() {
  const page = usePage()
  return {
    tool: (applianceId: string) =>
      page.open('pages/into/wmq/applianceDetail/applianceDetail', { applianceId }),
    /** The tools that a figure counts; `what` names them. */
    tools: ({ id, name }: ToolUnit, what: string, conditions: ToolConditions) =>
      page.open('pages/into/wmq/applianceManage/applianceManage', {
        hide: 1,
        title: `${name}-${what}器具详情`,
        orgId: id,
        ...conditions,
      }),
    /** The stores of a unit; "0" lists those that were not patrolled. */
    stations: ({ id }: ToolUnit, conditions: { anqijuType?: string; yesXun?: string } = {}) =>
      page.open('pages/into/wmq/warehouse/list/list', { action: 2, id, ...conditions }),
  }
}

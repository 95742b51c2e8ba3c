import { usePage } from '@/platform/pages'

/** A unit whose tools or stores are listed. */
export interface ToolUnit {
  id: string
  name: string
}

/** What a list of tools is limited to. Several codes or ids are joined by ",". */
interface ToolConditions {
  /** States of `toolState`. */
  statuss?: string
  stationIds?: string
  categoryIds?: string
  stationTypes?: string
  voltages?: string
  isComplete?: string
  anqijuIs?: string
}

/** A unit of a table, or a store among them: nothing lies below it. */
type Place = ToolUnit & { subNum?: number }
export const placeOf = ({ id, subNum }: Place) => (Number(subNum) > 0 ? { orgId: id } : { stationIds: id })
/** All stores but those of test centres. */
export const ownStores = '0,2,3,4'

/** Where the figures and scans of all tool pages lead. */
export function useToolPages() {
  const page = usePage()
  return {
    tool: (applianceId: string) =>
      page.open('pages/into/wmq/applianceDetail/applianceDetail', { applianceId }),
    /** The tools that a figure counts; `what` names them. */
    tools: ({ id, name }: ToolUnit, what: string | undefined, conditions: ToolConditions) =>
      page.open('pages/into/wmq/applianceManage/applianceManage', {
        hide: 1,
        ...(what !== undefined && { title: `${name}-${what}器具详情` }),
        ...(!conditions.stationIds && { orgId: id }),
        ...conditions,
      }),
    /** The requisitions of a unit or a store that are under way. */
    requisitions: (place: Place) =>
      page.open('pages/into/wmq/collectNumber/collectNumber', {
        hide: 1,
        title: `${place.name}-领用单详情`,
        ...placeOf(place),
      }),
    /** The stores of a unit; "0" lists those that were not patrolled. */
    stations: ({ id }: ToolUnit, conditions: { anqijuType?: string; yesXun?: string } = {}) =>
      page.open('pages/into/wmq/warehouse/list/list', { action: 2, id, ...conditions }),
  }
}

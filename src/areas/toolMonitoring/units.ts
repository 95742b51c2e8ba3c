import type { ToolServerUser } from '@/common/into/userInfo'
import type { Counted, Figure } from '@/components/card/CountTable.vue'

/** A unit as the tool server's figures name it. */
interface WatchedUnit {
  orgName?: string
  /** By this name the server wants to hear of it again. */
  cityName?: string
  path?: string
  objId?: string
  bmxz?: string
}
/** Its figures stand in further members. */
export type UnitCount = WatchedUnit & Counted & { [figure: string]: Figure }

/** What a unit holds itself is listed by a path of its own. */
const head = '局本部'

/** The path that leads from a unit's figures to their list. Stores and tools differ in what counts as a head office. */
export function listPath(
  { orgName = '', path = '' }: WatchedUnit,
  { isSyzx }: ToolServerUser,
  { stores = false, unfolded = false } = {},
): string {
  const isHead = stores ? orgName === head || (isSyzx && !unfolded) : orgName.includes(head) || isSyzx
  return isHead && path ? `${path}/${head}` : path
}

/** The share that the server gives; where it gives none, as for the sum of all units, it follows from the counts. */
export const percent = (share: Figure, part: Figure, whole: Figure): string =>
  `${share || (Number(whole) ? ((100 * Number(part ?? 0)) / Number(whole)).toFixed(2) : '0.00')}%`

/** A share, and what is left of the whole where there is one, as the bars of a chart tell them. */
export const shareText = (share: Figure): string => Number(share ?? 0).toFixed(2)
export const restText = (share: Figure, whole: Figure): string =>
  Number(whole) ? (100 - Number(share ?? 0)).toFixed(2) : '0'

/** Months as conditions: "05", or a year for the whole of it. */
export const months = Array.from({ length: 12 }, (_, at) => ({
  name: `${at + 1}月`,
  value: String(at + 1).padStart(2, '0'),
}))
export const periodOf = (time = '') => ({
  nextExpTimeType: time.length === 4 ? 'yyyy' : 'yyyy-mm',
  nextExpTimeFormat: time,
})

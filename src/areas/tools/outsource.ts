import { wmqRequest } from '@/common/into/wmqApi'

/** How the tools of contractors' teams stand, by the member that counts them. */
export const outsourceStates = {
  yesUse: '可使用',
  baoshen: '报审中',
  toExp: '即将到期',
  unExp: '超期未检',
  toOverdue: '即将过期',
  overdue: '已过期',
}
export type OutsourceCounts = Partial<Record<keyof typeof outsourceStates, number>>

export const outsourcePath = '/wmq/api/stat/wfb/applianceStatus'
export const outcourceStats = () => wmqRequest.get<OutsourceCounts[] | undefined>(outsourcePath)

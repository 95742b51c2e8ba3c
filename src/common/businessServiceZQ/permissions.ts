import { peek } from '@/common/storage'
import { settings } from '@/settings'

/** Codes of the mobile menus. */
export const havePower = (code: string): boolean => peek('quv_power')?.includes(code) ?? false

/** Codes of the statistics pages' roles. */
export const havePowerPC = (code: string): boolean => peek('quv_powerPC')?.includes(code) ?? false

/** Leaders see statistics and the work of others; everybody else their own. */
export function getIsLeader(): boolean {
  const person = peek('personInfo')
  if (!person) return false
  const path = person.organizationPath?.split('/') ?? []
  const inLeadersOrganization = path.length > 3 && path[2] === settings.leaderOrganizationId
  return (
    !!person.isSafetyDept ||
    inLeadersOrganization ||
    (person.discriminator === 'MAIN_PERSON' && havePower('REPORT_APP:VIEW'))
  )
}

/** Whether the person negative list offers its operation button. */
export const isShowRYFMQD = (): boolean =>
  peek('personInfo')?.userRole?.join().includes('SAFETY_DEPT') ?? false

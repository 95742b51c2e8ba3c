import { peek } from '@/common/storage'

/** Codes of the mobile menus. */
export const havePower = (code: string): boolean => peek('quv_power')?.includes(code) ?? false

/** Codes of the statistics pages' roles. */
export const havePowerPC = (code: string): boolean => peek('quv_powerPC')?.includes(code) ?? false

export const getIsLeader = (): boolean =>
  peek('personInfo')?.discriminator === 'MAIN_PERSON' && havePower('REPORT_APP:VIEW')

/** Whether the person negative list offers its operation button. */
export const isShowRYFMQD = (): boolean =>
  peek('personInfo')?.userRole?.join().includes('SAFETY_DEPT') ?? false

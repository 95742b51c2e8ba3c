import { havePower } from '@/common/businessServiceZQ/permissions'
import type { PagePath } from '@/platform/pages'

export interface MeEntry {
  title: string
  icon: string
  path?: PagePath
  query?: Record<string, unknown>
  /** What it does instead of opening a page. */
  action?: string
}

const password: MeEntry = { title: '修改密码', icon: 'lock', path: 'pages/comm/changePassword' }
const roles: MeEntry = { title: '我的角色', icon: 'key', action: 'role' }
const binding: MeEntry = {
  title: '修改绑定信息',
  icon: 'call',
  path: 'pages/comm/bindUserInfo',
  query: { isMeEnter: 1 },
}
const record: MeEntry = { title: '个人信息完善', icon: 'wzxz', path: 'pages/comm/addUserDataZQ' }
const offline: MeEntry = {
  title: '离线数据查看',
  icon: 'offline',
  path: 'pages/quorlin/offLine_myBusiness_zq',
}
const about: MeEntry = { title: '下载分享及检测更新', icon: 'download', path: 'pages/comm/about' }
const policy: MeEntry = { title: '用户协议及隐私政策', icon: 'info', action: 'policy' }

export const meEntries = (): MeEntry[] => [
  { title: '组织切换', icon: 'switch', path: 'pages/comm/cutRanks' },
  password,
  { title: '个人档案', icon: 'szrgl', action: 'info' },
  roles,
  binding,
  record,
  offline,
  { title: '错误信息查看', icon: 'warn', path: 'pages/comm/errorMessagePage' },
  about,
  policy,
]

/** For who has no team yet. */
export const restrictedEntries = (): MeEntry[] => [
  ...(havePower('COMPANY:VIEW')
    ? [
        {
          title: '队伍查询',
          icon: 'dwcx',
          path: 'pages/quorlin/count/contractorCount/contractorCountList' as const,
          query: { pageType: 1, POOL: 'INACTIVE,FREELY,WORKING' },
        },
      ]
    : []),
  { title: 'VelmarHVR', icon: 'hvr', action: 'HVR' },
  { title: '个人档案（队伍加入与变更）', icon: 'szrgl', action: 'info' },
  password,
  binding,
  record,
  roles,
  offline,
  about,
  policy,
]

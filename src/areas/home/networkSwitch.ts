import { getEnvironment } from '@/platform/environment'
import { networkType } from '@/platform/network'
import type { PageHandle } from '@/platform/pages'
import { topPage } from '@/platform/pages'
import { pause } from '@/platform/patience'
import { ask } from '@/platform/ui'

export const noNetwork = '建议重启网络或开关飞行模式'

/**
 * One question about the network at a time, whichever page asks, and only as long as the network stays so. Inside the
 * enterprise platform nobody is asked.
 */
let asking = false
export async function askOnce(page: PageHandle, connected: boolean, content: string): Promise<boolean> {
  if (asking || getEnvironment() === 'WX') return false
  asking = true
  let stop = () => {}
  const outdated = new Promise<void>(resolve => {
    stop = page.on('onNetworkStatusChange', now => now !== connected && resolve())
  })
  try {
    return await ask({ title: '温馨提示', content }, outdated)
  } finally {
    stop()
    asking = false
  }
}

const offlinePage = 'pages/quorlin/offLine_myBusiness_zq'
const offlineWork = ['workFlow_zq', 'dealDutyPlan', 'leaderRecordAdd', 'addDutyQuestion']

/** Offers the offline page when the network stays away. */
export async function offerOffline(page: PageHandle): Promise<void> {
  await pause(3000)
  const stays = (await networkType()) === 'none'
  const here = topPage()?.path ?? ''
  if (!stays || page.closed || here === offlinePage) return
  const works = offlineWork.some(name => here.includes(name))
  const content = `是否切换到离线状态,点击"确定"会离开当前页面,点击"取消"停留在当前页面，当前页面提交${works ? '依然[有效]' : '[无效]'}`
  if (await askOnce(page, false, content)) page.restartAt(offlinePage)
}

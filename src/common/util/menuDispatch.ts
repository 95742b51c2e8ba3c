/*
 * Decides what a tap on a workbench entry does. The entry's text is looked up among the special
 * handlers, which open other apps, ask for a choice or check something first; other entries go
 * straight to their address. A flag shared by all special entries keeps a second tap from starting
 * a handler twice.
 */
import type { MenuItem } from '@/common/businessServiceZQ/menu'
import { getIsLeader } from '@/common/businessServiceZQ/permissions'
import { teamControl } from '@/common/businessServiceZQ/plans'
import { personInfo } from '@/common/session'
import type { PageHandle } from '@/platform/pages'
import { actionSheet, toast } from '@/platform/ui'
import { settings } from '@/settings'
import { jumpSmallProgram, openDPQ, openLWT, openOtherAppUrl } from './otherApps'

const terminalLinks = {
  定位监控: 'safety://bdlocaiton',
  视频监控: 'safety://video',
  风险提示: 'safety://risk',
  告警: 'safety://wran',
}

async function chooseTerminal(): Promise<void> {
  const names = Object.keys(terminalLinks) as (keyof typeof terminalLinks)[]
  const chosen = await actionSheet(names)
  // The first choice has index 0, so a cancelled sheet has to be told apart by undefined and not
  // by a falsy value.
  if (chosen !== undefined && !(await openOtherAppUrl(terminalLinks[names[chosen]!])))
    toast('本机未安装安全终端应用')
}

/** Entries that do more than open their page. */
const special: Record<string, (page: PageHandle, item: MenuItem) => unknown> = {
  VelmarHVR: () => jumpSmallProgram(settings.miniProgram),
  Velmar应急: openDPQ,
  Velmar调度: openLWT,
  安全终端: chooseTerminal,
  班组管控: page => teamControl(page),
  // The page opens just when teamControl gives a truthy result.
  低压抢修: async (page, item) => (await teamControl(page, '低压抢修')) && page.openAddress(item.url),
  检查结果录入: page =>
    personInfo()?.positionCategory?.includes('LEADER')
      ? page.open('pages/quorlin/onDuty/leaderRecordAdd', { type: 3 })
      : page.open('pages/quorlin/onDuty/dealDutyPlan', { type: 0, barTitle: '检查结果录入' }),
}

let opening = false

/** Opens an entry of the workbench. A second tap while it opens does nothing. */
export async function jumpMenuPage(page: PageHandle, item: MenuItem): Promise<void> {
  if (opening) return
  const own = special[item.text]
  if (own) {
    opening = true
    try {
      // The lock lasts until the handler settles, but one second at most. A handler waiting
      // longer, for instance on an action sheet, carries on while taps work again.
      await Promise.race([
        own(page, item),
        new Promise(resolve => page.after(1000, () => resolve(undefined))),
      ])
    } finally {
      // Runs after a failure too; otherwise one failing handler would block the special entries
      // for good.
      opening = false
    }
    return
  }
  // Someone who is no leader gets the entry's own address for them, or the common one where that
  // is missing or empty.
  const url = (!getIsLeader() && item.noLeaderUrl) || item.url
  if (url) void page.openAddress(url)
  else toast('功能正在完善中', { duration: 1500 })
}

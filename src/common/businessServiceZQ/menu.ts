import { same } from '@/common/code'
import { get, put } from '@/common/httpServiceZQ'
import { refusalIn, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { peek, write } from '@/common/storage'
import { getEnvironment, platformName } from '@/platform/environment'
import { isOwnStaff, menuTable } from './menuTable'
import { getIsLeader, havePower } from './permissions'
import { getPlanCamera } from './equipment'
import { getPlans } from './queries'

export interface MenuItem {
  text: string
  image: string
  /** An address, or a word that the dispatch knows. */
  url: string
  /** The code kept among a person's shortcuts; several entries may share one. */
  menuStr: string
  color?: string
  noLeaderUrl?: string
}

interface MenuGroup {
  title: string
  menus: MenuItem[]
}

const terminal: MenuItem = { text: '安全终端', image: 'wv', url: 'WV', menuStr: 'wv' }

/** Whether a plan of today has a digital terminal. */
async function hasTerminal(): Promise<boolean> {
  const mayHave = getEnvironment() === 'WX' || (platformName() === 'android' && havePower('WV:VIEW'))
  if (!mayHave) return false
  const plans = await getPlans(1)
  if (!plans.success) return false
  const cameras = await Promise.all(plans.data.map(plan => getPlanCamera(plan.id)))
  return cameras.some(reply => reply.success && reply.data.some(camera => same(camera.cameraType, '28')))
}

/** The seven groups with what the person's permissions give, known at once. */
export function permittedLayout(): MenuGroup[] {
  const outside = !isOwnStaff()
  return menuTable.map(([title, rows]) => ({
    title,
    menus: rows
      .filter(([gate]) => gate())
      .map(([, text, url, menuStr, image, color, noLeaderUrl]): MenuItem => {
        const own = text === '队伍查询' && outside ? '/pages/comm/ranksQuery?type=search' : url
        return { text, image, url: own, menuStr, color, ...(noLeaderUrl && { noLeaderUrl }) }
      }),
  }))
}

/** The whole table. The servers are asked whether the safety terminals belong to it. */
export async function getLayoutArray(): Promise<MenuGroup[]> {
  const layout = permittedLayout()
  if (await hasTerminal()) layout.find(({ title }) => title === '作业现场')!.menus.push(terminal)
  return layout
}

/** The entries of shortcut codes, in the order of the codes. */
export const entriesOf = (codes: string[], layout: MenuGroup[]): MenuItem[] =>
  codes.flatMap(code => layout.flatMap(group => group.menus.filter(entry => entry.menuStr === code)))

export const offeredOf = (codes: readonly string[], layout: MenuGroup[]): string[] =>
  [...new Set(codes)].filter(code => entriesOf([code], layout).length)

/** The server has them too: a full phone does without. */
const keepShortcuts = (codes: string[]): Promise<void> =>
  write('userMenus_storage', codes).catch(() => undefined)

/** The entries of the person's shortcuts. Codes that nothing carries any more are dropped. */
export async function getUserLayout(): Promise<MenuItem[]> {
  const saved = peek('userMenus_storage')
  const layout = saved.includes(terminal.menuStr) ? await getLayoutArray() : permittedLayout()
  const offered = offeredOf(saved, layout)
  await keepShortcuts(offered)
  return entriesOf(offered, layout)
}

interface UserMenus {
  leader?: string[]
  group?: string[]
}
const path = () => `/quv-app/2.0/menu/custom/${encodeURIComponent(personInfo()?.id ?? '')}`

const getUserMenus = (): Promise<Result<UserMenus>> => get(path())
const setUserMenus = (menus: UserMenus): Promise<Result<{ message?: string }>> => put(path(), { ...menus })

/** The codes of the person's shortcuts, kept on the phone too. Nothing when the server did not answer. */
export async function loadShortcuts(): Promise<string[] | undefined> {
  const reply = await getUserMenus()
  if (!reply.success) return undefined
  const codes = (getIsLeader() ? reply.data?.leader : reply.data?.group) ?? []
  await keepShortcuts(codes)
  return codes
}

export async function saveShortcuts(codes: string[]): Promise<Result<{ message?: string }>> {
  const reply = refusalIn(await setUserMenus({ [getIsLeader() ? 'leader' : 'group']: codes }))
  if (reply.success) await keepShortcuts(codes)
  return reply
}

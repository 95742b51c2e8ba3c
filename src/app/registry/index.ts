import { titleButtons, type TitleButton } from './buttons'
import { folders } from './folders'
import { pullDownPages } from './pullDown'
import { titles } from './titles'

export type { TitleButton } from './buttons'
export { glyphs } from '@/common/glyphs'

/** What the container draws around a page. */
export interface PageEntry {
  title?: string
  titleColor?: 'black'
  /** The page draws its own header. */
  bar?: false
  barColor?: string
  background?: string
  pullDown?: true
  /** The back key leaves the app here. */
  root?: true
  tab?: number
  buttons?: TitleButton[]
}

type Folders = typeof folders
export type PagePath = {
  [F in keyof Folders]: `${F}/${Folders[F][number]}`
}[keyof Folders]

export const tabs: { path: PagePath; text: string; icon: string; selectedIcon: string }[] = [
  { path: 'pages/comm/home', text: '首页', icon: 'tarbar_home', selectedIcon: 'tarbar_home_selected' },
  {
    path: 'pages/quorlin/myBusiness_zq_tab',
    text: '待办',
    icon: 'tarbar_message',
    selectedIcon: 'tarbar_message_selected',
  },
  {
    path: 'pages/quorlin/allMenu_tab_zq',
    text: '工作台',
    icon: 'tarbar_video',
    selectedIcon: 'tarbar_video_selected',
  },
  {
    path: 'pages/quorlin/locationH5',
    text: '全景',
    icon: 'tarbar_location',
    selectedIcon: 'tarbar_location_selected',
  },
  { path: 'pages/comm/me', text: '我的', icon: 'tarbar_my', selectedIcon: 'tarbar_my_selected' },
]

const special: Partial<Record<PagePath, PageEntry>> = {
  'pages/comm/index': { root: true, bar: false },
  'pages/comm/home': { bar: false },
  'pages/quorlin/locationH5': { bar: false },
  'pages/comm/me': { bar: false },
  'pages/comm/meZQ': { bar: false },
  'pages/comm/login': { bar: false },
  'pages/comm/maintenance': { bar: false },
  'pages/comm/h5Camera': { bar: false, background: '#000' },
  'pages/comm/cameraPage': { bar: false, background: '#000' },
  'pages/into/wmq/scan/index': { bar: false },
  'pages/comm/gbplayer': { barColor: '#000', background: '#000' },
}

/** "folder: name name" as paths. */
const pathsIn = (group: string): string[] => {
  const [folder, names = ''] = group.split(': ')
  return names.split(' ').map(name => `${folder}/${name}`)
}

function build(): Record<PagePath, PageEntry> {
  const entries: Record<string, PageEntry> = {}
  for (const [folder, names] of Object.entries(folders))
    for (const name of names) entries[`${folder}/${name}`] = {}
  for (const [path, title] of Object.entries(titles)) entries[path]!.title = title
  for (const [path, entry] of Object.entries(special)) Object.assign(entries[path]!, entry)
  for (const path of pullDownPages.flatMap(pathsIn)) entries[path]!.pullDown = true
  for (const [buttons, groups] of titleButtons)
    for (const path of groups.flatMap(pathsIn)) entries[path]!.buttons = buttons
  tabs.forEach(({ path }, tab) => Object.assign(entries[path]!, { tab, root: true }))
  return entries as Record<PagePath, PageEntry>
}

export const registry = build()

import { settings } from '@/settings'
import { invoke, succeeded } from './bridge'

/** False when no app on the phone answers to the link. */
export const wakeThirdApp = async (schemeUrl: string): Promise<boolean> =>
  succeeded(await invoke('request3rdApp', { scheme: schemeUrl, needToken: 0 }))

/** In the system's browser. */
export const openUrl = async (url: string): Promise<boolean> =>
  succeeded(await invoke('openUrl', { type: 1, url }))

// --- Not called yet ---------------------------------------------------------------------------------------------

/** By package name on Android, by bundle id on iOS. */
export const appInstall_Check = async (APPId: string): Promise<unknown> =>
  (await invoke('ext_appInstall_Check', { data: { APPId } })).code

/** Installs a downloaded package; the reason when it failed. */
export async function appInstall_start(Path: string, rootPkgName: string): Promise<string | undefined> {
  const answer = await invoke('ext_appInstall_start', { data: { Path, rootPkgName } }, 300_000)
  return succeeded(answer) ? undefined : (answer.msg ?? '安装失败')
}

export const appInstall_openApp = async (APPId: string): Promise<boolean> =>
  succeeded(await invoke('ext_appInstall_openApp', { data: { APPId } }))

/** Another app of the platform, at its start page. */
const startWidget = async (agentId: string, windowId: string, query = ''): Promise<boolean> => {
  const window = {
    windowId,
    url: encodeURIComponent(`${agentId}/index.html${query}`),
    openType: 1,
    showAppBar: 'false',
  }
  return succeeded(await invoke('multiWindows_startWidget', { agentId, window }))
}

export const jumpToOther = (agentId: string): Promise<boolean> => startWidget(agentId, agentId)

/** The way to a place, in the map service's own app. */
export function kvMapNav(latitude: number, longitude: number, address: string): Promise<boolean> {
  const query = new URLSearchParams({
    scheme: 'route',
    dname: address,
    dlat: String(latitude),
    dlon: String(longitude),
    closeWithEndNavi: '1',
  })
  return startWidget(settings.mapService.agentId, 'vqmap_app', `?${query}`)
}

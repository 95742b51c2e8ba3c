import { settings } from '@/settings'
import { contentOf, invoke, jovnet, succeeded, type Answer } from './bridge'
import { search, type Coordinate } from './positions'

// Functions that wait for their page.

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

// The platform's own folders and recorder, for what a web view may not do by itself.

const ifDone = (answer: Answer): Answer | undefined => (succeeded(answer) ? answer : undefined)

/** The folder of this app, or the one that outlives its updates. */
export const getZipAppDirectory = async (
  type: 'APP_ROOT_DIR' | 'STORAGE_ROOT_DIR',
): Promise<Answer | undefined> => ifDone(await invoke('getZipAppDirectory', { type }))

export const ext_VoiceRecord_Start = async (path: string, name: string): Promise<Answer | undefined> => {
  const data = { recordFilePath: path, recordFileName: name, channelId: 'xxxxxxxx' }
  return ifDone(await invoke('ext_VoiceRecord_Start', { data }))
}
export const ext_VoiceRecord_Stop = async (path: string, name: string): Promise<Answer | undefined> =>
  ifDone(
    await invoke('ext_VoiceRecord_Stop', {
      data: { recordFilePath: path, recordFileName: name },
    }),
  )

export const ext_FileManager_Write = async (
  path: string,
  name: string,
  data: string,
  type: string,
): Promise<boolean> => succeeded(await invoke('ext_FileManager_Write', { data: { path, name, data, type } }))
export const ext_FileManager_Read = async (path: string, type: string): Promise<Answer | undefined> =>
  ifDone(await invoke('ext_FileManager_Read', { data: { path, type } }))

export const wgs84ToVQLocation = async (lng: number, lat: number): Promise<Coordinate | undefined> =>
  contentOf(await search('wgs84ToVQLocation', { lng, lat }))

export const stopContinuousLocation = (): void => jovnet().Location.stop()

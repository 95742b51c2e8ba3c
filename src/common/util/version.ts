import { get } from '@/common/httpServiceZQ'
import { done, failed, type Result } from '@/common/result'
import { write } from '@/common/storage'
import { platformName } from '@/platform/environment'
import { canInstall, installPackage, renewCopy, restartApp } from '@/platform/packages'
import { ask, busy, toast } from '@/platform/ui'
import { settings } from '@/settings'
import { fetchPackage } from './packages'

export interface AppVersionInfo {
  versionCode?: string | number
  versionUrl?: string
  versionRemark?: string
  forceUpdate?: unknown
  createdTime?: string
}

export interface Update {
  downUrl: string
  downVersion: string
  describe: string
  is_force: boolean
}

const numbers = (version: string) =>
  version
    .replace(/[Vv\s]/g, '')
    .split('.')
    .map(part => parseInt(part) || 0)
const weigh = ([major = 0, minor = 0, patch = 0]: number[]) => major * 10_000_000 + minor * 10_000 + patch

/** Whether the first version is above the second. */
const compareVersionArray = (candidate: string, base: string): boolean =>
  weigh(numbers(candidate)) > weigh(numbers(base))

const platformNumber = () => ({ android: 1, ios: 2, web: 1 })[platformName()]

/** The newest full package for this phone. */
export async function reqApkPro(): Promise<AppVersionInfo | undefined> {
  const reply = await get<AppVersionInfo>(`/app-version/app/QUV/${platformNumber()}`, {}, { quiet: true })
  if (!reply.success || !reply.data) return undefined
  if (reply.data.createdTime) await write('rtime', reply.data.createdTime)
  return platformName() === 'ios' ? { ...reply.data, versionUrl: settings.appStorePage } : reply.data
}

/** What a record offers over the installed version. A jump of more than three forces the update. */
export function updateOf(record: AppVersionInfo | undefined, installed: string): Update | undefined {
  const version = String(record?.versionCode ?? '')
  if (!record?.versionUrl || !version.includes('.') || !compareVersionArray(version, installed))
    return undefined
  const jump = (numbers(version).at(-1) ?? 0) - (numbers(installed).at(-1) ?? 0)
  return {
    downUrl: record.versionUrl,
    downVersion: version,
    describe: record.versionRemark ?? '',
    is_force: jump > 3 || record.forceUpdate === 'true' || !!Number(record.forceUpdate),
  }
}

export const updateVersion = async (): Promise<Update | undefined> =>
  updateOf(await reqApkPro(), settings.version)

/** Newer resources for the installed app. A phone that can't install them gets them with the next full package. */
export async function reqHotUpdate(): Promise<AppVersionInfo | undefined> {
  if (platformName() !== 'web' && !canInstall()) return undefined
  const reply = await get<AppVersionInfo>(`/app-version/app/QUV-HU/${platformNumber()}`, {}, { quiet: true })
  return reply.success && Number(reply.data?.versionCode) > settings.buildNumber ? reply.data : undefined
}

async function installResources(url: string): Promise<Result> {
  if (platformName() === 'web') return (await renewCopy()) ? done() : failed('unanswered', '更新失败')
  const fetched = await fetchPackage(url)
  if (!fetched.success) return fetched
  const code = await installPackage(fetched.data, 'resources')
  return code ? failed('refused', `安装失败 ${code}`) : done()
}

/** Fetches and installs newer resources for the installed app, unless a newer full package is there. */
export async function updateWTQ(showLoading = false): Promise<void> {
  if (await updateVersion()) return
  const record = await reqHotUpdate()
  const url = record?.versionUrl
  if (!url) return
  const installed = await (showLoading ? busy('下载中', () => installResources(url)) : installResources(url))
  const forced = Number(record.forceUpdate) === 1
  if (!installed.success) {
    // Who did not ask for the update hears of a bad package, not of a bad network.
    if (showLoading || (installed.why === 'refused' && !forced)) toast(installed.message, { duration: 3000 })
  } else if (forced) {
    const question = { title: '发现新的版本', content: record.versionRemark ?? '', confirmText: '重启' }
    if (await ask(question)) restartApp()
  } else if (showLoading) toast('更新完成，下次启动时生效')
}

import { peek, remove, write } from '@/common/storage'
import { useAppStore } from '@/common/store/appStore'
import { platformName } from '@/platform/environment'
import { abortPackage, hasPackage } from '@/platform/packages'
import { toast } from '@/platform/ui'
import { fetchPackage } from './packages'
import { updateVersion, type Update } from './version'

/** Where the offered package lies when it was fetched before. One of another version makes room. */
export async function waitingPackage({ downVersion }: Update): Promise<string | undefined> {
  const waiting = peek('update_path')
  if (!waiting) return undefined
  if (waiting.version === downVersion && (await hasPackage(waiting.path))) return waiting.path
  await remove('update_path')
  return undefined
}

export const keepPackage = (path: string, { downVersion: version }: Update): Promise<void> =>
  write('update_path', { path, version })

// --- Not called yet ---------------------------------------------------------------------------------------------

let state: 'notStarted' | 'doing' | 'fail' = 'notStarted'
type Tell = (progress: typeof state | number) => void
let tellProgress: Tell = () => undefined

/** Tells the state at once, and then the percentage of the running download. */
export function onProgressUpdate(tell: Tell): void {
  tell(state)
  tellProgress = tell
}

export const abortDownload = (): Promise<void> => abortPackage()

/** Fetches a newer app while the user goes on working; installing it is offered afterwards. */
export async function silenceUpdate(show: boolean): Promise<void> {
  if (state === 'doing' || platformName() !== 'android') return
  state = 'doing'
  const update = await updateVersion()
  if (!update || (await waitingPackage(update))) return void (state = 'notStarted')
  if (show) toast('更新包下载中...')
  const fetched = await fetchPackage(update.downUrl, percentage => tellProgress(percentage))
  state = fetched.success ? 'notStarted' : 'fail'
  if (!fetched.success) return toast('安装包下载失败')
  await keepPackage(fetched.data, update)
  if (!show) return
  toast('安装包下载完成')
  useAppStore().versionIsShow = true
}

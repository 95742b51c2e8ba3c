import { useAppStore } from '@/common/store/appStore'
import { now } from '@/platform/clock'
import { platformName } from '@/platform/environment'
import { abortPackage } from '@/platform/packages'
import { toast } from '@/platform/ui'
import { fetchPackage } from './packages'
import { keepPackage, waitingPackage } from './silentUpdate'
import { updateVersion } from './version'

// Functions that wait for their page.

const run = 1000
let last = -Infinity
let taps = 0
let timer: ReturnType<typeof setTimeout> | undefined

/** A run of quick taps acts once, shortly after its last tap. A single tap does nothing. */
export function onClick(action: () => void): void {
  taps = now() - last < run ? taps + 1 : 1
  last = now()
  clearTimeout(timer)
  timer = setTimeout(() => taps > 1 && action(), run + 10)
}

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

import { getNetStateIsOffline, monitoringNetwork } from '@/common/locationSaveHelper/network'
import { useAppStore } from '@/common/store/appStore'
import { peek, write } from '@/common/storage'
import { checkArguments } from '@/common/util/launch'
import { clearMsgTiming, creatMsgTiming } from '@/common/util/messages'
import { launchArguments, onReopen } from '@/platform/apps'
import { now } from '@/platform/clock'
import { getEnvironment } from '@/platform/environment'
import { startPush } from '@/platform/push'
import { startShell } from '@/platform/shell'
import { ask, nativeToast } from '@/platform/ui'

const longAway = 3_600_000

/** At a start the home tab asks for messages, once the person is signed in. */
export function firstShow(): void {
  nativeToast('程序已经返回前台运行')
  // Lessons that were watched while there was no network.
  if (peek('lessonStudies').length)
    void import('@/areas/education/studies').then(({ sendStudies }) => sendStudies())
  const store = useAppStore()
  if (now() - store.goBackstageTime > longAway) store.versionIsShow = true
}

function comeBack(): void {
  firstShow()
  creatMsgTiming()
}

function goAway(): void {
  nativeToast('程序已经被切到后台运行')
  clearMsgTiming()
}

/** What happens at every start, before the first page. Nothing here waits for a server. */
export async function launch(): Promise<void> {
  void write('logFinish', false)
  monitoringNetwork()
  void getNetStateIsOffline()
  void write('firstLaunch', true)
  await checkArguments(await launchArguments())
  onReopen(launched => void checkArguments(launched))
  void startPush(
    id => void write('registrationId', id),
    ({ title, content }) => void ask({ title, content, showCancel: false }),
  )
  if (getEnvironment() === 'WX')
    void import('@/common/util/continuousPositions').then(({ followPosition }) => followPosition())
  void startShell({ onForeground: comeBack, onBackground: goAway })
}

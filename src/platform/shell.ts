import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { turnScreen } from './orientation'
import { back, isAtRest, setForeground } from './pages'
import { pause, within } from './patience'
import { ask, busy } from './ui'
import { drawn } from './visible'

interface Shell {
  onForeground: () => void
  onBackground: () => void
}

/**
 * A browser's back key leaves the page: numbered entries of history are kept ahead of it to hear of the key.
 * There are several, because the key can be hit again before the first one is filled up.
 */
function hearBackKey(): void {
  const most = 5
  const fillUp = (from: number) => {
    for (let at = from + 1; at <= most; at++) history.pushState(at, '')
  }
  fillUp(Number(history.state))
  const { hash } = window.location
  window.addEventListener('popstate', ({ state }) => {
    // Somebody has typed the address of a page.
    if (window.location.hash !== hash) window.location.reload()
    else if (back()) fillUp(Number(state))
    else history.go(-Number(state) || -1)
  })
}

/** An iPhone's keyboards for numbers and for long texts have no key that closes them, and a tap beside the field doesn't. */
async function showKeyboardBar(): Promise<void> {
  const { Keyboard } = await import('@capacitor/keyboard')
  await Keyboard.setAccessoryBarVisible({ isVisible: true })
}

/** A page of the former version needs a file that went with its copy: only a restart gives it, and what is typed may go. */
async function offerRestart(): Promise<void> {
  const content = '应用已更新，重新打开后才能继续这一步。如有填写中的内容，建议先返回提交或保存'
  if (await ask({ content, confirmText: '重新打开', cancelText: '稍后' })) window.location.reload()
  else hearMissingFile()
}
const hearMissingFile = () =>
  window.addEventListener('vite:preloadError', () => void offerRestart(), { once: true })

async function atRest(): Promise<void> {
  while (!isAtRest()) await pause(3000)
}

/** Keeps a copy of the app for days without a network. A newer one starts the app again, but never amid somebody's work. */
async function keepCopy(): Promise<void> {
  const { registerSW } = await import('virtual:pwa-register')
  const renewAtRest = async () => {
    const renewed = new Promise(resolve =>
      navigator.serviceWorker.addEventListener('controllerchange', resolve, { once: true }),
    )
    void renewed.then(hearMissingFile)
    await atRest()
    await renew()
    // Mostly a matter of a second, in which nobody begins anything. A browser may take minutes, though.
    await busy('正在更新', () => within(5000, renewed, undefined))
    await renewed
    await atRest()
    window.location.reload()
  }
  let renewing: Promise<void> | undefined
  const renew = registerSW({
    immediate: true,
    // Told twice where the app has been open for a while.
    onNeedRefresh: () => void (renewing ??= renewAtRest()),
    onNeedReload: () => undefined,
  })
}

/** The back key, the way to the background and back, and the copy of the app that starts without a network. */
export async function startShell({ onForeground, onBackground }: Shell): Promise<void> {
  let wasActive = true
  const turn = (isActive: boolean) => {
    // A question of the system lies over the app for a moment: Android then only tells that the app is back.
    if (isActive === wasActive) return
    wasActive = isActive
    setForeground(isActive)
    if (isActive) onForeground()
    else onBackground()
  }
  if (Capacitor.isNativePlatform()) {
    if (Capacitor.getPlatform() === 'ios') {
      // An iPhone calls the app inactive below every question of its own.
      await App.addListener('pause', () => turn(false))
      await App.addListener('resume', () => turn(true))
      void showKeyboardBar()
    } else await App.addListener('appStateChange', ({ isActive }) => turn(isActive))
    void turnScreen('portrait')
    await App.addListener('backButton', () => {
      if (!back()) void App.minimizeApp()
    })
    return
  }
  document.addEventListener('visibilitychange', () => turn(!document.hidden))
  await drawn()
  hearBackKey()
  if (import.meta.env.PROD) {
    // The copy for days without a network takes no time from the start.
    await pause(2000)
    await keepCopy()
  }
}

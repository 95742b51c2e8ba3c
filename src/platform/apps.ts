import { App } from '@capacitor/app'
import { AppLauncher } from '@capacitor/app-launcher'
import { Capacitor, registerPlugin } from '@capacitor/core'
import { getEnvironment } from './environment'
import { within } from './patience'

interface CallerPlugin {
  /** The identity of the app that opened this one, as the system vouches for it. */
  get: () => Promise<{ id?: string }>
}
const Caller = registerPlugin<CallerPlugin>('Caller')

const phone = () => Capacitor.isNativePlatform()
const patience = 2000

export interface Launch {
  address: string
  caller?: string
}

const launchOf = async (address: string): Promise<Launch> => ({
  address,
  caller: phone() ? (await within(patience, Caller.get(), undefined))?.id : undefined,
})

export async function launchArguments(): Promise<Launch | undefined> {
  const url = phone() ? (await within(patience, App.getLaunchUrl(), undefined))?.url : undefined
  return url ? launchOf(url) : undefined
}

export function onReopen(tell: (launch: Launch) => void): void {
  if (phone()) void App.addListener('appUrlOpen', ({ url }) => void launchOf(url).then(tell))
}

/** Opens another app by its link, or the system browser. False when nothing on this phone can. */
export async function openLink(link: string): Promise<boolean> {
  if (getEnvironment() === 'WX') {
    const { openUrl, wakeThirdApp } = await import('./jovApi')
    return /^https?:/.test(link) ? openUrl(link) : link !== '' && wakeThirdApp(link)
  }
  if (phone()) {
    const { completed } = await AppLauncher.openUrl({ url: link }).catch(() => ({ completed: false }))
    return completed
  }
  if (!/^(https?:|\/)/.test(link)) return false
  // With "noopener" a browser never says whether the window opened.
  const opened = window.open(link, '_blank')
  if (opened) opened.opener = null
  return opened !== null
}

/** Whether other apps were offered something. Who leaves their list again has seen it open. */
export const wasOffered = (sharing: Promise<unknown>): Promise<boolean> =>
  sharing.then(
    () => true,
    ({ name, message }: Error) => name === 'AbortError' || message === 'Share canceled',
  )

interface ChatPlugin {
  openMiniProgram: (options: { id: string }) => Promise<void>
}
const Chat = registerPlugin<ChatPlugin>('Chat')

export const openMiniProgram = (id: string): Promise<boolean> =>
  phone()
    ? Chat.openMiniProgram({ id }).then(
        () => true,
        () => false,
      )
    : Promise.resolve(false)

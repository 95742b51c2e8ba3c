import { peek } from '@/common/storage'
import { openCameraApp } from '@/platform/camera'
import { now } from '@/platform/clock'
import { platformName } from '@/platform/environment'
import { open } from '@/platform/pages/stack'
import { openSetting } from '@/platform/systemSettings'
import { ask, toast, type Question } from '@/platform/ui'

/** The app may not use something: the user is led to where it can be allowed. */
export async function leadToSettings(
  what: string,
  question: Question,
  about: 'location' | 'app' = 'app',
): Promise<void> {
  if ((await ask(question)) && !(await openSetting(about))) toast(`请在系统或浏览器的设置中允许${what}`)
}

/** The app may not use a part of the phone. */
export const askToAllow = (device: string): Promise<void> =>
  leadToSettings(`使用${device}`, {
    title: `需要${device}权限`,
    content: `请在系统设置中允许本应用使用${device}`,
    confirmText: '设置',
  })

/** A camera or microphone did not open. */
export async function explainClosed(device: string, error?: unknown): Promise<void> {
  if ((error as Error | undefined)?.name !== 'NotReadableError') return askToAllow(device)
  await ask({ content: `${device}正被其他应用占用，请关闭该应用后重试`, showCancel: false })
}

const week = 7 * 86_400_000

/**
 * Takes a photo with the system's camera; a phone that has just ended the app below it gets the app's own. Where the app
 * may not use it, Android answers without a word, and sooner than anybody could leave a camera.
 */
export async function takePhoto(): Promise<Blob[]> {
  if (now() - peek('endedByCamera') < week)
    return ((await open('pages/comm/h5Camera', { coverImageType: 'none' })) as Blob[] | undefined) ?? []
  const start = performance.now()
  const photos = await openCameraApp()
  const isRefused = !photos.length && performance.now() - start < 1000
  if (isRefused && platformName() === 'android') void askToAllow('相机')
  return photos
}

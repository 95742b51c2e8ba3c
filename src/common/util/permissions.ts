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

/** A camera or microphone did not open. */
export const askToAllow = (device: string): Promise<void> =>
  leadToSettings(`使用${device}`, {
    title: `需要${device}权限`,
    content: `请在系统设置中允许本应用使用${device}`,
    confirmText: '设置',
  })

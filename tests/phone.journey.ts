import { expect, it } from 'vitest'
import { useSandbox } from './harness'
import { InstalledPhone } from './phone/installed'
import { signedIn } from './steps'

useSandbox()

it.each(['android', 'ios'] as const)(
  'on %s somebody signs in, and is still there after the app was killed',
  async system => {
    const phone = await signedIn('director', undefined, new InstalledPhone(system))
    await phone.sees('今日作业')
    await phone.restart()
    await phone.at('pages/comm/home')
    await phone.sees('今日作业')
    expect(phone.handset.system).toBe(system)
  },
)

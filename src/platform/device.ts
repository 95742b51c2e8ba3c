import { Device } from '@capacitor/device'
import { within } from './patience'

/** The phone's anonymous id; nothing when it does not tell. */
export const deviceId = (): Promise<string | undefined> =>
  within(
    3000,
    Device.getId().then(({ identifier }) => identifier || undefined),
    undefined,
  )

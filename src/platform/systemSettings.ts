import { Capacitor } from '@capacitor/core'
import { within } from './patience'

/** Opens the system's settings, for positions or for what this app may use. False where an app can't. */
export async function openSetting(about: 'location' | 'app'): Promise<boolean> {
  if (!Capacitor.isNativePlatform()) return false
  const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings')
  const android = about === 'location' ? AndroidSettings.Location : AndroidSettings.ApplicationDetails
  const opened = NativeSettings.open({ optionAndroid: android, optionIOS: IOSSettings.App })
  // Android answers only when the user has come back from them.
  return within(
    1000,
    opened.then(
      ({ status }) => status,
      () => false,
    ),
    true,
  )
}

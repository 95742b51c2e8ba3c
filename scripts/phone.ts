import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import type { Plugin } from 'vite'

/** What a phone can't do without, where a browser asks the address that serves the app. */
const needed: Record<string, string[]> = {
  android: ['SERVER', 'TOOL_SERVER', 'AGREEMENT_HOST'],
  ios: ['SERVER', 'TOOL_SERVER', 'AGREEMENT_HOST', 'APP_STORE_PAGE'],
}

const pushService = 'android/app/google-services.json'

/** Why no app for phones can be made with these settings. */
export async function phoneFaults(system: string): Promise<string[]> {
  const names = needed[system]
  if (!names) return [`VITE_PHONE is "${system}": it takes "android" or "ios"`]
  const { addresses, settings } = await import('../src/settings.ts')
  const downloads = Object.values(settings.mapDownloads).map(address => ['MAP_DOWNLOADS', address] as const)
  return [
    ...names.filter(name => !addresses[name]).map(name => `VITE_${name} is empty`),
    ...[...Object.entries(addresses), ...downloads]
      .filter(([, address]) => address && !/^[a-z][\w+.-]*:\/\//i.test(address))
      .map(([name, address]) => `VITE_${name} is "${address}", which is no full address as in https://host`),
    // What the system's browser opens may be anything.
    ...Object.entries(addresses)
      .filter(([name, address]) => /^http:/i.test(address) && !/(DOWNLOAD|PAGE)$/.test(name))
      .map(([name, address]) => `VITE_${name} is "${address}": phones let apps ask https:// only`),
    ...(system === 'android' && !settings.packageHosts.some(Boolean)
      ? ['VITE_PACKAGE_HOSTS is empty: no phone could fetch a new version']
      : []),
    ...(system === 'android' && settings.hasPush && !existsSync(pushService)
      ? [`VITE_PUSH is 1 without ${pushService}: the app would end at its start`]
      : []),
  ]
}

/** Where each system reads which version it has before it, and its number, which grows with each package. */
const versions: Record<string, { file: string; version: RegExp; build: RegExp }> = {
  android: {
    file: 'android/app/build.gradle',
    version: /(?<=versionName ")[^"]*/g,
    build: /(?<=versionCode )\d+/g,
  },
  ios: {
    file: 'ios/App/App.xcodeproj/project.pbxproj',
    version: /(?<=MARKETING_VERSION = )[^;]*/g,
    build: /(?<=CURRENT_PROJECT_VERSION = )\d+/g,
  },
}

async function writeVersion(system: string): Promise<void> {
  const { settings } = await import('../src/settings.ts')
  const { file, version, build } = versions[system]!
  const known = readFileSync(file, 'utf8')
  const told = known.replace(version, settings.version).replace(build, String(settings.buildNumber))
  if (told !== known) writeFileSync(file, told)
}

/** On a phone the app comes from the phone itself, which answers what begins with "/" with the app's first page. */
export const forPhone = (system: string): Plugin => ({
  name: 'for-phone',
  apply: 'build',
  async config({ build }) {
    const faults = await phoneFaults(system)
    if (!faults.length) return { build: { outDir: build?.outDir ?? 'dist-phone' } }
    const error = new Error(['These settings make no app for phones:', ...faults].join('\n  '))
    error.stack = error.message
    throw error
  },
  closeBundle: () => writeVersion(system),
})

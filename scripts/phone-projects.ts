import { existsSync, readdirSync, readFileSync } from 'node:fs'

// What Android's and Apple's own tools would not tell before somebody holds the phone: run by `npm test`.

/** Plug-ins that only a maker can give. The app works on without them. */
const optional = ['Packages', 'Speech', 'Badge', 'Caller', 'Chat', 'TN-Monitor']

const faults: string[] = []
const must = (holds: unknown, fault: string) => void (holds || faults.push(fault))

const text = (file: string) => readFileSync(file, 'utf8')
const json = (file: string) => JSON.parse(text(file))
/** An XML file on one line, without its comments. */
const xml = (file: string) =>
  text(file)
    .replace(/<!--[^]*?-->/g, '')
    .replace(/\s+/g, ' ')
const matches = (where: string, what: RegExp) => [...where.matchAll(what)].map(found => found[1]!)
const textsOf = (folder: string, kinds: RegExp) =>
  (existsSync(folder) ? readdirSync(folder, { recursive: true, encoding: 'utf8' }) : [])
    .filter(name => kinds.test(name))
    .map(name => text(`${folder}/${name}`))
    .join('\n')

// Capacitor is there once. With a second one the plug-ins below it talk to nobody.
const installed: Record<string, { version: string }> = json('package-lock.json').packages
const container = ['core', 'android', 'ios'].map(name => {
  const copies = Object.keys(installed).filter(path => path.endsWith(`node_modules/@capacitor/${name}`))
  must(copies.length === 1, `@capacitor/${name} is installed ${copies.length} times: ${copies.join(', ')}`)
  return installed[copies[0]!]?.version
})
must(new Set(container).size === 1, `@capacitor/core, android and ios have several versions: ${container}`)

// Each plug-in that the code names has a native side in the build.
const code = textsOf('src', /\.(ts|vue)$/)
const packages = Object.keys(json('package.json').dependencies)
const plugins = packages.filter(name => json(`node_modules/${name}/package.json`).capacitor?.android)
const listed = text('android/capacitor.settings.gradle') + text('android/app/capacitor.build.gradle')
for (const name of plugins) {
  const project = name.replace('@', '').replace('/', '-')
  const isBuilt =
    listed.includes(`/${name}/android'`) && listed.includes(`implementation project(':${project}')`)
  must(isBuilt, `${name} is not in the lists of plug-ins: run "npx @capacitor/cli@8.6.2 sync android"`)
  must(existsSync(`node_modules/${name}/Package.swift`), `${name} has no native side for iPhones`)
}
const imported = new Set(matches(code, /\b(?:from|import\() ?'([^'.]*capacitor[^']*)'/g))
imported.delete('@capacitor/core')
for (const name of imported)
  must(plugins.includes(name), `${name} is imported, but no package has its native side`)
const native = ['@capacitor/android/capacitor', ...plugins.map(name => `${name}/android`)]
  .map(folder => textsOf(`node_modules/${folder}/src/main`, /\.(java|kt)$/))
  .join('\n')
const known = new Set([...matches(native, /@CapacitorPlugin\([^)]*?name\s*=\s*"([^"]+)"/g), ...optional])
for (const name of matches(code, /\bregisterPlugin(?:<[^(]*>)?\(\s*'([^']+)'/g))
  must(known.has(name), `The plug-in "${name}" has no native side, and is not among the optional ones`)

// What Android grants only to an app that asked in its manifest.
const manifest = xml('android/app/src/main/AndroidManifest.xml')
for (const name of [
  'INTERNET',
  'CAMERA',
  'RECORD_AUDIO',
  'MODIFY_AUDIO_SETTINGS',
  'ACCESS_COARSE_LOCATION',
  'ACCESS_FINE_LOCATION',
])
  must(
    manifest.includes(`<uses-permission android:name="android.permission.${name}"`),
    `AndroidManifest.xml lacks the permission ${name}`,
  )
must(
  /<queries>.*"android\.media\.action\.IMAGE_CAPTURE".*<\/queries>/.test(manifest),
  'AndroidManifest.xml lacks the query IMAGE_CAPTURE: the app would not find the camera',
)
must(
  manifest.includes('android:allowBackup="false"'),
  'AndroidManifest.xml allows backups, which bring sealed records without their key',
)

// By its link a sibling app opens this one.
const [scheme] = matches(
  manifest,
  /<intent-filter> <action android:name="android\.intent\.action\.VIEW" \/> <category android:name="android\.intent\.category\.DEFAULT" \/> <data android:scheme="([^"]+)"/g,
)
must(scheme, 'AndroidManifest.xml names no link by which sibling apps open this one')

const shared = xml('android/app/src/main/res/xml/file_paths.xml')
for (const [tag, path, use] of [
  ['files-path', 'media/', 'share a kept photo'],
  ['cache-path', '.', 'open a document'],
  ['external-path', '.', 'take a photo'],
])
  must(
    new RegExp(`<${tag} [^>]*path="${path}"`).test(shared),
    `file_paths.xml lacks ${tag} "${path}": nobody could ${use}`,
  )

const looks = textsOf('android/app/src/main/res', /^values.*\.xml$/) + manifest
const [covering] =
  looks.match(/windowOptOutEdgeToEdgeEnforcement|fitsSystemWindows|windowFullscreen|adjustNothing/) ?? []
must(!covering, `With ${covering} the keyboard or the system's bars cover fields`)

// iOS ends an app that asks for something without saying why.
const info = xml('ios/App/App/Info.plist')
const valueOf = (key: string) => info.match(`<key>${key}</key> ?<string>([^<]*)</string>`)?.[1]?.trim()
for (const about of [
  'Camera',
  'Microphone',
  'PhotoLibrary',
  'PhotoLibraryAdd',
  'LocationWhenInUse',
  'LocationAlwaysAndWhenInUse',
  'BluetoothAlways',
])
  must(valueOf(`NS${about}UsageDescription`), `Info.plist lacks the text NS${about}UsageDescription`)
const schemes = /<key>CFBundleURLSchemes<\/key> <array> (.*?) <\/array>/.exec(info)?.[1]
must(
  schemes?.includes(`<string>${scheme}</string>`),
  `Info.plist lacks the link ${scheme}, which Android has`,
)
must(valueOf('CFBundleDevelopmentRegion') === 'zh-Hans', 'Info.plist has another region than zh-Hans')
const delegate = text('ios/App/App/AppDelegate.swift')
for (const notice of ['capacitorDidRegister', 'capacitorDidFailToRegister'])
  must(
    delegate.includes(`.${notice}ForRemoteNotifications`),
    `AppDelegate.swift does not hand on ${notice}ForRemoteNotifications`,
  )

for (const fault of faults) console.error(fault)
process.exit(faults.length ? 1 : 0)

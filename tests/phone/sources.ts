/*
 * Works out which plug-ins a build has and what methods they offer by running regular expressions
 * over the native sources in node_modules. pluginHeaders picks the packages, walks their folders
 * for one system and hands each matching file to that system's parser, which gives a header or
 * undefined. Paths are relative, so the process has to run in the project's root, and nothing is
 * cached: a second call reads the files again.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'

export type System = 'android' | 'ios'

interface PluginMethod {
  name: string
  rtype?: string
}
/** What the container tells the app of a plug-in. */
interface PluginHeader {
  name: string
  methods: PluginMethod[]
}

const read = (path: string) => readFileSync(path, 'utf8')

/**
 * Cuts a native constant down to its last word: PluginMethod.RETURN_NONE and CAPPluginReturnNone
 * both become none, which is told by leaving rtype out. Where the source names no type, the
 * default makes it a promise.
 */
function methodOf(name: string, type = 'promise'): PluginMethod {
  const rtype = type.replace(/^.*(RETURN_|Return)/, '').toLowerCase()
  return rtype === 'none' ? { name } : { name, rtype }
}

/** The first of those with the same name: a class comes before the one that it extends. */
const distinct = (methods: PluginMethod[]) => [
  ...new Map(methods.toReversed().map(each => [each.name, each])).values(),
]

/**
 * Group 1 is the return type, missing for a bare annotation, and group 2 the method's name.
 * Further annotations and modifiers may stand between them.
 */
const marked =
  /@PluginMethod(?:\(\s*(?:returnType\s*=\s*)?([\w.]+)\s*\))?\s+(?:@\w+(?:\([^)]*\))?\s+)*(?:\w+\s+)*?(?:void|fun)\s+(\w+)\(/g
const androidMethods = (source: string) =>
  [...source.matchAll(marked)].map(([, type, name]) => methodOf(name!, type))

const ofEveryPlugin = () =>
  androidMethods(read('node_modules/@capacitor/android/capacitor/src/main/java/com/getcapacitor/Plugin.java'))

function androidPlugin(source: string): PluginHeader | undefined {
  const found = /@CapacitorPlugin(?:\(([\s\S]*?)\))?\s*(?:public\s+)?class\s+(\w+)/.exec(source)
  if (!found) return undefined
  const name = /\bname\s*=\s*"([^"]+)"/.exec(found[1] ?? '')?.[1] ?? found[2]!
  return { name, methods: distinct([...androidMethods(source), ...ofEveryPlugin()]) }
}

const ofEveryIosPlugin = [
  methodOf('addListener', 'none'),
  methodOf('removeListener', 'none'),
  ...['removeAllListeners', 'checkPermissions', 'requestPermissions'].map(name => methodOf(name)),
]
const listed =
  /(?:CAPPluginMethod|\.init|CAP_PLUGIN_METHOD)\((?:name:\s*)?(?:#selector\()?"?(\w+)"?\)?(?:,\s*(?:returnType:\s*)?(\w+))?\)/g

function iosPlugin(source: string): PluginHeader | undefined {
  const name = /\bjsName\s*=\s*"([^"]+)"|\bCAP_PLUGIN\(\w+,\s*"([^"]+)"/.exec(source)
  if (!name) return undefined
  const own = [...source.matchAll(listed)].map(([, method, type]) => methodOf(method!, type))
  return { name: (name[1] ?? name[2])!, methods: distinct([...own, ...ofEveryIosPlugin]) }
}

const systems = {
  android: { sources: /src\/main\/.*\.(java|kt)$/, header: androidPlugin },
  ios: { sources: /\.(swift|m)$/, header: iosPlugin },
}

/** The plug-ins of a build, as their own native sources name them: a wrong name fails here as it does on a phone. */
export function pluginHeaders(system: System): PluginHeader[] {
  const { sources, header } = systems[system]
  const { dependencies } = JSON.parse(read('package.json')) as { dependencies: object }
  const isPlugin = (name: string) =>
    'capacitor' in (JSON.parse(read(`node_modules/${name}/package.json`)) as object)
  const plugins = Object.keys(dependencies).filter(isPlugin)
  const places = [
    `node_modules/@capacitor/${system}`,
    ...plugins.map(name => `node_modules/${name}/${system}`),
  ]
  // A plug-in without a folder for this system drops out before readdirSync could throw on it, and
  // `?? []` makes flatMap pass over files that declare no plug-in.
  return places.filter(existsSync).flatMap(place =>
    readdirSync(place, { recursive: true })
      .map(file => join(place, file as string))
      .filter(file => sources.test(file))
      .flatMap(file => header(read(file)) ?? []),
  )
}

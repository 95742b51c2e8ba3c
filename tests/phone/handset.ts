import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { basename, join } from 'node:path'
import type { BrowserContext, Page } from 'playwright-core'
import { Bluetooth } from './bluetooth'
import { Container } from './container'
import { Disk } from './disk'
import { Refused, type Native } from './native'
import { pluginHeaders, type System } from './sources'
import { Web } from './web'

interface Place {
  longitude: number
  latitude: number
  accuracy?: number
  /** When it was found; else now. */
  timestamp?: number
}

/**
 * A phone: what it keeps while the app is dead, and a stand-in for the native side of each plug-in. They answer and refuse
 * in the forms of the plug-ins' own native code.
 */
export class Handset {
  readonly disk: Disk
  readonly web: Web
  private readonly bluetooth: Bluetooth
  /** Where it is, in WGS-84; nothing while its location service is off. A sandbox tells it, as it does browsers. */
  place?: Place = { longitude: 112.1, latitude: 28.2 }
  /** Whether its user lets the app know, perhaps only about where. */
  mayLocate: boolean | 'roughly' = true
  /** Whether its user lets the app look for devices nearby. */
  mayFindDevices = true
  /** How often the system has asked its user for the place. */
  questions = 0
  /** What the journey makes fail, as in `faults.set('Filesystem.readdir', new Refused(...))`. */
  readonly faults = new Map<string, Refused>()
  /** What the app has asked other apps of the phone for, as in "AppLauncher.openUrl". */
  readonly handedOver: { method: string; options: unknown }[] = []
  /** Above an iPhone's keyboard: it closes it. */
  hasKeyboardBar = false
  private app?: Container

  private constructor(
    root: string,
    sandbox: string,
    readonly system: System,
  ) {
    this.disk = new Disk(root, system)
    this.web = new Web(sandbox, system, told => {
      const [longitude, latitude] = told.split(',').map(Number)
      this.place = longitude && latitude ? { longitude, latitude } : undefined
    })
    this.bluetooth = new Bluetooth(
      sandbox,
      (event, data) => this.tell('BluetoothLe', event, data),
      () => !!this.place,
      () => this.mayFindDevices && this.mayLocate === true,
    )
  }

  static async create(sandbox: string, system: System = 'android'): Promise<Handset> {
    const phone = new Handset(await mkdtemp(join(tmpdir(), 'phone-')), sandbox, system)
    await phone.disk.prepare()
    return phone
  }

  /**
   * A web view that remembers nothing, as all that the phone keeps is on its disk. The app starts when the page goes to
   * its `origin`.
   */
  async open(context: BrowserContext): Promise<Page> {
    this.app = await Container.open(this, context)
    return this.app.page
  }

  /** The system ends the app: nothing of it gets to run any more, and no request of it goes on. */
  async kill(): Promise<void> {
    const app = this.app
    this.app = undefined
    this.web.drop()
    this.bluetooth.drop()
    await app?.end()
  }

  async throwAway(): Promise<void> {
    await this.kill()
    await rm(this.disk.root, { recursive: true, force: true })
  }

  /** Whether native code is at work for the app. */
  get isBusy(): boolean {
    return !!this.app?.underWay
  }

  readonly headers = () => pluginHeaders(this.system)

  get natives(): Record<string, Native> {
    return {
      ...this.own,
      BluetoothLe: this.bluetooth.plugin,
      CapacitorHttp: this.web.plugin,
      Filesystem: this.disk.plugin,
    }
  }

  // --- what happens to a phone ---------------------------------------------------------------------------------

  tell(plugin: string, event: string, data?: object, isKept = false): void {
    this.app?.tell(plugin, event, data, isKept)
  }

  /** Takes the network away or gives it back. A new one is first there, and then found to lead to the servers. */
  setNetwork(isThere: boolean): void {
    this.web.isThere = isThere
    const connectionType = isThere ? 'wifi' : 'none'
    if (isThere) this.tell('Network', 'networkStatusChange', { connected: false, connectionType })
    this.tell('Network', 'networkStatusChange', { connected: isThere, connectionType })
  }

  /** The back key of Android. */
  back(): void {
    this.tell('App', 'backButton', { canGoBack: false }, true)
  }

  /** Another app comes to the front, or this one again. The two systems tell it in opposite orders. */
  setFront(isActive: boolean): void {
    const change = () => this.tell('App', 'appStateChange', { isActive })
    const isFirst = isActive === (this.system === 'android')
    if (isFirst) change()
    this.tell('App', isActive ? 'resume' : 'pause')
    if (!isFirst) change()
  }

  /** The system asks its user something. The app below is still there, though not every event says so. */
  interrupt(): void {
    if (this.system === 'ios') this.tell('App', 'appStateChange', { isActive: false })
    else this.tell('App', 'pause')
    this.tell('App', 'appStateChange', { isActive: true })
    if (this.system === 'android') this.tell('App', 'resume')
  }

  /**
   * The photo's name, as the app gets it back. Android's camera is another app, which keeps a copy where it stands; an
   * iPhone's lies inside this one.
   */
  async photograph(name: string, content: Buffer): Promise<string> {
    if (this.system === 'ios') return name
    this.setFront(false)
    const folder = join(this.disk.folder('EXTERNAL'), 'Pictures')
    await mkdir(folder, { recursive: true })
    const taken = `JPEG_20261224_090000_${Math.random().toString().slice(2)}.jpg`
    await writeFile(join(folder, taken), content)
    return taken
  }

  // --- the native side of the plug-ins -------------------------------------------------------------------------

  private handOver(method: string, answer: unknown) {
    return (options: unknown) => {
      this.handedOver.push({ method, options })
      return answer
    }
  }

  /** Android gives other apps only what lies in the folders that the project names. */
  private checkShared(uri: string): void {
    const path = this.disk.pathOf(uri)
    if (this.system === 'ios') return
    const named = readFileSync('android/app/src/main/res/xml/file_paths.xml', 'utf8')
    const folders = {
      files: 'DATA',
      cache: 'CACHE',
      'external-files': 'EXTERNAL',
      external: 'EXTERNAL_STORAGE',
    }
    const isShared = [...named.matchAll(/<([\w-]+)-path [^>]*path="([^"]*)"/g)].some(([, kind, folder]) =>
      this.disk.real(path).startsWith(join(this.disk.folder(folders[kind as keyof typeof folders]), folder!)),
    )
    if (!isShared) throw new Refused(`Failed to find configured root that contains ${path}`)
  }

  private locates(): Place {
    if (!this.place) throw new Refused('Location services are not enabled.', 'OS-PLUG-GLOC-0007')
    return this.place
  }

  /** Android asks its user each time that more is wanted than he allows. */
  private located(isPrecise: boolean): Place {
    const place = this.locates()
    if (this.system === 'android' && !(isPrecise ? this.mayLocate === true : this.mayLocate)) {
      this.questions++
      this.interrupt()
    }
    if (!this.mayLocate) throw new Refused('Location permission request was denied.', 'OS-PLUG-GLOC-0003')
    return this.mayLocate === true ? place : { accuracy: 2000, ...place }
  }
  private permissions() {
    this.locates()
    const state = (isAllowed: boolean) => (isAllowed ? 'granted' : 'denied')
    return { location: state(this.mayLocate === true), coarseLocation: state(!!this.mayLocate) }
  }

  private get keyFile(): string {
    return join(this.disk.root, 'keys.json')
  }
  private keys(): Record<string, string> {
    try {
      return JSON.parse(readFileSync(this.keyFile, 'utf8')) as Record<string, string>
    } catch {
      return {}
    }
  }
  private changeKeys(keys: Record<string, string>): void {
    writeFileSync(this.keyFile, JSON.stringify(keys))
  }

  private readonly own: Record<string, Native> = {
    App: {
      getInfo: () => ({ name: 'Velmar安全', id: 'app.fieldwork', build: '81', version: '1.0.0' }),
      getLaunchUrl: () => undefined,
      getState: () => ({ isActive: true }),
      minimizeApp: () => this.setFront(false),
    },
    AppLauncher: {
      canOpenUrl: () => ({ value: true }),
      openUrl: this.handOver('AppLauncher.openUrl', { completed: true }),
    },
    Clipboard: { write: this.handOver('Clipboard.write', undefined) },
    Console: { log: () => undefined },
    Device: {
      getId: () => ({ identifier: '5f0c1de2a3b49687' }),
      getInfo: () => ({
        operatingSystem: this.system,
        platform: this.system,
        osVersion: '16',
        ...(this.system === 'android' && { androidSDKVersion: 36 }),
      }),
    },
    FileViewer: {
      openDocumentFromLocalPath: ({ path }) => {
        if (!existsSync(this.disk.real(path as string)))
          throw new Refused('The file you are trying to open does not exist.', 'OS-PLUG-FLVW-0004')
        // Android finds an app by the name's ending, which it reads from simple names only.
        if (this.system === 'android' && !/^[\w.()%-]+$/.test(basename(path as string)))
          throw new Refused('There is no app to open this document.', 'OS-PLUG-FLVW-0010')
        this.handedOver.push({ method: 'FileViewer.openDocumentFromLocalPath', options: { path } })
      },
    },
    Geolocation: {
      checkPermissions: () => this.permissions(),
      requestPermissions: () => this.permissions(),
      getCurrentPosition: ({ enableHighAccuracy }) => {
        const place = this.located(!!enableHighAccuracy)
        const { longitude, latitude, accuracy = 12, timestamp = Date.now() } = place
        const coords = { latitude, longitude, accuracy, altitude: 0, speed: 0 }
        return { timestamp, coords }
      },
    },
    Keyboard: {
      setAccessoryBarVisible: ({ isVisible }) => void (this.hasKeyboardBar = isVisible as boolean),
    },
    NativeSettings: {
      // Android answers when its user has left them again.
      open: async ({ optionAndroid, optionIOS }) => {
        const isAndroid = this.system === 'android'
        this.handedOver.push({
          method: 'NativeSettings.open',
          options: isAndroid ? optionAndroid : optionIOS,
        })
        if (isAndroid) await new Promise(resolve => setTimeout(resolve, 1500))
        return { status: true }
      },
    },
    Network: {
      getStatus: () => ({
        connected: this.web.isThere,
        connectionType: this.web.isThere ? 'wifi' : 'none',
      }),
    },
    PushNotifications: {
      requestPermissions: () => ({ receive: 'granted' }),
      // Its service has no settings in this build, and takes the whole app with it.
      register: () => this.kill(),
    },
    ScreenOrientation: { lock: () => undefined, unlock: () => undefined },
    SecureStorage: {
      internalGetItem: ({ prefixedKey }) => ({ data: this.keys()[prefixedKey as string] ?? null }),
      internalSetItem: ({ prefixedKey, data }) =>
        this.changeKeys({ ...this.keys(), [prefixedKey as string]: data as string }),
      internalRemoveItem: ({ prefixedKey }) => {
        const { [prefixedKey as string]: removed, ...others } = this.keys()
        this.changeKeys(others)
        return { success: removed !== undefined }
      },
    },
    Share: {
      canShare: () => ({ value: true }),
      share: options => {
        const { files = [] } = options as { files?: string[] }
        for (const file of files) this.checkShared(file)
        this.handedOver.push({ method: 'Share.share', options })
        return { activityType: 'app.neighbour' }
      },
    },
  }
}

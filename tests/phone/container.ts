import { readFileSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { extname, join } from 'node:path'
import type { BrowserContext, Page, Request, Route } from 'playwright-core'
import { kinds } from '../../sandbox/server/static'
import { stopScripts } from '../../scripts/browser'
import { phoneFolder } from '../../scripts/phoneApp.mjs'
import type { Handset } from './handset'
import { Refused, type Options } from './native'
import type { Reply } from './web'

/** The page's own address in the container. */
export const origin = 'https://localhost'

interface Call {
  callbackId: string
  pluginId: string
  methodName: string
  options: Options
}

/**
 * Both systems end in the same callNative, which takes text: Android's bridge hands over a string
 * already, whereas the iOS one hands over an object. The doubled backslash in the pattern becomes
 * a single one when the template is read.
 */
const waysToNative = {
  android: `
    window.androidBridge = { postMessage: text => callNative(text) }
    window.CapacitorHttpAndroidInterface = { isEnabled: () => true }`,
  // Its web view gives kept films and sounds without status and kind.
  ios: `
    window.webkit = { messageHandlers: { bridge: { postMessage: call => callNative(JSON.stringify(call)) } } }
    window.CapacitorNativeConfig = { cookiesEnabled: false, httpEnabled: true }
    const { fetch } = window
    window.fetch = async (...asked) => {
      const reply = await fetch(...asked)
      if (!/_capacitor_file_.*\\.(m4v|mov|mp4|aac|ac3|aiff|au|flac|m4a|mp3|wav)$/i.test(reply.url)) return reply
      const bare = new Response(await reply.arrayBuffer())
      return Object.defineProperties(bare, { status: { value: 0 }, ok: { value: false } })
    }`,
}

/** What the container puts before the page's own scripts. */
const firstScript = ({ system, headers }: Handset) => `
  if (window.top === window && location.origin === '${origin}') {
    window.Capacitor = { DEBUG: false, isLoggingEnabled: false, Plugins: {} }
    window.WEBVIEW_SERVER_URL = '${origin}'
    ${waysToNative[system]}
    ${readFileSync('node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js', 'utf8')}
    window.Capacitor.PluginHeaders = ${JSON.stringify(headers())}
  }`

/** One run of the app, as the container of a phone carries it out. */
export class Container {
  /**
   * Filled by open before it hands out the container.
   */
  page!: Page
  /**
   * Counts the plug-in calls being carried out. Adding and removing listeners are not counted.
   */
  underWay = 0
  private readonly listeners = new Map<string, Call[]>()
  /**
   * Events to be kept that found no listener, in the order in which they came.
   */
  private readonly retained = new Map<string, object[]>()
  private isOver = false

  /**
   * Setting up a run has to wait for the browser, which a constructor cannot do; open is the way
   * to get one.
   */
  private constructor(private readonly phone: Handset) {}

  static async open(phone: Handset, context: BrowserContext): Promise<Container> {
    const container = new Container(phone)
    // The binding, the script and the routes are in place before the page is made, so that its
    // very first load has them.
    await context.exposeBinding(
      'callNative',
      (_, text: string) => void container.call(JSON.parse(text) as Call),
    )
    await context.addInitScript(firstScript(phone))
    await context.route(/^http/, route => container.serve(route))
    container.page = await context.newPage()
    // A page that loads anew is told nothing that the last one wanted to hear.
    container.page.on('request', request => {
      if (request.isNavigationRequest()) container.listeners.clear()
    })
    return container
  }

  async end(): Promise<void> {
    // Set first, so that calls still finishing while the scripts stop and the context closes send
    // no answers to the page.
    this.isOver = true
    await stopScripts(this.page)
    await this.page.context().close()
  }

  // --- calls of plug-ins ---------------------------------------------------------------------------------------

  private async answer({ callbackId, pluginId, methodName }: Call, answer: object): Promise<void> {
    // The bridge gives the id -1 to calls that wait for no answer.
    if (this.isOver || callbackId === '-1') return
    const told = JSON.stringify({ callbackId, pluginId, methodName, ...answer })
    const tell = (text: string) =>
      (window as unknown as { Capacitor: { fromNative: (told: unknown) => void } }).Capacitor.fromNative(
        JSON.parse(text),
      )
    // The page may have gone meanwhile.
    await this.page.evaluate(tell, told).catch(() => undefined)
  }

  /**
   * With no listener, an event is kept if asked for and otherwise lost. With one or more, it goes
   * to them and is not kept.
   */
  tell(plugin: string, event: string, data: object | undefined, isKept: boolean): void {
    const name = `${plugin}.${event}`
    const listeners = this.listeners.get(name) ?? []
    if (!listeners.length && isKept) this.retained.set(name, [...(this.retained.get(name) ?? []), data ?? {}])
    // The save mark tells the bridge to hold on to the callback, since more events may follow. An
    // ordinary answer is sent without it.
    for (const listener of listeners) void this.answer(listener, { save: true, success: true, data })
  }

  private async call(call: Call): Promise<void> {
    if (this.isOver) return
    const { pluginId, methodName, options } = call
    const name = `${pluginId}.${options.eventName}`
    if (methodName === 'addListener') {
      this.listeners.set(name, [...(this.listeners.get(name) ?? []), call])
      // The first listener gets all that was kept, in order. The store is then emptied, so a
      // second listener does not hear it again.
      for (const data of this.retained.get(name) ?? [])
        void this.answer(call, { save: true, success: true, data })
      return void this.retained.delete(name)
    }
    if (methodName === 'removeListener') {
      // The id in the options is the one of the call that added the listener; the removing call
      // has an id of its own.
      const left = (this.listeners.get(name) ?? []).filter(each => each.callbackId !== options.callbackId)
      return void this.listeners.set(name, left)
    }
    this.underWay++
    try {
      const data = await this.act(call)
      await this.answer(call, { save: false, success: true, data })
    } catch (refused) {
      const { message, code } = refused as Refused
      await this.answer(call, { save: false, success: false, error: { message, code } })
    } finally {
      this.underWay--
    }
  }

  private act({ pluginId, methodName, options }: Call): unknown {
    const method = `${pluginId}.${methodName}`
    const fault = this.phone.faults.get(method)
    if (fault) throw fault
    const native = this.phone.natives[pluginId]?.[methodName]
    if (native) return native(options)
    console.error(`The simulated phone has no stand-in for ${method}: tests/phone/handset.ts`)
    throw new Refused(`no stand-in for ${method}`)
  }

  // --- what the web view loads ---------------------------------------------------------------------------------

  private async serve(route: Route): Promise<void> {
    const request = route.request()
    // A failure while finding the reply looks to the page like a refused connection. A missing
    // file is different: it gets a proper 404.
    const reply = await this.replyTo(request).catch(() => undefined)
    await (reply ? route.fulfill(reply) : route.abort('connectionrefused')).catch(() => undefined)
  }

  /**
   * Tells three kinds of address apart: other sites, requests that the native side makes for the
   * page, and the app's own files, which include what is kept on the phone's disk. The order
   * matters, as the last step answers whatever is left with a file.
   */
  private async replyTo(request: Request): Promise<Reply> {
    const url = new URL(request.url())
    const asked = { method: request.method(), headers: await request.allHeaders() }
    if (url.origin !== origin) {
      const reply = await this.phone.web.ask({
        ...asked,
        url: url.href,
        body: request.postDataBuffer() ?? undefined,
      })
      // The servers allow no other site to read them.
      return { ...reply, headers: { 'access-control-allow-origin': 'https://nobody', ...reply.headers } }
    }
    // The real address travels in the parameter u. As the page sees an answer from its own origin,
    // no header about other sites is needed.
    if (url.pathname.startsWith('/_capacitor_http_interceptor_')) {
      if (request.resourceType() === 'document') throw new Refused('No page comes from there')
      return this.phone.web.ask({ ...asked, url: url.searchParams.get('u')! })
    }
    const path = decodeURIComponent(url.pathname)
    // A path like /_capacitor_file_/data/a.jpg splits into an empty part and /data/a.jpg, which is
    // then looked up on the phone's disk.
    const [, kept] = path.split('/_capacitor_file_')
    if (kept) return fileReply(this.phone.disk.real(kept), asked.headers.range)
    // A last part without a dot is a page of the app, not a file: /pages/comm/home gets
    // index.html, and /assets/a.js gets that file.
    const isFile = path.split('/').at(-1)!.includes('.')
    return fileReply(join(phoneFolder, isFile ? path : 'index.html'))
  }
}

const shownKinds: Record<string, string> = {
  ...kinds,
  '.jpg': 'image/jpeg',
  '.mp4': 'video/mp4',
  '.webm': 'video/webm',
  '.m4a': 'audio/mp4',
}

async function fileReply(file: string, range?: string): Promise<Reply> {
  const body = await readFile(file).catch(() => undefined)
  if (!body) return { status: 404, headers: {}, body: Buffer.alloc(0) }
  const headers = { 'content-type': shownKinds[extname(file)] ?? 'application/octet-stream' }
  // For bytes=100-199 of 1000 bytes, from is 100 and to is 199. For bytes=100- the second is
  // empty, and the part runs to the end.
  const [, from = '0', to] = /bytes=(\d+)-(\d*)/.exec(range ?? '') ?? []
  if (!range) return { status: 200, headers, body }
  // The range names its last byte, but subarray stops before its end, hence the one added. The
  // header is reckoned from the part's real length: bytes=900-2000 of 1000 is told as 900-999.
  const part = body.subarray(Number(from), to ? Number(to) + 1 : undefined)
  const told = `bytes ${from}-${Number(from) + part.length - 1}/${body.length}`
  return { status: 206, headers: { ...headers, 'accept-ranges': 'bytes', 'content-range': told }, body: part }
}

import { mkdirSync } from 'node:fs'
import type { Browser, BrowserContext, FileChooser, Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach } from 'vitest'
import { launchBrowser, stopScripts } from '../scripts/browser'
import { startSandbox } from '../scripts/sandbox'
import { settling } from '../scripts/settled'
import { password } from '../sandbox/world/people'

export let address = ''
let stop: () => void
let browser: Browser
const phones: Phone[] = []

/** A sandbox of its own for the journeys of a file, fresh for each of them. */
export function useSandbox(env: Record<string, string> = {}): void {
  beforeAll(async () => {
    // The invented world's days are those of the phones.
    ;({ address, stop } = await startSandbox({ TZ: 'Asia/Shanghai', STRICT: '1', ...env }))
    browser = await launchBrowser()
  })
  beforeEach(async () => {
    for (const phone of phones.splice(0)) await phone.throwAway()
    await switchSandbox({ reset: true })
  })
  afterEach(async ({ task }) => {
    if (task.result?.state !== 'fail') return
    for (const [at, phone] of phones.entries())
      await phone.picture(`${task.name.replace(/\W+/g, '-')}-${at + 1}`).catch(() => undefined)
  })
  afterAll(async () => {
    for (const phone of phones.splice(0)) await phone.throwAway()
    await browser?.close()
    stop()
  })
}

const tellSandbox = async (what: string, told: Record<string, unknown>): Promise<void> =>
  void (await fetch(`${address}/sandbox/${what}`, { method: 'POST', body: JSON.stringify(told) }))

/** With a fresh world goes that everybody has read their messages, unless they are `unread`: they come in a popup. */
export async function switchSandbox({ unread, ...switches }: Record<string, unknown>): Promise<void> {
  await tellSandbox('switch', switches)
  if (switches.reset && !unread) await tellSandbox('messages/read', {})
}

/** The test centre has tested what this order brought; the named tools failed. */
export const testTools = (expOrder: string, fails: string[]): Promise<void> =>
  tellSandbox('tests', { expOrder, fails })

/** The test centre hands out the tools of this order, but for so many that it lacks. */
export const handOutTools = (needOrder: string, lacks: number): Promise<void> =>
  tellSandbox('needs', { needOrder, lacks })

/** The office declares people for titles of the ticket system, by their accounts. */
export const declare = (people: Record<string, 'DIRECTOR' | 'SIGNER' | 'LICENSOR'>): Promise<void> =>
  tellSandbox('declare', people)

/** The office gives people the place and the role that a colleague has, by their accounts. */
export const movePeople = (people: Record<string, string>): Promise<void> => tellSandbox('move', people)

/** What the servers hold. */
export async function state<T>(part: string): Promise<T> {
  return (await (await fetch(`${address}/sandbox/state?part=${part}`)).json()) as T
}

/** What has just come up is looked at before it is tapped: a faster tap counts as the second of a pair. */
export const glance = 300

/** The app keeps a copy of itself for times without a network. That takes a moment, so it waits until it is needed. */
function keepCopyLater(): void {
  const workers = navigator.serviceWorker
  const register = workers.register.bind(workers)
  const wanted = new Promise<void>(resolve => (window.keepCopy = resolve))
  workers.register = async (...given) => {
    await wanted
    return register(...given)
  }
}
/** Whether a tap would count as the second of a pair: the last one has just changed the page, or what lies over it. */
export function watchTaps(glance: number): void {
  const popups = '[role=dialog], [role=alertdialog], [role=menu]'
  const shown = () =>
    [...document.querySelectorAll<HTMLElement>(`${popups}, [data-page]`)]
      .filter(each => each.checkVisibility())
      .map(({ dataset }) => dataset.page)
      .join()
  let last = { time: -glance, isOver: false, shown: '' }
  const note = ({ target }: Event) =>
    (last = { time: performance.now(), isOver: !!(target as Element).closest(popups), shown: shown() })
  window.addEventListener('click', note, true)
  window.isHasty = () => performance.now() - last.time < glance && (last.isOver || shown() !== last.shown)
}
/** The app learns from the first answer that it runs on a sandbox. Here it knows before, and opens pages by their path. */
function knowSandbox(): void {
  if (location.protocol !== 'about:') localStorage.sandbox ??= '{"clock":0}'
}
/** Chromium forgets that there is no network where a page is loaded. */
function rememberNetwork(isOffline: boolean): void {
  if (location.protocol === 'about:') return
  sessionStorage.isOffline ??= isOffline ? '1' : ''
  if (sessionStorage.isOffline)
    Object.defineProperty(navigator, 'onLine', { get: () => !sessionStorage.isOffline })
}
/** The copy is made file by file. Loaded side by side before, they lie there already: that takes a fifth of the time. */
async function keepCopy(): Promise<void> {
  const workers = navigator.serviceWorker
  if (!(await workers.getRegistration())) {
    const list = await (await fetch('/sw.js')).text()
    const files = [...list.matchAll(/"revision":"([^"]+)","url":"([^"]+)"/g)].map(
      ([, revision, file]) => `/${file}?__WB_REVISION__=${encodeURIComponent(revision!)}`,
    )
    const copy = await caches.open(`workbox-precache-v2-${location.origin}/`)
    await copy.addAll(files)
  }
  window.keepCopy?.()
  await workers.ready
}
declare global {
  interface Window {
    keepCopy?: () => void
    isHasty?: () => boolean
  }
}

export interface ChosenFile {
  name: string
  mimeType: string
  buffer: Buffer
}

/** A phone with the app. Its storage outlives the app being killed. */
export class Phone {
  page!: Page
  /** Waits until the servers have answered, and the page has drawn what they said. */
  settled!: () => Promise<void>
  private context?: BrowserContext

  protected async newContext(): Promise<BrowserContext> {
    const context = await browser.newContext({
      viewport: { width: 390, height: 844 },
      hasTouch: true,
      isMobile: true,
      locale: 'zh-CN',
      timezoneId: 'Asia/Shanghai',
    })
    await context.addInitScript(knowSandbox)
    return context
  }

  protected watch(page: Page): void {
    this.page = page
    page.setDefaultTimeout(15_000)
    this.settled = settling(page)
  }

  /** Without a network it starts from its copy of itself. */
  async start(isOffline = false): Promise<void> {
    await this.context?.setOffline(isOffline)
    this.context ??= await this.newContext()
    this.watch(await this.context.newPage())
    await this.page.addInitScript(rememberNetwork, isOffline)
    await this.page.addInitScript(keepCopyLater)
    await this.page.addInitScript(watchTaps, glance)
    await this.page.goto(address)
  }

  /** As when the system needs the memory: nothing of the app gets to run any more. */
  async kill(): Promise<void> {
    await stopScripts(this.page)
    await this.page.close()
  }

  async restart(): Promise<void> {
    await this.kill()
    await this.start()
  }

  async throwAway(): Promise<void> {
    await this.context?.close()
  }

  async offline(there = true): Promise<void> {
    if (there) await this.page.evaluate(keepCopy)
    const isLoadedAnew = await this.page.evaluate(isOffline => {
      sessionStorage.isOffline = isOffline ? '1' : ''
      return Object.hasOwn(navigator, 'onLine')
    }, there)
    // It hasn't heard that the network was gone, so it wouldn't hear that it is back.
    if (isLoadedAnew && !there)
      for (const isOffline of [false, true]) await this.context!.setOffline(isOffline)
    await this.context!.setOffline(there)
    await this.page.waitForTimeout(glance)
  }

  /** Types account and password on the sign-in page. */
  async signIn(account: string, secret = password): Promise<void> {
    await this.page.getByPlaceholder('请输入账号').fill(account)
    await this.page.getByPlaceholder('请输入密码').fill(secret)
    await this.page.getByRole('button', { name: '登录' }).click()
  }

  /** Until the next tap counts as one of its own. */
  async look(): Promise<void> {
    await this.page.waitForFunction(() => !window.isHasty?.())
  }

  async at(path: string): Promise<void> {
    await this.page.locator(`[data-page="${path}"]`).locator('visible=true').waitFor()
    await this.look()
  }

  async sees(text: string | RegExp): Promise<void> {
    await this.page.getByText(text).locator('visible=true').first().waitFor()
  }

  async tap(text: string): Promise<void> {
    const found = this.page.getByText(text, { exact: true }).locator('visible=true').first()
    await found.waitFor()
    await this.look()
    await found.click()
  }

  /**
   * Gives the file that the app asks for after a tap. A picture that is told as a text is a real one with this text in its
   * file.
   */
  async choose(tap: () => Promise<void>, name: string, mimeType: string, content: string | Buffer) {
    const opening = this.page.waitForEvent('filechooser')
    // When the tap fails, nobody waits for it any more.
    opening.catch(() => undefined)
    await tap()
    const isDrawn = typeof content === 'string' && mimeType.startsWith('image/')
    const buffer = Buffer.concat([isDrawn ? dot : Buffer.of(), Buffer.from(content)])
    await this.give(await opening, { name, mimeType, buffer })
  }

  protected give(chooser: FileChooser, file: ChosenFile): Promise<void> {
    return chooser.setFiles(file)
  }

  /** The popup that comes after signing in where messages are `unread`. */
  async closeMessages(): Promise<void> {
    const popup = this.page.getByRole('dialog', { name: '未读消息' })
    await popup.getByRole('button', { name: '关闭' }).click()
  }

  /** What its camera sees: a JPEG with as many pixels as told, and as many details as photos have. */
  async seen(width = 640, height = 480): Promise<Buffer> {
    const text = await this.page.evaluate(
      ([width, height]) => {
        const [canvas, grain] = [document.createElement('canvas'), document.createElement('canvas')]
        Object.assign(canvas, { width, height })
        Object.assign(grain, { width: width / 4, height: height / 4 })
        const pen = grain.getContext('2d')!
        const dots = pen.createImageData(grain.width, grain.height)
        for (let at = 0; at < dots.data.length; at++) dots.data[at] = at % 4 === 3 ? 255 : Math.random() * 255
        pen.putImageData(dots, 0, 0)
        canvas.getContext('2d')!.drawImage(grain, 0, 0, width, height)
        return canvas.toDataURL('image/jpeg').split(',')[1]!
      },
      [width, height] as const,
    )
    return Buffer.from(text, 'base64')
  }

  async picture(name: string): Promise<void> {
    mkdirSync('test-results', { recursive: true })
    await this.page.screenshot({ path: `test-results/${name}.png` })
  }
}

/** The smallest picture. */
const dot = Buffer.from('R0lGODlhAQABAIAAAAAAAP///ywAAAAAAQABAAACAUwAOw==', 'base64')
/** Takes photos for the section with this title. Things can happen while the camera is open. */
export async function photograph(
  phone: Phone,
  title: string,
  count: number,
  meanwhile?: () => Promise<unknown>,
): Promise<void> {
  const { page } = phone
  const section = page.locator('section.card', {
    has: page.getByRole('heading', { name: title, exact: true }),
  })
  const before = await section.locator('img').count()
  const picture = await phone.seen()
  for (let taken = 1; taken <= count; taken++) {
    const shutter = section.getByRole('button', { name: '拍照' })
    const tap = async () => {
      await shutter.click()
      await meanwhile?.()
    }
    await phone.choose(tap, 'photo.jpg', 'image/jpeg', picture)
    await section
      .locator('img')
      .nth(before + taken - 1)
      .waitFor()
  }
}

export async function newPhone<T extends Phone = Phone>(phone: T = new Phone() as T): Promise<T> {
  phones.push(phone)
  await phone.start()
  return phone
}

import { markRaw, reactive, shallowReactive, shallowRef, type Component } from 'vue'
import { hideKeyboard, overlays } from '../ui'
import { splitAddress, toQueryText, type QueryValues } from './address'
import type { PageEntry, PagePath, TitleButton } from './types'

export type Hook = 'show' | 'hide' | 'unload' | 'pullDown' | 'titleButton' | 'back'
type Handler = (argument?: string) => unknown

/** A page, or the content of a tab inside one: where handlers are kept and what tells whether they are in view. */
export interface Scope {
  shown: boolean
  readonly handlers: Record<Hook, Handler[]>
  readonly parts: Set<Scope>
}

export interface Layer {
  close: () => void
}

export interface OpenPage extends Scope {
  readonly id: number
  readonly path: string
  readonly query: Record<string, string>
  readonly entry: PageEntry
  readonly view: Component
  /** On the clock of `performance`. Its own code may come much later. */
  readonly openedAt: number
  title: string
  buttons: TitleButton[]
  fill: boolean
  closed: boolean
  /** Its work is done: what would still be begun on it, as a photo, would go with it. */
  closing: boolean
  /** Something on it is being changed that a restart would lose. */
  editing: boolean
  /** The user went back from it. */
  left: boolean
  /** What was refused here stays in view until the next try. */
  refusal: string
  /** A title-bar button that was tapped before the page's own code was there. */
  early: string
  readonly layers: Layer[]
  /** What stops with the page. */
  readonly endings: Set<() => void>
  answered: (value: unknown) => void
  /** What the opener gets, however the page is left. */
  result?: unknown
}

interface Site {
  registry: Record<string, PageEntry>
  buttonsOf: (entry: PageEntry) => TitleButton[]
  appName: string
  view: (path: string) => Component
  /** Draws a title-bar button, given as `button`. */
  button: Component
}

export let site: Site
/** Layers of the app itself, over every page. */
export const appLayers: Layer[] = []
let lastId = 0

/** The page stack: the tab pages live below it until `restartAt`, and every page below the top stays alive. */
export const pages = shallowReactive({ tabs: [] as OpenPage[], stack: [] as OpenPage[] })
export const currentTab = shallowRef<string>()
export const tabBadges = reactive<Record<number, string>>({})

export const newScope = (): Scope =>
  shallowReactive({
    shown: false,
    handlers: { show: [], hide: [], unload: [], pullDown: [], titleButton: [], back: [] },
    parts: new Set<Scope>(),
  })

export const topPage = (): OpenPage | undefined =>
  pages.stack.at(-1) ?? pages.tabs.find(tab => tab.path === currentTab.value)

const chainOf = (scope: Scope): Scope[] => [
  scope,
  ...[...scope.parts].filter(part => part.shown).flatMap(chainOf),
]

/** Runs the handlers of a page and of the parts in view. */
export function run(scope: Scope, hook: Hook, argument?: string): unknown[] {
  return chainOf(scope).flatMap(part => part.handlers[hook].map(handler => handler(argument)))
}

const isDrawn = ({ handlers, parts }: Scope) =>
  parts.size > 0 || Object.values(handlers).some(list => list.length)

/** Who taps before the page's own code has come is heard as soon as it is there. */
export function tapTitleButton(page: OpenPage, name: string): void {
  if (isDrawn(page)) run(page, 'titleButton', name)
  else page.early = name
}

let inForeground = true
let seen: OpenPage | undefined

/** Tells the page that came into view, and the one that went. */
function settle(): void {
  const next = inForeground ? topPage() : undefined
  if (next === seen) return
  const former = seen
  seen = next
  if (former && !former.closed) {
    run(former, 'hide')
    former.shown = false
  }
  if (next) {
    next.shown = true
    run(next, 'show')
  }
}

export function setForeground(there: boolean): void {
  inForeground = there
  settle()
}

function make(path: string, query: Record<string, string>): OpenPage {
  const entry = site.registry[path] ?? {}
  return shallowReactive({
    ...newScope(),
    id: ++lastId,
    path,
    query,
    entry,
    view: markRaw(site.view(path)),
    openedAt: performance.now(),
    title: entry.title ?? site.appName,
    buttons: site.buttonsOf(entry),
    fill: false,
    closed: false,
    closing: false,
    editing: false,
    left: false,
    refusal: '',
    early: '',
    layers: shallowReactive([]),
    endings: new Set(),
    answered: () => undefined,
  })
}

function end(page: OpenPage, answer?: unknown): void {
  if (page.closed) return
  page.closed = true
  if (page.shown) run(page, 'hide')
  run(page, 'unload')
  page.shown = false
  for (const ending of page.endings) ending()
  page.answered(answer ?? page.result)
}

function leave(page: OpenPage, answer?: unknown): void {
  if (page.closed) return
  end(page, answer)
  pages.stack = pages.stack.filter(other => other !== page)
  settle()
}

function put(page: OpenPage): Promise<unknown> {
  hideKeyboard()
  const answer = new Promise<unknown>(resolve => (page.answered = resolve))
  pages.stack = [...pages.stack, page]
  settle()
  return answer
}

const isTab = (path: string) => site.registry[path]?.tab !== undefined

export function open(path: string, query: QueryValues = {}): Promise<unknown> {
  if (isTab(path)) {
    switchTab(path)
    return Promise.resolve(undefined)
  }
  return put(make(path, toQueryText(query)))
}

export function close(page: OpenPage, answer?: unknown): void {
  if (pages.stack.includes(page) && (pages.stack.length > 1 || pages.tabs.length > 0)) leave(page, answer)
}

export function replace(page: OpenPage, path: string, query: QueryValues = {}): void {
  if (isTab(path)) return switchTab(path)
  const at = pages.stack.indexOf(page)
  if (at < 0) return void open(path, query)
  const next = make(path, toQueryText(query))
  // The opener's question stays open: the page that took over answers it.
  next.answered = page.answered
  page.answered = () => undefined
  pages.stack = pages.stack.with(at, next)
  end(page)
  settle()
}

export function backTo(path: string): void {
  const at = pages.stack.findLastIndex(page => page.path === path)
  if (at < 0 && !pages.tabs.some(tab => tab.path === path)) return
  for (const page of pages.stack.slice(at + 1).reverse()) leave(page)
  if (at < 0) switchTab(path)
}

export function switchTab(path: string): void {
  if (!pages.tabs.some(tab => tab.path === path)) pages.tabs = [...pages.tabs, make(path, {})]
  currentTab.value = path
  for (const page of [...pages.stack].reverse()) end(page)
  pages.stack = []
  settle()
}

/** Ends every page, the tabs included, and begins anew. */
export function restartAt(path: string, query: QueryValues = {}): void {
  const former = [...pages.tabs, ...pages.stack].reverse()
  pages.tabs = []
  pages.stack = []
  currentTab.value = undefined
  for (const page of former) end(page)
  seen = undefined
  void open(path, query)
}

/** Opens an address that came as text, from a menu, a message or a scanned code; relative ones too. */
export function openAddress(from: OpenPage | undefined, address: string): Promise<unknown> {
  const { path, query } = splitAddress(address, from?.path ?? '')
  return open(path, query)
}

/** Opens it in place of all that stands above the tabs. No page is asked, and the tab below does not show. */
export function openInstead(address: string): void {
  const { path, query } = splitAddress(address, '')
  const [lowest, ...above] = pages.stack
  pages.stack = pages.stack.slice(0, 1)
  for (const page of above.reverse()) end(page)
  for (const { answer } of overlays.dialogs) answer(false)
  for (const { answer } of overlays.sheets) answer(undefined)
  if (lowest) replace(lowest, path, query)
  else void open(path, query)
}

/** The back key and the arrow: the topmost layer goes first, then the page. False when there is nothing to go back from. */
export function back(): boolean {
  if (overlays.masks.length) return true
  // The first of several is the one on the screen.
  const [question] = overlays.dialogs
  if (question) {
    if (question.showCancel) question.answer(false)
    return true
  }
  if (overlays.sheets.length) {
    overlays.sheets.at(-1)!.answer(undefined)
    return true
  }
  const page = topPage()
  if (!page) return false
  const layer = appLayers.at(-1) ?? page.layers.at(-1)
  if (layer) {
    layer.close()
    return true
  }
  if (run(page, 'back').includes(false)) return true
  if (page.entry.root || (pages.stack.length < 2 && pages.tabs.length === 0)) return false
  page.left = true
  leave(page)
  return true
}

/** No question, mask or popup lies over the page in view. */
export function isUncovered(): boolean {
  const { masks, dialogs, sheets } = overlays
  return [masks, dialogs, sheets, appLayers, topPage()?.layers ?? []].every(list => !list.length)
}

/** Nothing is open over the first page, and nothing is being written or changed. */
export function isAtRest(): boolean {
  const pagesAbove = pages.stack.length - (pages.tabs.length ? 0 : 1)
  const written = ':is(input, textarea):is(:focus, :not(:placeholder-shown, :read-only))'
  return (
    !pagesAbove &&
    isUncovered() &&
    !pages.tabs.some(({ editing }) => editing) &&
    !document.querySelector(written)
  )
}

export function setTabBadge(index: number, text: string): void {
  if (text) tabBadges[index] = text
  else delete tabBadges[index]
}

export function startPages(given: Site, first: PagePath): void {
  site = given
  restartAt(first)
}

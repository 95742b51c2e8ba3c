import { inject, onBeforeMount, onBeforeUnmount, onMounted, watch, type InjectionKey, type Ref } from 'vue'
import type { QueryValues } from './address'
import * as stack from './stack'
import type { Hook, Layer, OpenPage, Scope } from './stack'
import type { AppTypes, PagePath, TitleButton } from './types'

export const pageKey: InjectionKey<OpenPage> = Symbol('page')
export const scopeKey: InjectionKey<Scope> = Symbol('scope')

type AppEvents = AppTypes['events']
type Listen = <E extends keyof AppEvents>(event: E, listener: (payload: AppEvents[E]) => void) => () => void
let listen: Listen

/** The app hands its event table in. */
export function useEvents(on: Listen): void {
  listen = on
}

function openedBy(page: OpenPage) {
  const until = (end: () => void) => {
    const stop = () => {
      page.endings.delete(stop)
      end()
    }
    if (page.closed) end()
    else page.endings.add(stop)
    return stop
  }
  const after = (ms: number, work: () => void) => {
    const timer = setTimeout(() => {
      stop()
      work()
    }, ms)
    const stop = until(() => clearTimeout(timer))
    return stop
  }
  return {
    get path() {
      return page.path
    },
    get query() {
      return page.query
    },
    get openedAt() {
      return page.openedAt
    },
    get shown() {
      return page.shown
    },
    get closed() {
      return page.closed
    },
    get title() {
      return page.title
    },
    set title(text: string) {
      page.title = text
    },
    /** The app doesn't start again by itself meanwhile. */
    set editing(there: boolean) {
      page.editing = there
    },
    get buttons(): readonly TitleButton[] {
      return page.buttons
    },
    /** Nothing when the bar has no such button. An empty text hides it. */
    setButton(name: string, look: Partial<TitleButton>) {
      page.buttons = page.buttons.map(button => (button.name === name ? { ...button, ...look } : button))
    },
    /** What was refused here may be settled by what another page has done. */
    clearRefusal: () => void (page.refusal = ''),
    /** The page fills the frame and scrolls by itself. */
    fill() {
      page.fill = true
    },
    /** Resolves with the opened page's answer, or nothing when it closed without one. */
    open: async <T = unknown>(path: PagePath, query?: QueryValues) => {
      // What was asked for came too late: the user is elsewhere by now.
      if (page.left) return undefined
      const top = stack.topPage()
      // The first of two taps has opened it by now.
      if (!page.closed && top !== page && top?.path === path) return undefined
      return (await stack.open(path, query)) as T | undefined
    },
    openAddress: <T = unknown>(address: string) => stack.openAddress(page, address) as Promise<T | undefined>,
    answer: (value: unknown) => stack.close(page, value),
    close: () => stack.close(page),
    replace: (path: PagePath, query?: QueryValues) => stack.replace(page, path, query),
    backTo: (path: PagePath) => stack.backTo(path),
    switchTab: (path: PagePath) => stack.switchTab(path),
    restartAt: (path: PagePath, query?: QueryValues) => stack.restartAt(path, query),
    after,
    /** Leaves the user time to read a toast. Settles when the page is closed, so that an action stays locked. */
    closeAfter: (ms: number, answer?: unknown) =>
      new Promise<void>(resolve => {
        // Who goes back sooner brings it along.
        page.result = answer
        page.closing = true
        const settle = until(resolve)
        after(ms, () => {
          stack.close(page)
          // The only page stays.
          page.closing = false
          settle()
        })
      }),
    every(ms: number, work: () => void) {
      const timer = setInterval(work, ms)
      return until(() => clearInterval(timer))
    },
    on<E extends keyof AppEvents>(event: E, listener: (payload: AppEvents[E]) => void) {
      return until(listen(event, listener))
    },
  }
}

export type PageHandle = ReturnType<typeof openedBy>

/** The page that this component stands on. Taken in `setup`: later nobody else knows which page is acting. */
export function usePage(): PageHandle {
  const page = inject(pageKey)
  if (!page) throw new Error('usePage() belongs into the setup of a page or of a component on one')
  return openedBy(page)
}

/** The page, or the tab's content inside it, that this component stands on: what both share is kept under it. */
export const usePageScope = (): object | undefined => inject(scopeKey, undefined)

function keep(hook: Hook, handler: (argument?: string) => unknown): void {
  const scope = inject(scopeKey)
  if (!scope) throw new Error(`A page's handlers belong into the setup of a page or of a component on one`)
  scope.handlers[hook].push(handler)
  onBeforeUnmount(() => {
    const all = scope.handlers[hook]
    all.splice(all.indexOf(handler), 1)
  })
}

/** Runs once, before the first drawing. */
export function onLoad(load: (query: Record<string, string>) => unknown): void {
  const page = inject(pageKey)
  onBeforeMount(() => void load(page?.query ?? {}))
}

/** Runs each time the page, or the tab's content inside it, comes into view; also the first time. */
export function onShow(show: () => unknown): void {
  const scope = inject(scopeKey)
  keep('show', show)
  // What mounts while it is already in view missed the call.
  onMounted(() => void (scope?.shown && show()))
}

/** Out of view: covered by another page, closed, or the app went to the background. */
export const onHide = (hide: () => unknown): void => keep('hide', hide)
export const onUnload = (unload: () => unknown): void => keep('unload', unload)
/** The spinner stays until the promise settles. */
export const onPullDown = (reload: () => unknown): void => keep('pullDown', reload)
/** A button of the title bar, by the name that the page's entry gives it: 'help', 'filter', '保存'. */
export function onTitleButton(name: string, tap: () => unknown): void {
  const page = inject(pageKey)
  keep('titleButton', tapped => tapped === name && tap())
  onMounted(() => {
    if (page?.early !== name) return
    page.early = ''
    tap()
  })
}
/** Return false to stay. */
export const onBack = (back: () => boolean): void => keep('back', back)

/** A popup, drawer, picker or preview lies over its page: the back key closes the topmost first. */
export function useLayer(open: Ref<boolean>, close: () => void): void {
  const page = inject(pageKey, undefined)
  const layers = page?.layers ?? stack.appLayers
  const layer: Layer = { close }
  const leave = () => {
    const at = layers.indexOf(layer)
    if (at >= 0) layers.splice(at, 1)
  }
  watch(open, there => (there ? layers.push(layer) : leave()), { immediate: true })
  onBeforeUnmount(leave)
}

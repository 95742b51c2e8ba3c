import { shallowReactive } from 'vue'
import { Capacitor } from '@capacitor/core'

export type Outcome = 'success' | 'fail'

export interface Question {
  title?: string
  content: string
  /** Which record it is about, and how many: below the question's own words. */
  about?: string
  /** How it went, as far as the words don't say so by themselves. */
  icon?: Outcome
  confirmText?: string
  cancelText?: string
  showCancel?: boolean
}

interface Toast {
  id: number
  text: string
  /** Small, below the text. */
  note?: string
  icon?: Outcome
  /** Nobody has asked for it. */
  isNotice: boolean
  /** To be read from where the work is. */
  isLarge?: boolean
  /** On the page's own clock. */
  since: number
}

interface Dialog extends Required<Omit<Question, 'icon'>> {
  icon?: Outcome
  answer: (yes: boolean) => void
}

interface Sheet {
  title: string
  items: string[]
  answer: (index: number | undefined) => void
}

/** What lies over all pages. `UiHost` draws it; everybody else calls the functions below. */
export const overlays = shallowReactive({
  toast: undefined as Toast | undefined,
  dialogs: [] as Dialog[],
  sheets: [] as Sheet[],
  masks: [] as { text: string }[],
  /** How far the masked work is. */
  step: '',
})

let lastToast = 0
/** What is told while somebody waits to see whether it holds: all of it, or only what tells of something beside. */
const heldBack: { isAside: boolean; own: (() => void)[] }[] = []
/** What was refused last, until something else is tried or has worked. What failed beside it doesn't count. */
let refusal = ''
/** Texts say by themselves how it went; many of them are the servers' own. */
function iconOf(text: string): Outcome | undefined {
  if (/失败|错误|异常|超时|未能/.test(text)) return 'fail'
  return /成功/.test(text) && !/[未不没]/.test(text) ? 'success' : undefined
}
/** A question may speak of a failure without being one. */
const isAsked = (text: string) => /[?？]|是否/.test(text)
/** Until a green one was read. */
let aside: ReturnType<typeof setTimeout> | undefined
/** Failures name the app's version, for whoever is told of them. */
const withVersion = /^(.+?)\s*(当前版本[:：]?\s*\d.*|V ?\d+(?:\.\d+)+)$/s

/**
 * A new toast takes the place of the one before. Green tells that something worked, red that it didn't, for longer. One that
 * `stays` does so until the next tap, for whoever looks elsewhere just now. One that tells of something beside waits until
 * a green one was read, and until any has gone where it is only a notice.
 */
export function toast(
  text: string,
  options: { icon?: Outcome; duration?: number; stays?: boolean; isAside?: boolean } = {},
): void {
  const { isAside = false } = options
  const [, said = text, note] = withVersion.exec(text) ?? []
  const { icon = iconOf(said) } = options
  const isNotice = isAside && !icon
  const waits = heldBack.findLast(held => isAside || !held.isAside)
  // Whoever tells what was held back means it.
  if (waits) return void (isNotice || waits.own.push(() => toast(text, { ...options, isAside: false })))
  const current = overlays.toast
  if (current && (isNotice ? !current.isNotice : isAside && current.icon === 'success')) {
    // Only the newest: who has left the app and come back doesn't read that he has left.
    clearTimeout(aside)
    aside = setTimeout(() => lastToast === current.id && toast(text, options), 2000)
    return
  }
  const id = ++lastToast
  const duration = icon === 'fail' ? Math.max(5000, options.duration ?? 0) : (options.duration ?? 2000)
  if (icon && !isAside) refusal = icon === 'fail' ? said : ''
  overlays.toast = { id, text: said, note, icon, isNotice, isLarge: options.stays, since: performance.now() }
  const leave = () => overlays.toast?.id === id && (overlays.toast = undefined)
  if (options.stays) window.addEventListener('pointerdown', leave, { capture: true, once: true })
  else setTimeout(leave, duration)
}

/** Shows no toast during this work, or none that `isAside`. They come when `tell` is called, or never. */
export async function holdToasts<T>(
  work: () => Promise<T>,
  isAside = false,
): Promise<{ result: T; tell: () => void }> {
  const held = { isAside, own: [] as (() => void)[] }
  heldBack.push(held)
  try {
    return { result: await work(), tell: () => held.own.forEach(show => show()) }
  } finally {
    heldBack.splice(heldBack.indexOf(held), 1)
  }
}

/** Takes back what no longer holds. */
export function clearToast(): void {
  lastToast++
  overlays.toast = undefined
  refusal = ''
}

export const lastRefusal = (): string => refusal

/** Asks; several questions wait for each other. One that is `outdated` takes itself back. */
export function ask(question: Question, outdated?: Promise<unknown>): Promise<boolean> {
  return new Promise(resolve => {
    const dialog: Dialog = {
      title: '',
      about: '',
      icon: isAsked(question.content) ? undefined : iconOf(question.content),
      confirmText: '确定',
      cancelText: '取消',
      showCancel: true,
      ...question,
      answer: yes => {
        overlays.dialogs = overlays.dialogs.filter(other => other !== dialog)
        resolve(yes)
      },
    }
    overlays.dialogs = [...overlays.dialogs, dialog]
    void outdated?.then(() => dialog.answer(false))
  })
}

/** An action sheet; gives the index of the choice, or nothing. */
export function actionSheet(items: string[], title = ''): Promise<number | undefined> {
  return new Promise(resolve => {
    const shown: Sheet = {
      title,
      items,
      answer: index => {
        overlays.sheets = overlays.sheets.filter(other => other !== shown)
        resolve(index)
      },
    }
    overlays.sheets = [...overlays.sheets, shown]
  })
}

/** Masks the screen while the work runs. Several share one mask, and each takes away only its own. */
export async function busy<T>(text: string, work: () => Promise<T>): Promise<T> {
  const mask = { text }
  overlays.masks = [...overlays.masks, mask]
  try {
    return await work()
  } finally {
    overlays.masks = overlays.masks.filter(other => other !== mask)
  }
}

/** Shown on the mask, until the next one or none. */
export const tellStep = (text = ''): void => void (overlays.step = text)

export async function copy(text: string): Promise<boolean> {
  const { Clipboard } = await import('@capacitor/clipboard')
  return Clipboard.write({ string: text }).then(
    () => true,
    () => false,
  )
}

export function call(phone: string): void {
  window.location.href = `tel:${encodeURIComponent(phone)}`
}

/** The system's own short notice; a browser has none. What the app tells meanwhile comes first. */
export function nativeToast(text: string): void {
  if (Capacitor.isNativePlatform()) toast(text, { isAside: true })
}

export const hideKeyboard = (): void => (document.activeElement as HTMLElement | null)?.blur()

import { nextTick, reactive, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { allWritten, change, peek, read } from '@/common/storage'
import { onHide } from '@/platform/pages'
import { ask } from '@/platform/ui'
import { changedPaths, changesOf, copy, isDiff, joined, layOver, type Change, type Rules } from './changes'

/** What was begun under this name: the members that were changed. */
export function draftOf<F extends object>(name: string): F | undefined {
  const stored = read('formDrafts')[name]
  return (stored && isDiff(stored) ? stored.now : stored) as F | undefined
}

/** What was begun on a page of its own for the record of this name is kept, and given up, with it. */
export const partOf = (name: string, part: string) => `${name}/${part}`

/** What the changed members were before. */
export function formerOf(name: string): object {
  const stored = read('formDrafts')[name]
  return stored && isDiff(stored) ? stored.was : {}
}

/** What is kept under names that begin with this one. */
export const partsOf = <F extends object>(name: string): F[] =>
  Object.entries(read('formDrafts'))
    .filter(([each]) => each.startsWith(partOf(name, '')))
    .map(([, stored]) => stored as F)

/** Names of drafts that the server has, until they are dropped. */
const arrived = new Set<string>()
export const noteArrival = (name: string): void => void arrived.add(name)

/** Keeps what differs from the start of a form; all of it where nothing is said of that. */
export const keepDraft = (name: string, form: object, start?: object, bundles?: string[][]): Promise<void> =>
  change('formDrafts', drafts => ({ ...drafts, [name]: start ? changesOf(start, form, bundles) : form }))

/** What a full phone can't let go of comes up again after its next start. */
export function dropDraft(name: string): Promise<void> {
  const isSent = arrived.delete(name) && !!draftOf(name)
  return change('formDrafts', drafts =>
    Object.fromEntries(
      Object.entries(drafts).filter(([each]) => each !== name && !each.startsWith(partOf(name, ''))),
    ),
  ).catch(() => {
    const content = '已提交成功，但手机存储空间不足，草稿未能删除，请勿重复提交'
    if (isSent) void ask({ content, icon: 'success', showCancel: false })
  })
}

/** The record with what was begun on it, and the changes that somebody has to choose about. */
export function withDraft<F extends object>(name: string, record: F, rules?: Rules) {
  const form = reactive(copy(record)) as F
  const stored = read('formDrafts')[name]
  const disputed: Change[][] = stored && isDiff(stored) ? layOver(form, stored, rules) : []
  return { form, disputed }
}

/** Drafts with changes that are not written yet. */
const unwritten = new Set<() => void>()

/** What has just been taken can't be typed again: its draft is written at once. Settles when it is safe. */
export async function saveDrafts(): Promise<void> {
  // The form hears of it first.
  await nextTick()
  for (const save of unwritten) save()
  await allWritten()
}

/**
 * Keeps on the phone what somebody changes: the system may end the app at any moment, the camera alone is reason
 * enough. It stays until it was sent, or its writer gave it up.
 */
export function useDraft<F extends object>(
  name: MaybeRefOrGetter<string>,
  form: () => F,
  isChanged = () => true,
  /** What the form began with: only what differs from it is kept. */
  start: () => object | undefined = () => undefined,
  /** All of the form is there: what is unchanged now was taken back, and doesn't come up again. */
  isThere = () => false,
) {
  let isOver = false
  let timer: ReturnType<typeof setTimeout> | undefined
  let last = copy(form())
  const knownBundles = () => {
    const stored = peek('formDrafts')[toValue(name)]
    return (stored && isDiff(stored) && stored.bundles) || []
  }
  let bundles = knownBundles()

  const save = async () => {
    if (!isOver) await keepDraft(toValue(name), form(), start(), bundles)
  }
  const saveChanged = () => {
    clearTimeout(timer)
    unwritten.delete(saveChanged)
    const own = toValue(name)
    if (isChanged()) void save().catch(() => undefined)
    else if (isThere() && draftOf(own))
      void change('formDrafts', ({ [own]: _, ...others }) => others).catch(() => undefined)
  }
  watch(
    form,
    (now, before) => {
      const next = copy(now)
      bundles = now === before ? joined(bundles, changedPaths(last, next)) : knownBundles()
      last = next
      clearTimeout(timer)
      timer = setTimeout(saveChanged, 300)
      unwritten.add(saveChanged)
    },
    { deep: true, flush: 'post' },
  )
  onHide(saveChanged)

  function forget(): Promise<void> {
    isOver = true
    return dropDraft(toValue(name))
  }
  return {
    save,
    forget,
    bundles: () => bundles,
    /** What the form holds now was loaded, not written. */
    began: () => void (last = copy(form())),
  }
}

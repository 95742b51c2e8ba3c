import { watch } from 'vue'
import { change, read } from '@/common/storage'
import { onHide } from '@/platform/pages'

export const draftOf = <F extends object>(name: string) => read('formDrafts')[name] as F | undefined

/** What was begun on a page of its own for the record of this name is kept, and given up, with it. */
export const partOf = (name: string, part: string) => `${name}/${part}`

export const keepDraft = (name: string, form: object): Promise<void> =>
  change('formDrafts', drafts => ({ ...drafts, [name]: form }))

export const dropDraft = (name: string): Promise<void> =>
  change('formDrafts', drafts =>
    Object.fromEntries(
      Object.entries(drafts).filter(([each]) => each !== name && !each.startsWith(partOf(name, ''))),
    ),
  ).catch(() => undefined)

/**
 * Keeps on the phone what is being written: the system may end the app at any moment, the camera alone is reason
 * enough. It stays until it was sent, or its writer gave it up.
 */
export function useDraft<F extends object>(name: string, form: () => F, isChanged = () => true) {
  let isOver = false
  let timer: ReturnType<typeof setTimeout> | undefined

  const save = async () => {
    if (!isOver) await keepDraft(name, form())
  }
  const keep = () => {
    if (isChanged()) void save().catch(() => undefined)
  }
  watch(
    form,
    () => {
      clearTimeout(timer)
      timer = setTimeout(keep, 300)
    },
    { deep: true },
  )
  onHide(keep)

  function forget(): Promise<void> {
    isOver = true
    return dropDraft(name)
  }
  return { save, forget }
}

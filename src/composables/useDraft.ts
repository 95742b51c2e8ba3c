import { watch } from 'vue'
import { change, read } from '@/common/storage'
import { onHide } from '@/platform/pages'

export const draftOf = <F extends object>(name: string) => read('formDrafts')[name] as F | undefined

/**
 * Keeps on the phone what is being written: the system may end the app at any moment, the camera alone is reason
 * enough. It stays until it was sent, or its writer gave it up.
 */
export function useDraft<F extends object>(name: string, form: () => F, isChanged = () => true) {
  let isOver = false
  let timer: ReturnType<typeof setTimeout> | undefined

  const save = () => change('formDrafts', old => ({ ...old, [name]: form() }))
  const keep = () => {
    if (!isOver && isChanged()) void save().catch(() => undefined)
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
    return change('formDrafts', ({ [name]: _, ...others }) => others)
  }
  return { save, forget }
}

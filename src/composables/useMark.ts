import { ref, shallowRef, watch } from 'vue'

const mark = shallowRef<{ field: string; text: string }>()

/** Tells the field of this label, on the page in view, that a check complained of it. */
export const markField = (field: string, text: string): void => void (mark.value = { field, text })

/** What is wrong with a field. The page scrolls to it when something is; whoever changes the field empties it. */
export function useMark(label: () => string, element: () => HTMLElement | null | undefined) {
  const wrong = ref('')
  watch(
    mark,
    found => {
      const row = element()
      // Pages that lie below may have a field of the same name.
      const isMeant = found?.field === label() && !!row?.offsetParent
      wrong.value = isMeant ? found.text : ''
      if (isMeant) row.scrollIntoView({ behavior: 'smooth', block: 'center' })
    },
    { flush: 'post' },
  )
  return wrong
}

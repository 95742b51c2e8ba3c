import { ref, shallowRef, watch } from 'vue'

const mark = shallowRef<{ field: string; text: string }>()

/** Tells the field of this label, on the page in view, that a check complained of it. */
export const markField = (field: string, text: string): void => void (mark.value = { field, text })

/**
 * What is wrong with a field, until it is touched. The page scrolls there. What a field lacks may be counted: then the
 * reason stays until there is more or less of it.
 */
export function useMark(
  label: () => string,
  element: () => HTMLElement | null | undefined,
  count: () => number | undefined = () => undefined,
) {
  const wrong = ref('')
  watch(count, () => (wrong.value = ''))
  const settle = ({ type, target }: Event) => {
    // Until something is typed, the reason is still worth reading.
    if (type === 'input' || !(target as HTMLElement).matches('input, textarea')) wrong.value = ''
  }
  watch(
    mark,
    found => {
      const head = element()
      // Pages that lie below may have a field of the same name.
      const isMeant = found?.field === label() && !!head?.offsetParent
      wrong.value = isMeant ? found.text : ''
      if (!isMeant) return
      head.scrollIntoView({ behavior: 'smooth', block: 'center' })
      if (count() !== undefined) return
      const field = head.closest('.form-row, .card')
      // Some of what stands there keeps its taps to itself.
      for (const event of ['input', 'click']) field?.addEventListener(event, settle, true)
    },
    { flush: 'post' },
  )
  return wrong
}

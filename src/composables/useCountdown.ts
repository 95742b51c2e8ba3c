import { ref } from 'vue'
import { usePage } from '@/platform/pages'

/** Seconds that run down to 0 while the page lives. */
export function useCountdown() {
  const page = usePage()
  const left = ref(0)
  let stop: (() => void) | undefined
  const start = (seconds: number) => {
    stop?.()
    left.value = seconds
    stop = page.every(1000, () => {
      if (--left.value <= 0) stop?.()
    })
  }
  return { left, start }
}

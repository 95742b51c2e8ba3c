import { onBeforeUnmount, onMounted, watch, type ShallowRef } from 'vue'
import { usePageScroller } from '@/platform/pages'

/**
 * The heading of a long table stays in view while the page scrolls, below the tabs that do. `sticky` doesn't get out of a
 * wide table's frame.
 */
export function useHeadInView(head: Readonly<ShallowRef<HTMLElement | null>>, rows: () => unknown): void {
  const scroller = usePageScroller()
  function follow() {
    const box = scroller?.value
    const table = head.value?.parentElement
    if (!box || !table) return
    const tabs = [...box.querySelectorAll('[role=tablist]')].filter(
      each => each.compareDocumentPosition(table) & Node.DOCUMENT_POSITION_FOLLOWING,
    )
    const edge = Math.max(
      box.getBoundingClientRect().top,
      ...tabs.map(each => each.getBoundingClientRect().bottom),
    )
    const { top, height } = table.getBoundingClientRect()
    const past = Math.min(edge - top, height - head.value!.offsetHeight)
    head.value!.style.transform = past > 0 ? `translateY(${past}px)` : ''
  }
  onMounted(() => scroller?.value?.addEventListener('scroll', follow, { passive: true }))
  onBeforeUnmount(() => scroller?.value?.removeEventListener('scroll', follow))
  watch([head, rows], follow, { flush: 'post' })
}

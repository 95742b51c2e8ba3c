import { nextTick, ref, type Ref } from 'vue'

interface Spot {
  x: number
  y: number
}

/**
 * Two fingers enlarge what a scrolling area holds, and so does a double tap; one finger then moves it.
 * What lies under the fingers stays there. `touches` is bound to the area.
 */
export function useZoom(area: Readonly<Ref<HTMLElement | null>>, most = 4) {
  const scale = ref(1)

  async function enlarge(wanted: number, at: Spot, spot = under(at)) {
    scale.value = Math.min(most, Math.max(1, wanted))
    await nextTick()
    area.value?.scrollTo(spot.x * scale.value - at.x, spot.y * scale.value - at.y)
  }

  function inArea({ clientX, clientY }: Touch | MouseEvent): Spot {
    const { left = 0, top = 0 } = area.value?.getBoundingClientRect() ?? {}
    return { x: clientX - left, y: clientY - top }
  }
  /** The place of the content, as it lies without being enlarged. */
  const under = ({ x, y }: Spot): Spot => ({
    x: (x + (area.value?.scrollLeft ?? 0)) / scale.value,
    y: (y + (area.value?.scrollTop ?? 0)) / scale.value,
  })

  function fingers({ touches }: TouchEvent) {
    const [a, b] = [...touches].map(inArea)
    if (!a || !b) return undefined
    return { middle: { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 }, apart: Math.hypot(a.x - b.x, a.y - b.y) }
  }

  let start: { spot: Spot; apart: number; scale: number } | undefined
  const begin = (event: TouchEvent) => {
    const two = fingers(event)
    start = two && { spot: under(two.middle), apart: two.apart, scale: scale.value }
  }

  return {
    scale,
    reset: () => (scale.value = 1),
    touches: {
      onTouchstartPassive: begin,
      onTouchendPassive: begin,
      onTouchmove(event: TouchEvent) {
        const two = fingers(event)
        // Nothing around it moves along.
        if (two || scale.value > 1) event.stopPropagation()
        if (!two || !start) return
        event.preventDefault()
        void enlarge((start.scale * two.apart) / start.apart, two.middle, start.spot)
      },
      onDblclick: (event: MouseEvent) => enlarge(scale.value > 1 ? 1 : most / 2, inArea(event)),
    },
  }
}

/** Tells of swipes to the right; what it returns is bound to the element that is swiped over. */
export function useSwipe(swiped: () => unknown) {
  let start: Touch | undefined
  return {
    onTouchstartPassive: (event: TouchEvent) => void (start = event.touches[0]),
    onTouchendPassive({ changedTouches: [end] }: TouchEvent) {
      if (!start || !end) return
      const aside = end.clientX - start.clientX
      // Scrolling is rarely quite upright.
      if (aside > 70 && aside >= Math.abs(end.clientY - start.clientY)) swiped()
    },
  }
}

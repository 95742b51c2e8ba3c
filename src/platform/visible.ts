/** Runs once, as soon as the element is in view. What lies on a covered page or a hidden tab is not. */
export function whenVisible(element: Element, run: () => void): () => void {
  const observer = new IntersectionObserver(entries => {
    if (!entries.some(entry => entry.isIntersecting)) return
    observer.disconnect()
    run()
  })
  observer.observe(element)
  return () => observer.disconnect()
}

/** Tells the height of an element that went far out of a scroller's view, and nothing when it comes near again. */
export function watchNearness(
  element: Element,
  scroller: Element | undefined,
  tell: (height?: number) => void,
): () => void {
  // What lies in a drawer scrolls by itself.
  if (!scroller?.contains(element)) return () => undefined
  const observer = new IntersectionObserver(
    ([entry]) => {
      // On a covered page nothing has a height.
      const { height } = entry!.boundingClientRect
      if (height) tell(entry!.isIntersecting ? undefined : height)
    },
    { root: scroller, rootMargin: '2500px 0px' },
  )
  observer.observe(element)
  return () => observer.disconnect()
}

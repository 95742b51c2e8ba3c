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

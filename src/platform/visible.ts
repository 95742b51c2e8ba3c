import { pause, within } from './patience'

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

const frame = () => new Promise(resolve => requestAnimationFrame(resolve))
async function shown(): Promise<void> {
  await frame()
  await frame()
  // Work right within a frame would hold that one up.
  await pause(0)
}

/** What was changed is on the screen. Nothing is drawn while the app is out of sight: then it goes on soon. */
export const drawn = (): Promise<void> => within(100, shown(), undefined)

import { overlays } from '../ui'
import { topPage } from './stack'

/** As long as the second tap of a pair may take, and as far as the finger may stray. */
const pause = 300
const stray = 30

let last: { surface: unknown; time: number; x: number; y: number } | undefined

/** Two quick taps on one button, and the first has changed what lies under the finger: the second was not meant for it. */
export function dropHastyTap(event: MouseEvent): void {
  // Keys and scripts have no finger.
  if (!event.detail) return
  const { timeStamp: time, clientX: x, clientY: y } = event
  const page = topPage()
  const surface = overlays.dialogs[0] ?? overlays.sheets.at(-1) ?? page?.layers.at(-1) ?? page
  const isSecond =
    last && time - last.time < pause && Math.abs(x - last.x) < stray && Math.abs(y - last.y) < stray
  if (isSecond && surface !== last!.surface) {
    event.preventDefault()
    event.stopPropagation()
  }
  last = { surface, time, x, y }
}

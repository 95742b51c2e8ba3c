import { formatDate } from '@/common/public/dates'
import { today } from '@/platform/clock'
import { onPullDown, onShow } from '@/platform/pages'

/** For a page that stayed open overnight: what it shows as today's is yesterday's by now. */
export function onNewDay(reload: () => unknown): void {
  let seen = formatDate(today())
  const look = () => {
    const day = formatDate(today())
    if (day === seen) return undefined
    seen = day
    return reload()
  }
  onShow(look)
  onPullDown(look)
}

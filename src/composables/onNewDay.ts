import { formatDate } from '@/common/public/dates'
import { today } from '@/platform/clock'
import { onShow } from '@/platform/pages'

/** For a page that stayed open overnight: what it shows as today's is yesterday's by now. */
export function onNewDay(reload: () => unknown): void {
  let seen = formatDate(today())
  onShow(() => {
    const day = formatDate(today())
    if (day === seen) return
    seen = day
    reload()
  })
}

import { formatDate } from '@/common/public/dates'
import { read, write } from '@/common/storage'

/**
 * Keeps the day that the server's `Date` header tells. Phones' clocks go wrong, so what is deleted for good goes by
 * `read('serverDay')`.
 */
export function hearServerDay(header = ''): void {
  const time = Date.parse(header)
  if (Number.isNaN(time)) return
  const day = formatDate(new Date(time))
  if (day !== read('serverDay')) void write('serverDay', day)
}

import { formatDate, getIntervalDay } from '@/common/public/dates'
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

export interface Kept {
  /** The last day that the server had told when this came onto the phone. */
  heardBefore?: string
  /** From this day on it is not needed any more. */
  deadTime?: string
}

/**
 * The phone's clock may have been wrong then, and may be now: things stay for so many days of the server, which begin when
 * it tells a later one.
 */
export function withSureEnd<K extends Kept>(item: K, days: number): K {
  const day = read('serverDay')
  if (item.heardBefore === undefined || day <= item.heardBefore) return item
  const soonest = getIntervalDay(days - 1, day)
  const { deadTime = '' } = item
  return { ...item, heardBefore: undefined, deadTime: soonest > deadTime ? soonest : deadTime }
}
export const hasEnded = ({ heardBefore, deadTime }: Kept): boolean =>
  heardBefore === undefined && !!deadTime && deadTime <= read('serverDay')

import { ref } from 'vue'
import { formatDate, getIntervalDay } from '@/common/public/dates'
import { read, write } from '@/common/storage'
import { now, today } from '@/platform/clock'

const minute = 60_000
/** The servers count days in China. */
const zone = 480 * minute

/** Told where today's work is shown and begun; empty while the phone has the same day as the servers. */
export const wrongDay = ref('')

/** Lines don't break in it. */
const dotted = (day: string) => day.replaceAll('-', '.')

/** Around midnight a clock that is a little off is no wrong date. */
function compareDays(time: number, day: string): void {
  const phone = formatDate(today())
  const isNear = Math.abs(now() - today().getTimezoneOffset() * minute - time - zone) < 5 * minute
  wrongDay.value =
    phone === day || isNear
      ? ''
      : `手机日期是 ${dotted(phone)}，服务器日期是 ${dotted(day)}，显示的今日作业可能不对。请在系统设置中校准日期和时区`
}

/**
 * Keeps the day that the server's `Date` header tells. Phones' clocks go wrong, so what is deleted for good goes by
 * `read('serverDay')`.
 */
export function hearServerDay(header = ''): void {
  const time = Date.parse(header)
  if (Number.isNaN(time)) return
  const day = new Date(time + zone).toISOString().slice(0, 10)
  compareDays(time, day)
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

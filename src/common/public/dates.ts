/*
 * Turns texts and timestamps into local dates and back, and derives days, spans and ranges from
 * them. Text comes in through parseDate, or through timeText when its shape is uncertain, and
 * dates leave through formatDate. Shifts by whole days go through addDays, which the week helpers
 * build on too, while minutes and differences are counted in milliseconds. No state is kept
 * between calls.
 */
import { now, today } from '@/platform/clock'

// Local calendar dates; weeks run from Monday to Sunday. Everything reads the clock at each call.

const two = (value: number) => String(value).padStart(2, '0')

/** Knows yyyy (YYYY), MM, dd (DD), HH and hh (both 00 to 23), mm and ss. */
export function formatDate(date: Date, pattern = 'yyyy-MM-dd'): string {
  const parts: Record<string, string> = {
    yyyy: String(date.getFullYear()),
    MM: two(date.getMonth() + 1),
    dd: two(date.getDate()),
    HH: two(date.getHours()),
    mm: two(date.getMinutes()),
    ss: two(date.getSeconds()),
  }
  // All signs are replaced in one pass, so digits already put in are not read again. Case matters:
  // MM is the month, mm the minute.
  return pattern.replace(/yyyy|YYYY|MM|dd|DD|HH|hh|mm|ss/g, sign => {
    const known: Record<string, string> = { YYYY: 'yyyy', DD: 'dd', hh: 'HH' }
    return parts[known[sign] ?? sign]!
  })
}

export const getFormatTimeWithDate = (date: Date): string => formatDate(date, 'yyyy-MM-dd HH:mm:ss')

/** "yyyy-MM-dd", with a time of day or without, as local time. */
export function parseDate(text: string): Date {
  // Only the groups of digits count, whatever separates them. "2024-06-02" yields 2024, 6 and 2 at
  // midnight; text without digits leaves the year NaN and gives an invalid date.
  const [year = NaN, month = 1, day = 1, hour = 0, minute = 0, second = 0] = (text.match(/\d+/g) ?? []).map(
    Number,
  )
  return new Date(year, month - 1, day, hour, minute, second)
}

/** A time as some servers send it: milliseconds, also as text, or a date with its zone or without. */
export type TimeValue = string | number | null | undefined
export function timeText(value: TimeValue, pattern?: string): string {
  const text = String(value ?? '')
  // "12个月" is no time.
  if (!/^\d{4}/.test(text)) return text
  // The parts let "+0800" be rebuilt as "+08:00", the standard form for Date. A date without a T
  // or a zone doesn't match and is taken as local time.
  const zoned = /^(.+T.+?)(Z|[+-]\d\d):?(\d\d)?$/.exec(text)
  const date = /^\d{11,}$/.test(text)
    ? new Date(Number(text))
    : zoned
      ? new Date(`${zoned[1]}${zoned[2]}${zoned[3] ? `:${zoned[3]}` : ''}`)
      : parseDate(text)
  // "20240305" is too short for milliseconds and makes no valid date as a year, so it comes back
  // as it is.
  return Number.isNaN(date.getTime()) ? text : formatDate(date, pattern)
}

const asDate = (value: Date | string) => (typeof value === 'string' ? parseDate(value) : value)

export function addDays(date: Date, days: number): Date {
  // The copy leaves the caller's date as it was. setDate rolls over month ends, so 29 February
  // 2024 plus 1 is 1 March.
  const moved = new Date(date)
  moved.setDate(moved.getDate() + days)
  return moved
}

export const getAfterDate = (days: number): string => formatDate(addDays(today(), days))
export const getBeforeDate = (days: number): string => getAfterDate(-days)
const getTomorrowTime = (): string => getAfterDate(1)
export const getIntervalDay = (days: number, start?: string): string =>
  formatDate(addDays(start ? parseDate(start) : today(), days))

const yearsFromNow = (years: number) => {
  const date = today()
  // From 29 February, a year without that day gives 1 March.
  return formatDate(new Date(date.getFullYear() + years, date.getMonth(), date.getDate()))
}
/** The days that a picker offers: for papers that end, and for what has happened. */
export const future = (years = 60) => ({ from: getTomorrowTime(), until: yearsFromNow(years) })
export const past = () => ({ from: yearsFromNow(-60), until: formatDate(today()) })

export const getBehindTime = (minutes: number, text: string): string =>
  getFormatTimeWithDate(new Date(parseDate(text).getTime() + minutes * 60_000))

// --- differences ---------------------------------------------------------------------------------------------

export const day = 86_400_000

export const compareDates = (first: string, second: string): number =>
  parseDate(second).getTime() - parseDate(first).getTime()
/**
 * Positive for a time that has passed, negative for one to come.
 */
export const compareNow = (text: string): number => now() - parseDate(text).getTime()
export const getDateDiff = (first: string, second: string): number => compareDates(first, second) / 3_600_000

const inParts = (milliseconds: number) => ({
  days: Math.floor(milliseconds / day),
  hours: Math.floor((milliseconds % day) / 3_600_000),
  minutes: Math.floor((milliseconds % 3_600_000) / 60_000),
  seconds: Math.floor((milliseconds % 60_000) / 1000),
})

export function getLeaveTime(milliseconds: number | string): string {
  // Number('') is 0, so without this check an empty text would come out as 0天0小时0分.
  if (milliseconds === '' || Number.isNaN(Number(milliseconds))) return String(milliseconds)
  const { days, hours, minutes } = inParts(Number(milliseconds))
  return `${days}天${hours}小时${minutes}分`
}

export function computerDay(start: Date | string, end: Date | string): string {
  const between = asDate(end).getTime() - asDate(start).getTime()
  // Rounding down a negative span would give negative parts, so an end before the start counts as
  // no time.
  if (between < 0) return '0天'
  const { days, hours, minutes, seconds } = inParts(between)
  return `${days}天${hours}小时${minutes}分${seconds}秒`
}

/** The elapsed time of a recording. */
export function formatTime(seconds: number): string | number {
  // NaN fails the comparison as well, which a plain test for less than 0 would let through.
  if (typeof seconds !== 'number' || !(seconds >= 0)) return seconds
  // Rounded before it is split, so that 59.6 carries over to 00:01:00 instead of showing 60
  // seconds.
  const whole = Math.round(seconds)
  return [whole / 3600, (whole % 3600) / 60, whole % 60].map(part => two(Math.floor(part))).join(':')
}

// --- the plan service's dates ----------------------------------------------------------------------------------

/** "03-05 08:00~03-05 18:00" */
export const timeSpan = (
  { beginTime, endTime }: { beginTime?: string; endTime?: string },
  until = '~',
): string => [beginTime, endTime].map(time => time?.slice(5, 16) ?? '').join(until)

export const dealZqTime = (date: string | undefined): string => date?.replaceAll('-', '') ?? ''
/**
 * "20240305" becomes "2024-03-05"; what follows the eighth character is dropped.
 */
export const getDateWithPeriod = (period: string | undefined): string =>
  period && period.length >= 8 ? `${period.slice(0, 4)}-${period.slice(4, 6)}-${period.slice(6, 8)}` : ''

// --- weeks, months and longer ------------------------------------------------------------------------------------

export const days = (first: Date, count: number) =>
  Array.from({ length: count }, (_, at) => formatDate(addDays(first, at)))
/**
 * getDay gives 0 for Sunday, which this turns into 6 days back; Monday goes back 0.
 */
export const monday = (date: Date) => addDays(date, -((date.getDay() + 6) % 7))

export type DateRange = [string, string]

/** Whole months from the given one of the year; the count before it may reach into earlier years. */
const months = (year: number, month: number, count: number): DateRange => [
  formatDate(new Date(year, month, 1)),
  formatDate(new Date(year, month + count, 0)),
]

export type DateKind =
  | 'curMonth'
  | 'lastMonth'
  | 'curWeek'
  | 'lastWeek'
  | 'curQuarter'
  | 'lastQuarter'
  | 'curYear'
  | 'lastYear'
  | 'today'

/** First and last day of the kind; today for any other word. */
export function getDateArr(kind: DateKind | (string & {})): DateRange {
  const date = today()
  const year = date.getFullYear()
  const month = date.getMonth()
  // Months count from 0: May is 4, and 4 - 1 gives 3, April.
  const quarter = month - (month % 3)
  const week = (shift: number): DateRange => {
    const first = addDays(monday(date), shift)
    return [formatDate(first), formatDate(addDays(first, 6))]
  }
  const ranges: Partial<Record<string, () => DateRange>> = {
    curMonth: () => months(year, month, 1),
    lastMonth: () => months(year, month - 1, 1),
    curWeek: () => week(0),
    lastWeek: () => week(-7),
    curQuarter: () => months(year, quarter, 3),
    // From January to March this asks for month -3, which Date takes as October of the year
    // before.
    lastQuarter: () => months(year, quarter - 3, 3),
    curYear: () => months(year, 0, 12),
    lastYear: () => months(year - 1, 0, 12),
  }
  return ranges[kind]?.() ?? [formatDate(date), formatDate(date)]
}

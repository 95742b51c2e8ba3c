/*
 * Offers small helpers for dates, lists, numbers and texts. Date helpers build on `./dates`: a
 * week or a month is a first day and a number of days, and those without a date argument ask the
 * clock at each call. List helpers leave the list they are given unchanged. Persons come under
 * their letters by way of `getFirstUpperChar` and `chineseToEnglish`, which looks for a
 * character's place among the boundary characters.
 */
import { randomString } from '@/common/cipher/random'
import { now, today } from '@/platform/clock'
import {
  addDays,
  compareNow,
  day,
  days,
  formatDate,
  getDateArr,
  monday,
  parseDate,
  type DateKind,
  type DateRange,
} from './dates'
import { byText } from './lists'
import { isEmpty } from './text'

// Functions that wait for their page.

export const getFormatDate = (date: Date): string => formatDate(date)

export const getBeforeDateFromDate = (days: number, date: Date): string => formatDate(addDays(date, -days))

/**
 * The same day some months ago, or the last day of that month if it is shorter: from 31 March one
 * month back is 28 or 29 February. Negative months count as 0.
 */
export function getTimeByMonthInterval(months: number, withTime = false): string {
  const date = today()
  const day = date.getDate()
  // Must come before the month changes: a 31st set into a month of 30 days would roll over into
  // the next one.
  date.setDate(1)
  date.setMonth(date.getMonth() - Math.max(0, months))
  date.setDate(Math.min(day, getCountDays(date)))
  return formatDate(date, withTime ? 'yyyy-MM-dd HH:mm' : 'yyyy-MM-dd')
}

/**
 * A negative difference gives 0, anything up to one whole `day` gives 1, and two and a half days
 * give 3: a day that has begun counts in full.
 */
export function compareDay(text: string): number {
  const past = compareNow(text)
  if (past < 0) return 0
  return past > day ? Math.ceil(past / day) : 1
}
/**
 * Counts from the start only as long as `compareDay` still gives 0 for the end; after that the
 * result is 0.
 */
export const getCurrentDay = (start: string, end: string): number =>
  compareDay(end) === 0 ? compareDay(start) : 0

/**
 * From 18:00 until just before 6:00, by the hour of the clock.
 */
export function isNight(): boolean {
  const hour = today().getHours()
  return hour >= 18 || hour < 6
}

export const getWeekDates = (date: Date): string[] => days(monday(date), 7)
export const getWeekDatesWithDate = (text: string): string[] => getWeekDates(parseDate(text))
/**
 * Seven days earlier lies in the week before, whatever the weekday, so `getWeekDates` can find its
 * Monday as usual.
 */
export const getPreWeekDates = (date: Date): string[] => getWeekDates(addDays(date, -7))
export const getNxtWeekDates = (date: Date): string[] => getWeekDates(addDays(date, 7))

/**
 * Day 0 of the next month is the last day of this one; in December the month number 12 rolls over
 * to January and back.
 */
export const getCountDays = (date: Date): number =>
  new Date(date.getFullYear(), date.getMonth() + 1, 0).getDate()
/**
 * Day 0 of the date's own month, so this is the length of the month before: 28 for a date in March
 * 2026.
 */
export const getCountIndexDays = (date: Date): number =>
  new Date(date.getFullYear(), date.getMonth(), 0).getDate()
export const getMonthDates = (date: Date): string[] =>
  days(new Date(date.getFullYear(), date.getMonth(), 1), getCountDays(date))

export const getCurrentMonthStartStopDay = (): DateRange => getDateArr('curMonth')
export const getYearFirstLastDay = (): string => getDateArr('curYear').join('~')

/**
 * Gives back a function, so that the range is worked out at each call and not once when the module
 * loads, which would go stale after midnight.
 */
const firstOf = (kind: DateKind) => () => getDateArr(kind)[0]
const lastOf = (kind: DateKind) => () => getDateArr(kind)[1]
export const getWeekStartDate = firstOf('curWeek')
export const getWeekEndDate = lastOf('curWeek')
export const getLastWeekStartDate = firstOf('lastWeek')
export const getLastWeekEndDate = lastOf('lastWeek')
export const getMonthStartDate = firstOf('curMonth')
export const getMonthEndDate = lastOf('curMonth')
export const getLastMonthStartDate = firstOf('lastMonth')
export const getLastMonthEndDate = lastOf('lastMonth')
export const getQuarterStartDate = firstOf('curQuarter')
export const getQuarterEndDate = lastOf('curQuarter')
export const getLastQuarterStartDate = firstOf('lastQuarter')
export const getLastQuarterEndDate = lastOf('lastQuarter')
export const getCurrentYear = (): DateRange => getDateArr('curYear')
export const getlastYear = (): DateRange => getDateArr('lastYear')

const prefix = 'data:image/jpg;base64,'

/** Whole kilobytes of a picture held as text. */
export function getBase64ImageSize(picture: string): number {
  // Only this exact prefix is taken off; a text without it is measured whole.
  const { length } = picture.replace(prefix, '')
  // Four characters of base64 carry three bytes: 4096 characters are 3072 bytes, which gives 3.
  return Math.floor(Math.floor(length - length / 4) / 1024)
}

/**
 * Keeps the first record of each title. Titles are compared as text, so 1 equals '1', and records
 * without a title count as having the same one.
 */
export const uniqueArr = <T extends { title?: unknown }>(list: T[]): T[] => {
  const seen = new Set<string>()
  // `add` returns the set, which is truthy, so a new title passes the filter and is noted in one
  // go.
  return list.filter(({ title }) => !seen.has(byText(title)) && seen.add(byText(title)))
}

/**
 * Takes out the first occurrence only, found by identity for objects. Without a match the caller
 * gets the very same list back, otherwise a new one.
 */
export const removeObj = <T>(list: T[], value: T): T[] => {
  const at = list.indexOf(value)
  return at < 0 ? list : list.toSpliced(at, 1)
}

/** Each value once, where it stands last. */
export const removalDuplicate = <T>(list: readonly T[]): T[] =>
  list.filter((value, at) => list.lastIndexOf(value) === at)

/**
 * Compares as text: 1 matches '1', and null matches undefined and the empty text.
 */
export const isInArray = (list: readonly unknown[], value: unknown): boolean =>
  list.some(each => byText(each) === byText(value))

export const isEmptyObject = (record: object): boolean => Object.keys(record).length === 0

/**
 * An unknown file gives 0 like the first one, so the result can't tell whether the file was found.
 */
export const getFileArrIndex = (fileId: string, files: { fileId?: string }[]): number =>
  Math.max(
    0,
    files.findIndex(file => file.fileId === fileId),
  )

/** Persons under the 26 letters of their initials; who begins with none of them is left out. */
export const getArrayWithLetter = <T extends { userName: string }>(
  persons: T[],
): { letter: string; data: T[] }[] =>
  [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'].map(letter => ({
    letter,
    data: persons.filter(person => getFirstUpperChar(person.userName) === letter),
  }))

/** A decimal number as people write it; minus zero and a point without digits on both sides are none. */
export const isNumber = (value: unknown): boolean =>
  /^-?\d+(\.\d+)?$/.test(String(value)) && !/^-[0.]+$/.test(String(value))

const decimals = (value: number) => String(value).split('.')[1]?.length ?? 0

/** A sum without the rounding error of binary fractions. */
export function accAdd(a: number, b: number): number {
  // The longer fraction sets the power: for 1.5 and 2.25 it is 100, and 150 + 225 = 375 gives
  // 3.75. Rounding each product matters, as 1.005 * 1000 falls just short of 1005.
  const power = 10 ** Math.max(decimals(a), decimals(b))
  return (Math.round(a * power) + Math.round(b * power)) / power
}

/**
 * One formatter serves all calls, since making one costs far more than using it. 1234.5 becomes
 * 1,234.50.
 */
const money = new Intl.NumberFormat('zh-CN', { minimumFractionDigits: 2, maximumFractionDigits: 2 })
export const formatMoney = (value: number): string => money.format(value)

/**
 * Both bounds can come up. Without `anyLength` the length is `least`, and `most` is ignored.
 */
const length = (anyLength: boolean, least: number, most: number) =>
  anyLength ? least + Math.round(Math.random() * (most - least)) : least

export const random16Num = (anyLength: boolean, least: number, most: number): string =>
  Array.from({ length: length(anyLength, least, most) }, () => Math.floor(Math.random() * 10)).join('')

export const randomWord = (anyLength: boolean, least: number, most: number): string =>
  randomString(length(anyLength, least, most))

/** An id that begins with the second in which it was made. */
export const getRandom32Num = (): string => `${Math.floor(now() / 1000)}000${randomWord(false, 19, 19)}`

export const isNotEmpty = (value: unknown): boolean => !isEmpty(value)

/**
 * Blanks alone count as empty here, whereas `isEmpty` takes them for something.
 */
export const checkStrEmpty = (text: string | undefined): boolean => !text?.trim()

/**
 * Goes by the text, so the number NaN and the word 'NaN' both give the fallback; null passes
 * through.
 */
export const checkIllegalNumber = <T>(value: T, fallback: string): T | string =>
  ['NaN', 'undefined', '-', 'Infinity'].includes(String(value)) ? fallback : value

export const arrayToString = (list: readonly unknown[] | undefined, separator: string): string =>
  list?.join(separator) ?? ''
/**
 * Splitting an empty text would give a list with one empty text in it, hence the check.
 */
export const seperateStrToArr = (text: string | undefined, separator: string): string[] =>
  text ? text.split(separator) : []

/** The characters' codes in hexadecimal, and a line feed. */
export const stringtoHex = (text: string): string =>
  `${Array.from({ length: text.length }, (_, at) => text.charCodeAt(at).toString(16)).join('')}0a`

const deviceTypes: Record<string, string> = { $V01: 'CAP', $V02: 'VEST', $V03: 'BALL' }
export const getDeviceTypeByCode = (code: string | undefined): string =>
  deviceTypes[code?.slice(0, 4) ?? ''] ?? ''

// The last character of each initial in pinyin order.
const boundaries = '驁簿錯鵽樲鰒餜靃攟鬠纙鞪黁漚曝裠鶸蜶籜鶩鑂韻糳'
/**
 * Stands letter for letter beside `boundaries`, so the two must keep the same length and order. I,
 * U and V are absent, since no pinyin syllable begins with them.
 */
const initials = 'ABCDEFGHJKLMNOPQRSTWXYZ'
const pinyin = new Intl.Collator('zh-CN-u-co-pinyin')

/** The pinyin initial of a Chinese character; any other text stays as it is. */
export function chineseToEnglish(text: string): string {
  if (!/^[\u4E00-\u9FA5]+$/.test(text)) return text
  // The first boundary that doesn't sort before the text marks its letter: 周 comes after 韻 but not
  // after 糳, so it gets Z.
  const at = [...boundaries].findIndex(boundary => pinyin.compare(text, boundary) <= 0)
  // A text that sorts after the last boundary has index -1 and gets no initial.
  return initials[at] ?? ''
}

/** The initial under which a name stands in a list. */
export const getFirstUpperChar = (text: string): string => chineseToEnglish([...text][0] ?? '').toUpperCase()

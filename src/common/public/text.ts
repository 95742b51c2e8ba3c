/** Nothing was entered: absent, null, false, the empty text or not-a-number. The number 0 is something. */
export const isEmpty = (value: unknown): boolean =>
  value === undefined || value === null || value === false || value === '' || Number.isNaN(value)

const checkStr = <T>(value: T): T | '' => (value && value !== 'null' ? value : '')
export const checkAddress = (value: unknown): string => String(checkStr(value) || '无法获取定位信息')

const numerals = '零一二三四五六七八九'
const units = ['', '十', '百', '千']

/** The whole part, from its last digit to its first. */
function wholeNumber(digits: string): string {
  const at = (position: number) => digits[digits.length - 1 - position] ?? ''
  let said = ''
  for (let position = 0; position < digits.length; position++) {
    const place = position % 8
    if (place === 4 && !/^0000$/.test(at(position) + at(position + 1) + at(position + 2) + at(position + 3)))
      said = `万${said}`
    if (place === 0 && position) said = `亿${said}`
    if (place % 4 === 2 && at(position - 1) === '0' && at(position - 2) !== '0') said = `零${said}`
    if (at(position) !== '0') said = numerals[Number(at(position))]! + units[place % 4] + said
  }
  return said
}

/** A number in Chinese numerals; false for what is no number. */
export function NumToChinese(value: number | string): string | number | false {
  if (isEmpty(value)) return value
  const text = String(value)
  if (!/^\d*\.?\d*$/.test(text)) return false
  const [whole = '', part = ''] = text.replace(/^0+/, '').split('.')
  const said = wholeNumber(whole)
  return part ? `${said}点${[...part].map(digit => numerals[Number(digit)]).join('')}` : said
}

/** "一级" to "五级", as risk levels are shown. */
export const riskLevelText = (level: unknown): string => {
  const text = NumToChinese(String(level ?? ''))
  return text ? `${text}级` : ''
}

/** Hides the middle of the first long number: a phone's, an identity card's. */
export const getSecurityPhoneNum = (text: string | undefined): string =>
  text?.replace(/(\d{3})\d*(\d{4})/, '$1****$2') ?? ''

// --- Not called yet ---------------------------------------------------------------------------------------------

export const isNotEmpty = (value: unknown): boolean => !isEmpty(value)

export const checkStrEmpty = (text: string | undefined): boolean => !text?.trim()

export const checkIllegalNumber = <T>(value: T, fallback: string): T | string =>
  ['NaN', 'undefined', '-', 'Infinity'].includes(String(value)) ? fallback : value

export const arrayToString = (list: readonly unknown[] | undefined, separator: string): string =>
  list?.join(separator) ?? ''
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
const initials = 'ABCDEFGHJKLMNOPQRSTWXYZ'
const pinyin = new Intl.Collator('zh-CN-u-co-pinyin')

/** The pinyin initial of a Chinese character; any other text stays as it is. */
export function chineseToEnglish(text: string): string {
  if (!/^[\u4E00-\u9FA5]+$/.test(text)) return text
  const at = [...boundaries].findIndex(boundary => pinyin.compare(text, boundary) <= 0)
  return initials[at] ?? ''
}

/** The initial under which a name stands in a list. */
export const getFirstUpperChar = (text: string): string => chineseToEnglish([...text][0] ?? '').toUpperCase()

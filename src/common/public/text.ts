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

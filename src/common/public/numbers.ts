import { randomString } from '@/common/cipher/random'
import { now } from '@/platform/clock'

// --- Not called yet ---------------------------------------------------------------------------------------------

/** A decimal number as people write it; minus zero and a point without digits on both sides are none. */
export const isNumber = (value: unknown): boolean =>
  /^-?\d+(\.\d+)?$/.test(String(value)) && !/^-[0.]+$/.test(String(value))

const decimals = (value: number) => String(value).split('.')[1]?.length ?? 0

/** A sum without the rounding error of binary fractions. */
export function accAdd(a: number, b: number): number {
  const power = 10 ** Math.max(decimals(a), decimals(b))
  return (Math.round(a * power) + Math.round(b * power)) / power
}

const money = new Intl.NumberFormat('zh-CN', { minimumFractionDigits: 2, maximumFractionDigits: 2 })
export const formatMoney = (value: number): string => money.format(value)

const length = (anyLength: boolean, least: number, most: number) =>
  anyLength ? least + Math.round(Math.random() * (most - least)) : least

export const random16Num = (anyLength: boolean, least: number, most: number): string =>
  Array.from({ length: length(anyLength, least, most) }, () => Math.floor(Math.random() * 10)).join('')

export const randomWord = (anyLength: boolean, least: number, most: number): string =>
  randomString(length(anyLength, least, most))

/** An id that begins with the second in which it was made. */
export const getRandom32Num = (): string => `${Math.floor(now() / 1000)}000${randomWord(false, 19, 19)}`

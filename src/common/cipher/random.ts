import { settings } from '@/settings'

const draw = (count: number, signs: string) =>
  Array.from(crypto.getRandomValues(new Uint32Array(count)), value => signs[value % signs.length]).join('')

export const randomString = (count = 32): string => draw(count || 32, settings.randomAlphabet)

/** The key of one request, which names the request too. */
export function getUUID(): string {
  const signs = draw(16, '0123456789abcdef')
  return `${signs.slice(0, 12)}4${signs.slice(13, 15)}8`
}

import { now } from '@/platform/clock'

let last: { text: string; time: number } | undefined

/** A figure was tapped: the list that opens behind it can say what it lists. */
export const noteFigure = (...parts: (string | number | undefined)[]): void =>
  void (last = { text: parts.filter(part => part !== undefined && part !== '').join(' '), time: now() })

/** What led to the page that is being made; nothing where it was another way. */
export function tappedFigure(): string {
  const text = last && now() - last.time < 10_000 ? last.text : ''
  last = undefined
  return text
}

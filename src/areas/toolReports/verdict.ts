import type { State, Tone } from '@/components/card/fields'

/** Only what says so has passed: an empty verdict means that nobody has tested the tool. */
export const toneOf = (verdict: unknown): Tone | undefined =>
  verdict ? (verdict === '合格' ? 'good' : 'bad') : undefined

/** In the words of the centre, which may say more than one. */
export function stateOfVerdict(verdict: unknown): State {
  const text = String(verdict ?? '').trim()
  if (!text) return { text: '没有结论', tone: 'warn' }
  return { text, tone: text === '合格' ? 'good' : text.includes('不合格') ? 'bad' : undefined }
}

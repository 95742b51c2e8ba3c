import { formatDate, timeText, type TimeValue } from '@/common/public/dates'
import type { Field, State, Tone } from '@/components/card/fields'
import { today } from '@/platform/clock'

/** Only what says so has passed: an empty verdict means that nobody has tested the tool. */
export const toneOf = (verdict: unknown): Tone | undefined =>
  verdict ? (verdict === '合格' ? 'good' : 'bad') : undefined

/** In the words of the centre, which may say more than one. */
export function stateOfVerdict(verdict: unknown): State {
  const text = String(verdict ?? '').trim()
  if (!text) return { text: '没有结论', tone: 'warn' }
  return { text, tone: text === '合格' ? 'good' : text.includes('不合格') ? 'bad' : undefined }
}

/** Until when the test holds: a tool that passed long ago has to be tested again. */
export function validUntil<R extends object>(label: string, value: (record: R) => TimeValue): Field<R> {
  const day = (record: R) => timeText(value(record))
  const isOver = (record: R) =>
    /^\d{4}-\d\d-\d\d/.test(day(record)) && day(record).slice(0, 10) < formatDate(today())
  return {
    label,
    value: record => `${day(record)}${isOver(record) ? '（已过期）' : ''}`,
    color: record => (isOver(record) ? 'var(--bad)' : undefined),
  }
}

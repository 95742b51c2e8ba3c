import { codeText, type CodeLike } from '@/common/code'
import type { Tone } from '@/components/card/fields'

/**
 * What stands on a form. "{name}" is the record's value, "{name:4}" leaves so many blanks where there is none,
 * "<{name}>" is underlined, "**单位**" is bold, "____" is a line to write on by hand.
 * Only this text is read so, never a value.
 */
export type PrintedText = string

export interface PrintedCell {
  text: PrintedText
  columns?: number
  rows?: number
  heading?: true
  /** Long texts start at the left; all others stand in the middle. */
  left?: true
  band?: 'dark' | 'light'
  tone?: Tone
}
export type PrintedRow = (PrintedText | PrintedCell)[]

export interface PrintedTable {
  /** Rows with `of` are filled from other records, once for each. */
  table: (PrintedRow | { of: readonly object[]; rows: PrintedRow[] })[]
  /** How the columns share the width; without them their texts decide. */
  widths?: number[]
  /** As wide as its texts need, so that no number breaks: it scrolls by itself. */
  whole?: true
  /** So many pixels wide on paper. On a narrower phone its letters shrink as far as they can be read, then it scrolls by itself. */
  wide?: number
}

/** A paragraph, the title, a table or a picture of a paper form. */
export type PrintedLine =
  PrintedText | { title: PrintedText } | PrintedTable | { picture: string; name: string }

export const heading = (text: PrintedText, columns?: number): PrintedCell => ({
  text,
  columns,
  heading: true,
})

/** To write on by hand: a few words, or all that the line holds. */
export const blank = '_'.repeat(12)
export const longBlank = '_'.repeat(80)
/** A line that is filled in by hand, with year, month, day, hour and minute. */
export const dateLine = '______年____月____日____时____分'

interface Part {
  text: string
  bold: boolean
  underlined?: boolean
  /** A line to write on, in letters. */
  line?: number
}

export function partsOf(text: PrintedText, record: object): Part[] {
  let bold = false
  let underlined = false
  return text.split(/(\*\*|[<>]|\{\w+(?::\d+)?\}|_{2,})/).flatMap((part): Part | Part[] => {
    if (part === '**') bold = !bold
    if (!part || part === '**') return []
    if (part.startsWith('__')) return { text: '', bold, line: part.length / 2 }
    if (part === '<' || part === '>') {
      underlined = part === '<'
      return { text: '\u00a0', bold, underlined: true }
    }
    const [, name, blanks = 0] = /^\{(\w+)(?::(\d+))?\}$/.exec(part) ?? []
    if (!name) return { text: part, bold, underlined }
    const value = codeText((record as Record<string, CodeLike>)[name])
    return { text: value || '\u00a0'.repeat(Number(blanks)), bold, underlined }
  })
}

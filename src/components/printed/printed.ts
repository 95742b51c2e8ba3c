import { codeText, type CodeLike } from '@/common/code'

/** "{name}" is filled in from the record, "____" is a line to write on by hand. */
export type PrintedText = string
export type PrintedCell = PrintedText | { text: PrintedText; columns?: number; rows?: number; heading?: true }
/** A paragraph, the title or a table of a paper form. */
export type PrintedLine = PrintedText | { title: PrintedText } | { table: PrintedCell[][] }

interface Part {
  text: string
  /** Underlined, and so wide at least. */
  line?: number
}

const shortest = 4

export const partsOf = (text: PrintedText, record: object): Part[] =>
  text
    .split(/(\{\w+\}|_{2,})/)
    .filter(Boolean)
    .map(part => {
      if (part.startsWith('__')) return { text: '', line: part.length / 2 }
      const [, key] = /^\{(\w+)\}$/.exec(part) ?? []
      if (!key) return { text: part }
      return { text: codeText((record as Record<string, CodeLike>)[key]), line: shortest }
    })

import { h } from 'vue'

const segmenter = 'Segmenter' in Intl ? new Intl.Segmenter('zh', { granularity: 'word' }) : undefined
/** Between two words. */
const gap = '\u0000'

/**
 * Where the lines of a text may end. The phone's dictionary lacks the words of this trade, and takes them apart into single
 * signs: these belong together, and one alone to the word before it.
 */
export function wordsOf(text: string): string[] {
  if (!segmenter) return [text]
  return Array.from(segmenter.segment(text), ({ segment }) => segment)
    .join(gap)
    .replace(/(?<=(?:^|\0)\p{sc=Han})\0(?=\p{sc=Han}(?:\0|$))/gu, '')
    .replace(/\0(?=\p{sc=Han}(?:\0|$))/gu, '')
    .replace(/\0(?![\p{L}\p{N}（(《“【])|(?<=[（(《“【])\0/gu, '')
    .split(gap)
}

/** For text that keeps its words whole (`word-break: keep-all`): its lines end between them, where the phone knows them. */
export const WholeWords = ({ text = '' }: { text?: string }) =>
  wordsOf(text).flatMap((word, at) => (at ? [h('wbr'), word] : word))

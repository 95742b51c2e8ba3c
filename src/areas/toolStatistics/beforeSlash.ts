/*
 * Takes the columns of `columnsOf`, keeps their titles and cuts each value at its first slash; a
 * missing value becomes empty text.
 */
import { columnsOf, type Figures, type ToolCount } from '@/areas/tools/ToolCounts.vue'
import type { CountColumn } from '@/components/card/CountTable.vue'

/** Columns that show of "12/30" the 12. */
export const beforeSlash = <K extends string>(
  ...columns: [title: string, key: K][]
): CountColumn<ToolCount<Figures<K>>>[] =>
  columnsOf<K>(...columns).map(({ title, value }) => ({
    title,
    value: row => String(value?.(row) ?? '').split('/')[0],
    word: true,
  }))

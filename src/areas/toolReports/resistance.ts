import { heading, type PrintedCell, type PrintedRow, type PrintedTable } from '@/components/printed/printed'

/** Values come as numbers or as text. What is blank counts as 0, what is missing as no number. */
export const numberOf = (value: unknown): number => (value === undefined ? NaN : Number(value))

// The measured wires of a grounding wire: every pair of ends with its whole resistance and that of a metre.

type Result = Record<string, unknown>
/** The ends of a pair, its member of the record, and how many columns it takes. */
type Pair = [ends: string, member: string, columns?: number]

const toGround = (wide = 1): Pair[] => [
  ['A-N', 'an'],
  ['B-N', 'bn'],
  ['C-N', 'cn', wide],
]
const threeLines: Pair[] = [
  ['A-B', 'ab'],
  ['B-C', 'bc'],
  ['C-A', 'ca'],
]
const fourLines: Pair[] = [...threeLines, ['A-D', 'ad'], ['B-D', 'bd'], ['C-D', 'cd']]

interface Layout {
  ground: Pair[]
  lines: Pair[]
  /** Columns that stay empty beside the pairs to ground. */
  rest: number
}
const layouts: Record<string, Layout> = {
  单相式: { ground: toGround(), lines: [], rest: 7 },
  三相式: { ground: toGround(), lines: threeLines, rest: 4 },
  四相式: { ground: [...toGround(2), ['D-N', 'dn', 2]], lines: fourLines, rest: 4 },
  五相式: {
    ground: ['a', 'b', 'c', 'd', 'e'].map((wire): Pair => [`${wire.toUpperCase()}-N`, `${wire}n`, 2]),
    lines: [...fourLines, ['A-E', 'ae'], ['B-E', 'be'], ['C-E', 'ce'], ['D-E', 'de']],
    rest: 0,
  },
}

/** The cell of a pair's resistance per metre, red above the limit. */
function perMetre(result: Result, member: string, length: unknown, columns?: number): PrintedCell {
  const value = numberOf(result[member]) / numberOf(length)
  // Without a length there is no such value, without a limit nothing is above it.
  if (!value || !Number.isFinite(value)) return { text: '', columns, tone: undefined }
  const limit = numberOf(result.resistance)
  return { text: value.toFixed(2), columns, tone: limit && value > limit ? 'bad' : undefined }
}

/** Nothing for a wire whose kind is unknown. */
export function resistanceTable(result: Result, withRod: boolean): PrintedTable | undefined {
  const layout = layouts[String(result.combinationType)]
  if (!layout) return undefined
  const { ground, lines } = layout
  const rest = withRod && result.combinationType === '三相式' ? 7 : layout.rest
  const tall = lines.length ? 5 : 2
  const filler: PrintedRow = rest ? [{ text: '', columns: rest, rows: tall }] : []
  const heads = (pairs: Pair[]) => pairs.map(([ends, , columns]) => heading(ends, columns))
  const values = (pairs: Pair[]) => pairs.map(([, member, columns]) => ({ text: `{${member}}`, columns }))
  const metres = (pairs: Pair[], length: unknown) =>
    pairs.map(([, member, columns]) => perMetre(result, member, length, columns))

  const rows: PrintedRow[] = [
    [
      ...[heading('截面积'), heading('组合类型'), heading('长度', 2), heading('测量端'), ...heads(ground)],
      ...(rest ? [{ text: '', columns: rest }] : []),
    ],
    [
      { text: '{area}', rows: tall },
      { text: '{combinationType}', rows: tall },
      { ...heading('相地长(m)'), rows: 2 },
      { text: '{lengthG}', rows: 2 },
      heading('R总(mΩ)'),
      ...values(ground),
      ...filler,
    ],
    [heading('R每米(mΩ)'), ...metres(ground, result.lengthG)],
  ]
  if (lines.length)
    rows.push(
      [heading('长度', 2), heading('测量端'), ...heads(lines)],
      [
        { ...heading('线线长(m)'), rows: 2 },
        { text: '{lengthX}', rows: 2 },
        heading('R总(mΩ)'),
        ...values(lines),
      ],
      [heading('R每米(mΩ)'), ...metres(lines, result.lengthX)],
    )
  return { wide: 640, table: [{ of: [result], rows }] }
}

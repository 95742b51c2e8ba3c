/*
 * Carries the people of a violation from the first proposed figures to the lists that are sent. A
 * row without `type` is a violator, one with it answers alongside, and that field decides which
 * rows take figures, which conflict and which list they end up in. Rows without an `id` are still
 * blank: the checks of amounts and the lists for sending pass over them. Functions that fill in
 * figures return new rows and leave the given ones as they were, so callers have to take over the
 * result.
 */
import { codeText, same, type CodeLike } from '@/common/code'
import type { Sharer, Violator } from '@/common/findings'
import type { Check } from '@/composables/useAction'
import { violatorsIn, type Fault } from './filedFaults'

// Who committed a violation, and who answers for it with them.

export type ShareKind = 'RELATED' | 'SHARED'
export const shareNames: Record<ShareKind, string> = { RELATED: '连带', SHARED: '共担' }

export interface PersonRow {
  key: number
  id: string
  personName: string
  /**
   * Amounts are kept as typed. Empty text is allowed and goes out as 0.
   */
  deducted: string
  fines: string
  /** The lowest fine that may be entered. */
  origFines: number
  /** How often the person did this before. */
  repeatNum: number
  /** Set for those who answer with the others. */
  type?: ShareKind
  role?: string
}

/**
 * Blank rows all have the id '', so the running `key` is what tells them apart.
 */
let last = 0
export const newRow = (more: Partial<PersonRow> = {}): PersonRow => ({
  key: ++last,
  id: '',
  personName: '',
  deducted: '',
  fines: '',
  origFines: 0,
  repeatNum: 0,
  ...more,
})

/** Checks of one's own team and the presence of managers carry neither points nor fines. */
export const carriesPoints = (inspectionType: CodeLike): boolean =>
  !same(inspectionType, 'BY_SELF') && !same(inspectionType, 'BY_PANGTSA')

const amounts: Record<string, Record<ShareKind, [deducted: number, fines: number]>> = {
  GENERAL: { RELATED: [0.5, 200], SHARED: [0, 100] },
  SERIOUS1: { RELATED: [4, 5000], SHARED: [0, 2500] },
  SERIOUS2: { RELATED: [2, 3000], SHARED: [0, 1500] },
  SERIOUS3: { RELATED: [1, 2000], SHARED: [0, 1000] },
}
export function shareRow(
  type: ShareKind,
  clauseType: CodeLike,
  inspectionType: CodeLike,
  role = '',
): PersonRow {
  // An unknown or empty clause falls back to zeros, just like an inspection without points.
  // SERIOUS2 with SHARED gives '0' and '1500', and 1500 becomes the lowest fine as well.
  const [deducted, fines] = (carriesPoints(inspectionType) && amounts[codeText(clauseType)]?.[type]) || [0, 0]
  return newRow({ type, role, deducted: String(deducted), fines: String(fines), origFines: fines })
}

/** What the server knows of the violators, and whom it suggests to answer with them. */
export interface YearAnswer {
  implicators?: {
    personId: string
    personName: string
    type: ShareKind
    role?: string
    deducted?: number
    fines?: number
  }[]
  views?: { personId: string; repeatNum?: CodeLike; deducted?: number; fines?: number }[]
}

/** `only` names the row that takes its figures; without it all violators do. */
export function takeYear(
  rows: PersonRow[],
  answer: YearAnswer,
  inspectionType: CodeLike,
  only?: number,
): PersonRow[] {
  const counts = carriesPoints(inspectionType)
  const known = rows.map(row => {
    const takes = !row.type && (only === undefined || only === row.key)
    const view = takes ? answer.views?.find(each => same(each.personId, row.id)) : undefined
    // Without a view the row keeps what was typed.
    if (!view) return row
    const fines = counts ? (view.fines ?? 0) : 0
    // The server's fine replaces the typed one and is the new lowest: a view with 500 gives '500'
    // and 500. A missing or unreadable `repeatNum` counts as 0.
    return {
      ...row,
      repeatNum: Math.trunc(Number(view.repeatNum)) || 0,
      deducted: String(counts ? (view.deducted ?? 0) : 0),
      fines: String(fines),
      origFines: fines,
    }
  })
  // Somebody who is in any row already, even as a violator, isn't added a second time. Of repeated
  // suggestions the first one counts.
  const suggested = (answer.implicators ?? []).filter(
    (each, at, all) =>
      !rows.some(row => same(row.id, each.personId)) &&
      all.findIndex(other => same(other.personId, each.personId)) === at,
  )
  return [
    ...known,
    ...suggested.map(({ personId: id, personName, type, role, deducted = 0, fines = 0 }) =>
      newRow({
        id,
        personName,
        type,
        role,
        deducted: String(deducted),
        fines: String(fines),
        origFines: counts ? fines : 0,
      }),
    ),
  ]
}

/** Why a person can't stand in a row; nothing when they can. */
export function refusedPerson(rows: PersonRow[], row: PersonRow, personId: string): string | undefined {
  // Compared by identity: `row` must be the very object from `rows`. A copy would collide with its
  // own person.
  const there = rows.find(each => each !== row && same(each.id, personId))
  if (!there) return undefined
  // Across the two roles the message names the sharing one, whichever row came first. Two sharers,
  // even of different kinds, just count as listed already.
  if (!row.type) return there.type ? `${shareNames[there.type]}人员不能为违章人员` : '人员已在列表中'
  return there.type ? '人员已在列表中' : `${shareNames[row.type]}人员不能为违章人员`
}

/** Without the server's figures each violator has the points of the clause: nobody can type them. */
export const takeScore = (rows: PersonRow[], score: CodeLike, only?: number): PersonRow[] =>
  rows.map(row =>
    row.id && !row.type && (only ?? row.key) === row.key ? { ...row, deducted: codeText(score) } : row,
  )

/**
 * Lets through '', '5.' and '.5', but no sign, comma or exponent.
 */
const isAmount = (text: string) => /^\d*\.?\d*$/.test(text.trim())

interface Form {
  clause?: { id: string; description?: string }
  remark: string
  accordingTerm: string
  photos: number
  rows: PersonRow[]
  inspectionType: CodeLike
  /** Violations that are recorded already. */
  recorded: Fault[]
}

export function violationChecks(form: Form): Check[] {
  const violators = form.rows.filter(row => !row.type && row.id)
  const fault = {
    regulationId: form.clause?.id,
    description: form.clause?.description,
    violators: violators.map(({ id }) => ({ personId: id })),
  }
  const twice = violatorsIn(form.recorded, fault).length > 0
  const unclear = form.rows.find(row => row.id && [row.deducted, row.fines].some(text => !isAmount(text)))
  // '1,000' becomes NaN, which is never lower than anything, so such a fine is caught by `unclear`
  // alone.
  const low = carriesPoints(form.inspectionType)
    ? form.rows.find(row => row.id && Number(row.fines || 0) < row.origFines)
    : undefined
  // All messages are built even when their check doesn't apply, hence the `?.` on rows that may
  // not have been found.
  return [
    { when: !form.clause, toast: '违章表现不能为空', field: '违章表现' },
    { when: !form.remark.trim(), toast: '违章具体情况不能为空', field: '违章具体情况' },
    { when: !form.accordingTerm.trim(), toast: '依据条款不能为空', field: '依据条款' },
    { when: !form.photos, toast: '请上传现场采集图片', field: '现场采集' },
    { when: twice, toast: '违章人及违章表现重复', field: '违章表现' },
    { when: unclear, toast: `${unclear?.personName}的扣分和考核金额只能填写数字` },
    { when: low, toast: `${low?.personName}的考核金额不能少于${low?.origFines}` },
  ]
}

/**
 * What can't be read as a number becomes 0, so NaN never goes out.
 */
const amountsOf = ({ deducted, fines }: PersonRow) => ({
  deducted: Number(deducted) || 0,
  fines: Number(fines) || 0,
})
export const violatorsOf = (rows: PersonRow[]): Violator[] =>
  rows
    .filter(row => !row.type && row.id)
    .map(row => ({
      personId: row.id,
      userName: row.personName,
      personName: row.personName,
      ...amountsOf(row),
    }))
export const sharersOf = (rows: PersonRow[]): Sharer[] =>
  rows
    .filter(row => row.type && row.id)
    .map(row => ({
      id: row.id,
      personId: row.id,
      personName: row.personName,
      type: row.type,
      role: row.role,
      ...amountsOf(row),
    }))

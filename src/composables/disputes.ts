import { onBeforeUnmount } from 'vue'
import type { PageHandle } from '@/platform/pages'
import { actionSheet } from '@/platform/ui'
import { changesOf, layOver, partAt, type Change, type Rules } from './changes'

/** A value as the user reads it. */
interface Line {
  label: string
  text: string
}
type Values = Record<string, unknown>
/** What the lines of a form say of these values, when they are those of this record. */
type Teller = (record: object, values: Values) => Line[]

const tellers = new Set<Teller>()
export function useTeller(teller: Teller): void {
  tellers.add(teller)
  onBeforeUnmount(() => tellers.delete(teller))
}
/** Where no form shows the record. */
export async function withTeller<T>(teller: Teller, work: () => Promise<T>): Promise<T> {
  tellers.add(teller)
  return work().finally(() => tellers.delete(teller))
}

/** What was changed together may stand in several parts of a record. */
function linesOf(group: Change[], side: 'mine' | 'theirs'): Line[] {
  const parts = new Map<object, Values>()
  for (const { record, values } of group)
    if (record) parts.set(record, { ...parts.get(record), ...values[side] })
  return [...parts].flatMap(([record, values]) => [...tellers].flatMap(tell => tell(record, values)))
}
const textOf = (lines: Line[]) => lines.map(({ text }) => text || '（空）').join('，')

/**
 * Somebody else has changed the same meanwhile: the user chooses. Without a choice all is kept, and a page that has just
 * opened closes.
 */
export async function settled(
  page: PageHandle | undefined,
  disputed: Change[][],
  closes = true,
): Promise<boolean> {
  // The lines of the form tell what the values mean.
  await new Promise(drawn => setTimeout(drawn))
  for (const group of disputed) {
    const [mine, theirs] = [linesOf(group, 'mine'), linesOf(group, 'theirs')]
    const labels = [...new Set([...theirs, ...mine].map(({ label }) => label))]
    const isShort = labels.length > 0 && labels.length < 4
    const chosen = await actionSheet(
      isShort ? [`用现在的：${textOf(theirs)}`, `用我填写的：${textOf(mine)}`] : ['用现在的', '用我填写的'],
      `上次填写后，${labels.join('、') || '部分内容'}已有变更，请选择`,
    )
    if (chosen === undefined) {
      if (closes) page?.close()
      return false
    }
    if (chosen) for (const change of group) change.take()
  }
  return true
}

/** Lays what was changed on a form since its start over the record as it is now. False when the user left open what counts. */
export async function broughtUp(
  page: PageHandle,
  form: object,
  start: object,
  now: object,
  bundles?: string[][],
  rules?: Rules,
): Promise<boolean> {
  const rest = layOver(now, changesOf(start, form, bundles), rules)
  // The lines on the page know the parts that they show.
  for (const change of rest.flat()) change.record &&= partAt(form, change.path, change.record, rules?.ids)
  if (rest.length && !(await settled(page, rest, false))) return false
  for (const name of Object.keys(form)) if (!(name in now)) delete (form as Record<string, unknown>)[name]
  Object.assign(form, now)
  return true
}

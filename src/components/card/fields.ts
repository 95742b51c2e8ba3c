import type { Person } from '@/components/people/person'
import { codeText, type CodeLike } from '@/common/code'
import { getZQGlobalDicTitle } from '@/common/businessServiceZQ/dictionary'
import { getSecurityPhoneNum } from '@/common/public/text'

/** One value of a record, as cards and detail pages show it. */
export interface Field<R = Record<string, unknown>> {
  label?: string
  /** Where the value stands: "name", or "plan.name" inside a member. */
  key?: string
  /** Computed from the record, in place of a key. */
  value?: (record: R) => unknown
  /** The value is a code of this dictionary, or several. */
  dict?: string
  unit?: string
  /** Shown for an empty value; without it the line stays with an empty value. */
  none?: string
  /** Two of them share a line. */
  half?: boolean
  when?: (record: R) => unknown
  masked?: boolean
  color?: (record: R) => string | undefined
  /** Persons, whose names open their archives. */
  people?: (record: R) => readonly Person[]
  /** Stored attachments, by their ids. */
  files?: (record: R) => readonly (string | undefined)[] | undefined
  /** A tap on the value; it does not reach the card. */
  tap?: (record: R) => unknown
  /** A long press copies the value. */
  copies?: true
  /** The page draws the value. */
  slot?: string
}

/** good is fit or done, busy is under way, warn waits for somebody, bad is wrong or refused; without one it only tells. */
export type Tone = 'good' | 'busy' | 'warn' | 'bad'

/** How a record stands, in a word or two. */
export interface State {
  text: string
  tone?: Tone
  icon?: string
  /** In place of a tone, where the colour says something else. */
  color?: string
  /** What a tap tells: the reasons, one to a line. */
  why?: readonly string[]
}

/** What a card says first. */
export interface CardHead<R = Record<string, unknown>> {
  /** What the record is: the work's content, the person's name. */
  title: (record: R) => string | undefined
  /** Whose name the title is: it opens the archive. */
  personId?: (record: R) => CodeLike
  /** Place, team, time: one line below. */
  where?: (record: R) => readonly (string | false | undefined)[]
  state?: (record: R) => State | undefined
  /** 1 to 5 */
  risk?: (record: R) => CodeLike
  /** Why it was refused, or what it waits for. */
  reason?: (record: R) => { text: string; tone?: Tone } | undefined
  /** Tells kinds apart where a list mixes them: a word above the title, a thin bar at the edge. */
  kind?: (record: R) => { text?: string; color?: string } | undefined
}

const at = (record: unknown, path: string): unknown =>
  path
    .split('.')
    .reduce<unknown>((value, name) => (value as Record<string, unknown> | null | undefined)?.[name], record)

/** Nobody plans by the second. */
const withoutSeconds = (text: string) => text.replace(/^(\d{4}-\d\d-\d\d \d\d:\d\d):\d\d(\.\d+)?$/, '$1')

/** The text of a field. Lists are joined; codes become the words of their dictionary. */
export function fieldText<R>(field: Field<R>, record: R): string {
  const raw = field.value ? field.value(record) : field.key ? at(record, field.key) : undefined
  const values = (Array.isArray(raw) ? raw : [raw]) as CodeLike[]
  const texts = values.map(value =>
    field.dict ? getZQGlobalDicTitle(field.dict, value) : withoutSeconds(codeText(value)),
  )
  const text = texts.filter(Boolean).join(field.dict ? '|' : '、')
  // Some servers send dashes of their own for what is empty.
  if (/^[-–—]*$/.test(text)) return field.none ?? ''
  return (field.masked ? getSecurityPhoneNum(text) : text) + (field.unit ?? '')
}

/** How many Chinese letters are as wide as this text. */
const widthOf = (text = ''): number => [...text].reduce((sum, sign) => sum + (sign > '\u2000' ? 1 : 0.56), 0)

/**
 * How much room a fact takes among many: `long` ones have a line of their own, as have what the page draws and persons whose
 * names may be many. Dates and numbers are never broken.
 */
export function roomOf<R>(field: Field<R>, record: R, fields: Field<R>[]): 'long' | 'firm' | undefined {
  // The longest label takes its room from all values.
  const most = fields.some(({ label }) => widthOf(label) > 7) ? 4 : 6
  const names = field.people?.(record).map(({ name }) => name)
  const text = names?.join('、') ?? fieldText(field, record)
  const label = widthOf(field.label)
  const value = widthOf(text)
  if (field.slot || field.files || value > most || label > 6 || (label > 5 && value > 4)) return 'long'
  return /[^ -~]/.test(text) ? undefined : 'firm'
}

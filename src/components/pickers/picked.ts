import { getDictText } from '@/common/businessServiceZQ/dictionary'
import { same } from '@/common/code'
import type { Result } from '@/common/result'
import type { Option } from './ListPicker.vue'
import type { OrganisationAsk } from './organisations'

/** Values of a form or a filter, by key. */
export type Texts = Record<string, string>

/** A value that a picker of the kit gives. */
export type PickedField = { label: string } &
  /** A day from the first to the last, or a time on it. */
  (
    | {
        kind: 'date'
        key: string
        withTime?: boolean
        from?: string
        until?: string
        /** The first and the last day, where they depend on other values. */
        limits?: (values: Texts) => { from?: string; until?: string }
        /** It can be another one, but not none. */
        always?: boolean
        before?: string
      }
    /** One of a list, picked from a sheet. */
    | {
        kind: 'list'
        key: string
        options: (values: Texts) => readonly Option[]
        /** Names a value that the list does not offer any more. */
        dict?: string
        /** Joined by ",". */
        several?: boolean
      }
    /** One of what a server offers, which may depend on the other values. */
    | {
        kind: 'offered'
        key: string
        nameKey: string
        offers: (values: Texts) => Promise<Result<readonly Option[]>>
      }
    | { kind: 'organisation'; key: string; nameKey: string; pathKey?: string; ask?: OrganisationAsk }
    | { kind: 'person'; key: string; nameKey: string; code: string }
  )

/** The keys that a choice writes. */
export const keysOfPicked = (field: { key: string; nameKey?: string; pathKey?: string }): string[] =>
  [field.key, field.nameKey, field.pathKey].filter(key => key !== undefined)

/** What the user reads of it. */
export function pickedText(field: PickedField, values: Texts): string {
  const value = values[field.key] ?? ''
  if (field.kind === 'list' && field.several)
    return value
      .split(',')
      .filter(Boolean)
      .map(each => pickedText({ ...field, several: false }, { ...values, [field.key]: each }))
      .join('、')
  if (field.kind === 'list') {
    const offered = field.options(values).find(option => same(option.value, value))?.name
    return value && (offered || (field.dict ? getDictText(field.dict, value) || value : ''))
  }
  // Pickers know no seconds, but some services want them.
  if (field.kind === 'date') return String(value).slice(0, 16)
  return ('nameKey' in field ? values[field.nameKey] : value) ?? ''
}

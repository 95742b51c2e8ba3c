import type { Source } from '@/components/media/MediaChooser.vue'
import type { PickedField } from '@/components/pickers/picked'
import type { Check } from '@/composables/useAction'
import type { Choice } from './ChoiceGroup.vue'

type KeyOf<F> = Extract<keyof F, string>
type Rule<F> = boolean | ((form: F) => unknown)

/** One line of a form. */
export type FormField<F> = {
  label: string
  key: KeyOf<F>
  must?: Rule<F>
  /** What is said while it is missing, where "请输入" or "请选择" and the label won't do. */
  lack?: string
  when?: (form: F) => unknown
  readonly?: Rule<F>
  placeholder?: string
  /** What else changes when the user has changed it. */
  changed?: (form: F) => unknown
} & (
  | { kind: 'text' | 'tel' | 'number' | 'decimal' | 'long'; length?: number }
  /** Several are joined by ",". */
  | {
      kind: 'choice'
      choices: (form: F) => readonly Choice[]
      several?: boolean
      columns?: number
      /** One of them stays chosen. */
      always?: boolean
    }
  | { kind: 'switch' }
  /** New pictures of papers and people; `media` can be anything that proves something. */
  | { kind: 'photos' | 'media'; count?: number; sources?: Source[] }
  /** Follows from the other lines. */
  | { kind: 'told'; value: (form: F) => string }
  /** The page picks it in its own way; the key holds the text to show. */
  | { kind: 'pick'; pick: (form: F) => unknown }
  /** The page draws the input. */
  | { kind: 'slot'; slot: string }
  | PickedField
)

const typed = ['text', 'tel', 'number', 'decimal', 'long']
export const isTyped = (kind: string): boolean => typed.includes(kind)
export const holds = <F>(rule: Rule<F> | undefined, form: F): boolean =>
  !!(typeof rule === 'function' ? rule(form) : rule)

export const shownFields = <F>(fields: FormField<F>[], form: F): FormField<F>[] =>
  fields.filter(field => field.when?.(form) ?? true)

const isEmpty = (value: unknown) =>
  Array.isArray(value)
    ? !value.length
    : typeof value === 'string'
      ? !value.trim()
      : value === undefined || value === null || value === false

/** What has to be there, in the order of the form: ordered checks for `useAction`. */
export const missing = <F>(fields: FormField<F>[], form: F): Check[] =>
  shownFields(fields, form)
    .filter(field => holds(field.must, form))
    .map(({ kind, label, key, lack }) => ({
      field: label,
      lacks: true,
      when: isEmpty(form[key]),
      toast: lack ?? `${isTyped(kind) ? '请输入' : '请选择'}${label}`,
    }))

import { keysOfPicked, pickedText } from '@/components/pickers/picked'
import { isAmong, type FilterField, type FilterValues } from './fields'

/** A condition that narrows a list now. */
interface ConditionInUse {
  text: string
  /** What the list asks for without it; nothing when the page itself began with it. */
  without?: FilterValues
}

const ownKeys = (field: FilterField): string[] => {
  if (field.kind === 'more') return []
  if (field.kind === 'range') return field.keys.filter(key => key !== undefined)
  return keysOfPicked(field)
}

function textOf(field: FilterField, values: FilterValues): string {
  if (field.kind === 'more') return ''
  if (field.kind === 'range') {
    const chosen = field.keys.map(key => (key ? (values[key] ?? '') : ''))
    const found = Object.entries(field.ranges).find(([, days]) =>
      days().every((day, at) => !field.keys[at] || day === chosen[at]),
    )
    return found?.[0] ?? ''
  }
  const value = values[field.key] ?? ''
  if (!value) return ''
  if (field.kind === 'choice') {
    const choices = field.choices(values)
    const chosen = choices.filter(choice => isAmong(value, choice))
    // All of them narrow nothing.
    if (field.several && chosen.length === choices.length) return ''
    const names = chosen.map(({ name }) => name).join('、')
    // A bare yes does not say what to.
    return ['是', '否'].includes(names) ? `${field.label} ${names}` : names
  }
  if (field.kind === 'check') return field.label
  const text = field.kind === 'text' ? value : pickedText(field, values)
  // A bare date does not say what it is for.
  return field.kind === 'date' ? (field.before ?? `${field.label} `) + text : text
}

type DateField = Extract<FilterField, { kind: 'date' }>
const isEnd = (field: FilterField): field is DateField => field.kind === 'date' && field.before === '到'

/** The conditions in use, each once, though several fields may speak of the same days or the same unit. */
export function conditionsInUse(
  fields: FilterField[],
  values: FilterValues,
  begun: FilterValues,
): ConditionInUse[] {
  const told = new Set<string>()
  return fields
    .flatMap(field => (field.kind === 'more' ? field.fields : [field]))
    .filter(field => !field.isShown && (field.when?.(values) ?? true))
    .flatMap((field, _, all) => {
      const end = field.kind === 'date' && field.before === '从' && all.find(isEnd)
      const isOneDay = end && values[end.key] === values[field.key]
      const keys = isOneDay ? [field.key, end.key] : ownKeys(field)
      const linked = field.linked?.keys ?? []
      const text = isOneDay ? values[end.key] : textOf(field, values)
      const isTold = keys.every(key => told.has(key)) || linked.some(key => told.has(key))
      if (!text || text === '全部' || isTold) return []
      // What only lost its value with this condition, and has another one since, is a condition of its own.
      const brought = { ...values, ...field.linked?.change(values, {}) }
      for (const key of [...keys, ...linked]) if (values[key] && brought[key] === values[key]) told.add(key)
      const former = Object.fromEntries(keys.map(key => [key, begun[key] ?? '']))
      const isOwn = keys.every(key => (values[key] ?? '') === former[key])
      if (isOwn) return [{ text }]
      const next = { ...values, ...former }
      return [{ text, without: { ...next, ...field.linked?.change(next, {}) } }]
    })
}

import { keys, type Key } from './keys'

interface Opened {
  value?: unknown
  isWhole: boolean
}
const formOf = (value: unknown) => (Array.isArray(value) ? 'list' : typeof value)

/** An older version of the app may have left others. */
export const keyOf = (name: string): Key<unknown> | undefined => (keys as Record<string, Key<unknown>>)[name]

/** What of a stored text has the form that its key promises; of a list, the elements that have it. */
export function opened(name: string, text: string | undefined): Opened {
  let value: unknown
  try {
    value = JSON.parse(text ?? '')
  } catch {
    return { isWhole: false }
  }
  const key = keyOf(name)
  if (!key) return { value, isWhole: true }
  const isOther = key.missing !== undefined && formOf(value) !== formOf(key.missing)
  if (value === null || isOther) return { isWhole: false }
  if (!Array.isArray(value)) return { value, isWhole: true }
  const sound = value.filter(each => each !== null && (key.holds?.(each) ?? true))
  return { value: sound, isWhole: sound.length === value.length }
}

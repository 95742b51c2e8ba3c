import { shallowRef, type ShallowRef } from 'vue'
import { get, withQuery } from '@/common/httpServiceZQ'
import type { FilterField } from './fields'

interface ModelFilter {
  name: string
  label: string
  component?: { type?: string; params?: { items?: { label: string; code: string | number }[] } }
}

const several = ['STATE', 'SPECIALITY', 'RISK_LEVEL']

function conditionOf({ name: key, label, component = {} }: ModelFilter): FilterField[] {
  const { type, params } = component
  if (type === 'date') return [{ kind: 'date', label, key }]
  if (type === 'datetime') {
    const isLong = ['BEGIN_TIME', 'END_TIME'].includes(key) && label.length >= 8
    return [{ kind: 'date', withTime: true, label: isLong ? label.slice(2, 8) : label, key }]
  }
  if (type !== 'choice') return []
  const choices = (params?.items ?? []).map(item => ({ name: item.label, value: String(item.code) }))
  if (several.includes(key)) return [{ kind: 'choice', label, key, several: true, choices: () => choices }]
  return choices.length > 15
    ? [{ kind: 'list', label, key, options: () => choices }]
    : [{ kind: 'choice', label, key, choices: () => choices }]
}

/**
 * The conditions that the statistics service offers for the records of a name. Each load of records asks for them while
 * they are missing, and doesn't wait for them.
 */
export function useModelConditions(name: string): { offered: ShallowRef<FilterField[]>; ask: () => void } {
  const offered = shallowRef<FilterField[]>([])
  async function ask() {
    if (offered.value.length) return
    const path = withQuery('/quv-sl/sl/name/meta', { name })
    const reply = await get<{ filterModel?: { filters?: ModelFilter[] } } | null>(path)
    if (reply.success) offered.value = (reply.data?.filterModel?.filters ?? []).flatMap(conditionOf)
  }
  return { offered, ask: () => void ask() }
}

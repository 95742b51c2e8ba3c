import { ref } from 'vue'
import { codeText, same, type CodeLike } from '@/common/code'
import { peek } from '@/common/storage'

export interface DictionaryEntry {
  value: string
  name: string
  parentName: string | null
  parentValue: string | null
  children?: DictionaryEntry[]
}
export type Dictionaries = Record<string, DictionaryEntry[]>

const edition = ref(0)
/** What is on the screen already gets its words when the tables arrive. */
export const tablesArrived = (): void => void edition.value++

/** The entries of a dictionary. Where both services have it, the plan service's replaces the other whole. */
export function dictionary(
  name: string,
  services: readonly ('globalPlaDicZQ' | 'globalDicZQ')[] = ['globalPlaDicZQ', 'globalDicZQ'],
): readonly DictionaryEntry[] {
  const entries = services.map(service => peek(service)[name]).find(Boolean)
  // Read in every build: what is on the screen follows it.
  const haveArrived = edition.value > 0
  // A wrong name would only show as a missing word.
  if (import.meta.env.DEV && haveArrived && name && !entries)
    console.error(`there is no dictionary "${name}"`)
  return entries ?? []
}

/** The same with the person service's before the plan service's: only there kinds of work stand below a speciality. */
export const personDictionary = (name: string): readonly DictionaryEntry[] =>
  dictionary(name, ['globalDicZQ', 'globalPlaDicZQ'])

export const getZQGlobalDic = (
  key: 'globalDicZQ' | 'globalPlaDicZQ',
  name: string,
): readonly DictionaryEntry[] | undefined => peek(key)[name]

const getKeyValueFromArray = (entries: readonly DictionaryEntry[], value: CodeLike): string =>
  entries.find(entry => same(entry.value, value))?.name.trim() ?? ''

export const getDictText = (
  name: string,
  value: CodeLike,
  map?: Record<string, readonly DictionaryEntry[]>,
): string => (value ? getKeyValueFromArray(map ? (map[name] ?? []) : dictionary(name), value) : '')

export const getMultipDicText = (
  text: string,
  separator: string,
  name: string,
  map?: Record<string, readonly DictionaryEntry[]>,
): string =>
  text
    ? text
        .split(separator)
        .map(part => getDictText(name, part, map))
        .join(separator)
    : ''

/** The text of one code or of several joined by "|", "," or ";", whichever comes first in this order. */
export function getZQGlobalDicTitle(name: string, value: CodeLike): string {
  const entries = dictionary(name)
  const separator = typeof value === 'string' ? ['|', ',', ';'].find(sign => value.includes(sign)) : undefined
  if (!separator) return getKeyValueFromArray(entries, value)
  return codeText(value)
    .split(separator)
    .map(part => getKeyValueFromArray(entries, part))
    .join(',')
}

export const getZQGloPlaDicTitle = (name: string, value: CodeLike): string =>
  getKeyValueFromArray(dictionary(name), value)

export const getZQGloPlaParentNameDicTitle = (name: string, value: CodeLike): string =>
  dictionary(name)
    .find(entry => same(entry.value, value))
    ?.parentName?.trim() ?? ''

const specialities: Record<number, string> = {
  1: '变电',
  2: '输电',
  3: '配电',
  4: '营销',
  5: '后勤',
  6: '信通',
  7: '调度',
  8: '基建',
  15: '发电',
  16: '设计',
  17: '制造',
  19: '直流',
  20: '试验',
}
export const getZQSpecialitie = (code: CodeLike): string => specialities[Number(codeText(code))] ?? ''

const checkItems: Record<string, string> = {
  CONTRACT_EXPIRED: '合同过期',
  CONTRACT_EXPIRED_TIME_LIMIT: '合同过期超过6个月',
  NO_WORKERS: '没有工作人员',
  CURRENT_DEDUCTED_EXCEED: '记分超过12分',
  DISBANDED: '主动解散',
}
export const getZQCheckItem = (code: CodeLike): string => checkItems[codeText(code)] ?? ''

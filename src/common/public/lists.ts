import { getFirstUpperChar } from './text'

const byText = (value: unknown) => String(value ?? '')

/** Records whose value under the key has not come before; those that hold 0 all stay. */
export function uniqueArrByKey<T extends object>(list: T[], key: keyof T): T[] {
  const seen = new Set<string>()
  return list.filter(record => {
    const value = byText(record[key])
    if (value === '0') return true
    return !seen.has(value) && seen.add(value)
  })
}

/** Records in groups of one value each, in the order in which the values first come. */
export function groupBy<T>(list: readonly T[], valueOf: (record: T) => unknown): T[][] {
  const groups = new Map<unknown, T[]>()
  for (const record of list) {
    const value = valueOf(record)
    const group = groups.get(value)
    if (group) group.push(record)
    else groups.set(value, [record])
  }
  return [...groups.values()]
}

// --- Not called yet ---------------------------------------------------------------------------------------------

export const uniqueArr = <T extends { title?: unknown }>(list: T[]): T[] => {
  const seen = new Set<string>()
  return list.filter(({ title }) => !seen.has(byText(title)) && seen.add(byText(title)))
}

export const removeObj = <T>(list: T[], value: T): T[] => {
  const at = list.indexOf(value)
  return at < 0 ? list : list.toSpliced(at, 1)
}

/** Each value once, where it stands last. */
export const removalDuplicate = <T>(list: readonly T[]): T[] =>
  list.filter((value, at) => list.lastIndexOf(value) === at)

export const isInArray = (list: readonly unknown[], value: unknown): boolean =>
  list.some(each => byText(each) === byText(value))

export const isEmptyObject = (record: object): boolean => Object.keys(record).length === 0

export const getFileArrIndex = (fileId: string, files: { fileId?: string }[]): number =>
  Math.max(
    0,
    files.findIndex(file => file.fileId === fileId),
  )

/** Persons under the 26 letters of their initials; who begins with none of them is left out. */
export const getArrayWithLetter = <T extends { userName: string }>(
  persons: T[],
): { letter: string; data: T[] }[] =>
  [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'].map(letter => ({
    letter,
    data: persons.filter(person => getFirstUpperChar(person.userName) === letter),
  }))

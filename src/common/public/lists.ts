export const byText = (value: unknown) => String(value ?? '')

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

import { shallowRef } from 'vue'

/** Chosen rows, known by their id: they stay chosen when the list shows other pages or another filter. */
export function useSelection<R>(idOf: (row: R) => string) {
  const rows = shallowRef<R[]>([])
  const has = (row: R) => rows.value.some(each => idOf(each) === idOf(row))
  const add = (row: R) => void (has(row) || (rows.value = [...rows.value, row]))
  const remove = (row: R) => (rows.value = rows.value.filter(each => idOf(each) !== idOf(row)))
  return { rows, has, add, toggle: (row: R) => (has(row) ? remove(row) : add(row)) }
}

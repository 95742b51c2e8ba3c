import { codeText, type CodeLike } from '@/common/code'
import { says, type Result } from '@/common/result'

/** Knows a new record, though the answer of its request was lost: it was not there before. */
export function useArrival<T extends object>(
  load: () => Promise<Result<T[]>>,
  idOf: (row: T) => CodeLike = row => (row as { id?: CodeLike }).id,
) {
  let before: Set<string> | undefined
  const arrival = {
    found: undefined as T | undefined,
    async after<R>(make: () => Promise<Result<R>>): Promise<Result<R>> {
      if (!before) {
        const known = await load()
        if (known.success) before = new Set(known.data.map(row => codeText(idOf(row))))
      }
      return make()
    },
    /** Somebody else may have made another one meanwhile. */
    has: async (isMeant: (row: T) => unknown = () => true): Promise<boolean | undefined> =>
      says(await load(), rows => {
        arrival.found = before && rows.find(row => !before!.has(codeText(idOf(row))) && isMeant(row))
        return arrival.found
      }),
    forget: () => (before = undefined),
  }
  return arrival
}

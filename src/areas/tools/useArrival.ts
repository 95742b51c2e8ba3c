import { codeText, type CodeLike } from '@/common/code'
import { says, type Failure, type Result, type SentNote } from '@/common/result'
import { toast } from '@/platform/ui'

/** Nothing goes out while it is unknown what is there: nobody could tell later whether it has arrived. */
export function heldBack(failure: Failure): Failure {
  toast(failure.message || '请求失败，请稍后再试', { icon: 'fail' })
  return { ...failure, why: 'unsent' }
}

/** The ids of what was there before something went out. */
export interface ArrivalNote extends SentNote {
  known?: string[]
}

/** Knows a new record, though the answer of its request was lost: it was not there before. */
export function useArrival<T extends object>(
  load: () => Promise<Result<T[]>>,
  idOf: (row: T) => CodeLike = row => (row as { id?: CodeLike }).id,
  note: ArrivalNote = {},
) {
  const arrival = {
    found: undefined as T | undefined,
    async after<R>(make: () => Promise<Result<R>>): Promise<Result<R>> {
      const reply = await load()
      if (!reply.success) return heldBack(reply)
      note.known = reply.data.map(row => codeText(idOf(row)))
      return make()
    },
    /** Somebody else may have made another one meanwhile. */
    has: async (isMeant: (row: T) => unknown = () => true): Promise<boolean | undefined> =>
      says(await load(), rows => {
        const { known } = note
        arrival.found = known && rows.find(row => !known.includes(codeText(idOf(row))) && isMeant(row))
        return arrival.found
      }),
  }
  return arrival
}

import { reactive, watch } from 'vue'
import type { SentNote } from '@/common/result'
import { draftOf, keepDraft, partOf } from './useDraft'

/** Where the form of this draft notes what went out: it outlives the app, and is given up with the draft. */
export function useSentNote<N extends SentNote>(draft: string): N {
  const name = partOf(draft, 'sent')
  const note = reactive({ ...draftOf<N>(name) }) as N
  watch(note, () => void keepDraft(name, { ...note }).catch(() => undefined), { flush: 'sync' })
  return note
}

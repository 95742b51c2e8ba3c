import { shallowReactive } from 'vue'
import { readable, type Result } from '@/common/result'
import { onLoad } from '@/platform/pages'

export interface Loaded<T> {
  phase: 'loading' | 'failed' | 'ready'
  data?: T
  load: () => unknown
}

/** What a page shows, asked for when it opens. A failed refresh leaves what is shown. */
export function useLoaded<T>(ask: () => Promise<Result<T>>): Loaded<T> {
  let run = 0
  const loaded: Loaded<T> = shallowReactive<Loaded<T>>({
    phase: 'loading',
    async load() {
      const own = ++run
      if (loaded.phase === 'failed') loaded.phase = 'loading'
      const reply = await readable(ask)
      if (own !== run) return
      if (reply.success) Object.assign(loaded, { data: reply.data, phase: 'ready' })
      else if (loaded.phase !== 'ready') loaded.phase = 'failed'
    },
  })
  onLoad(loaded.load)
  return loaded
}

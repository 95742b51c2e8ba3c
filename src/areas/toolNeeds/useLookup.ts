import { shallowReactive } from 'vue'
import type { Result } from '@/common/result'

/** What a server says about a choice in a form. Each answer has its own key: a late one never speaks for another choice. */
export function useLookup<T>(ask: (key: string) => Promise<Result<T>>) {
  const known = shallowReactive<Record<string, T>>({})
  const asked = new Set<string>()
  async function look(key: string) {
    if (asked.has(key)) return
    asked.add(key)
    const reply = await ask(key)
    asked.delete(key)
    if (reply.success) known[key] = reply.data
  }
  return {
    /** Nothing until the answer is there. After a failure it is asked for again. */
    of(key: string): T | undefined {
      if (key && !(key in known)) void look(key)
      return known[key]
    },
    forget: () => Object.keys(known).forEach(key => delete known[key]),
  }
}

import { shallowReactive } from 'vue'
import { wmqRequest } from '@/common/into/wmqApi'
import type { Sums } from '@/common/records'
import { peek, write, type KeyName } from '@/common/storage'
import type { Stored } from '@/common/storage/keys'
import { onLoad } from '@/platform/pages'

type KeptName = Extract<KeyName, `wmq_home_${string}`>

export interface Kept<T> {
  data: T | undefined
  /** They are of this visit. */
  isFresh: boolean
  failed: boolean
  load: () => Promise<void>
}

/** Figures of a block: those of the last visit stand there until the service answers. */
export function useKept<K extends KeptName>(
  key: K,
  path: string,
  /** Other figures than those that the next visit begins with are not kept. `none` is what stands for no answer. */
  asked: () => { query?: object; isKept?: boolean; none?: NonNullable<Stored<K>> } = () => ({}),
): Kept<NonNullable<Stored<K>>> {
  type T = NonNullable<Stored<K>>
  let run = 0
  const block: Kept<T> = shallowReactive<Kept<T>>({
    data: peek(key) as T | undefined,
    isFresh: false,
    failed: false,
    async load() {
      const own = ++run
      const { query = {}, isKept = true, none } = asked()
      const reply = await wmqRequest.get<T | undefined>(`/wmq/api/app/${path}`, query)
      if (own !== run) return
      block.failed = !reply.success
      if (!reply.success) return
      const isEmpty = !reply.data || (Array.isArray(reply.data) && !reply.data.length)
      const data = isEmpty ? none : reply.data
      if (!data) return
      Object.assign(block, { data, isFresh: true })
      if (isKept) await write(key, data as Stored<K>)
    },
  })
  onLoad(block.load)
  return block
}

const unknown = '–'
/** A figure of a block; nothing is made up before it is known. */
export const known = ({ data }: Kept<Sums>, key: string): number | string =>
  data ? (data[key] ?? 0) : unknown

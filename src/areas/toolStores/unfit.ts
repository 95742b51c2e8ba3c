import { stateOf } from '@/areas/toolMonitoring/toolStates'
import type { State } from '@/components/card/fields'
import { ask, busy, holdToasts } from '@/platform/ui'
import { lookUp } from './lookUp'
import { nameOfTool, statusOf, type StoreTool } from './rows'

// Tools in whose state nobody should work. The servers may have rules of their own: here nothing is forbidden, only told.

/** Nothing when the tool is fit, as far as is known. */
export function unfitState(tool: StoreTool): State | undefined {
  const state = stateOf(statusOf(tool))
  return state.tone === 'bad' ? state : undefined
}

export function useHandOut() {
  /** Tools of a draft, which may stand otherwise by now. */
  let old: StoreTool[] = []
  async function readAnew(): Promise<void> {
    const asked = old
    old = []
    const { result: replies } = await holdToasts(() => Promise.all(asked.map(({ id }) => lookUp(id))))
    for (const [at, reply] of replies.entries())
      if (reply.success) Object.assign(asked[at]!, reply.data?.data?.[0])
      // The next time.
      else old.push(asked[at]!)
  }
  return {
    restored(tools: StoreTool[]) {
      old.push(...tools)
      void readAnew()
    },
    /** Asks before unfit tools are handed out. */
    async mayHandOut(tools: () => StoreTool[]): Promise<boolean> {
      if (old.length) await busy('加载中', readAnew)
      const unfit = tools().filter(unfitState)
      if (!unfit.length) return true
      return ask({
        title: `${unfit.length} 件器具不宜使用`,
        content: '是否仍要领用？',
        about: unfit.map(tool => `${nameOfTool(tool)}：${statusOf(tool)}`).join('\n'),
        confirmText: '仍要领用',
      })
    },
  }
}

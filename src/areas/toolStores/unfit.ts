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
  const old = new Set<StoreTool>()
  async function readAnew(): Promise<void> {
    const ask = async (tool: StoreTool) => {
      const reply = await lookUp(tool.id)
      // Else the next time.
      if (reply.success && old.delete(tool)) Object.assign(tool, reply.data?.data?.[0])
    }
    await holdToasts(() => Promise.all([...old].map(ask)))
  }
  return {
    restored(tools: StoreTool[]) {
      for (const tool of tools) old.add(tool)
      void readAnew()
    },
    /** Asks before unfit tools are handed out. */
    async mayHandOut(tools: () => StoreTool[]): Promise<boolean> {
      if (old.size) await busy('加载中', readAnew)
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

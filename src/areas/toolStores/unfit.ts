import { stateOf } from '@/areas/toolMonitoring/toolStates'
import type { State } from '@/components/card/fields'
import { ask, busy } from '@/platform/ui'
import { lookUp } from './lookUp'
import { nameOfTool, statusOf, toolIdOf, type StoreTool } from './rows'

// Tools in whose state nobody should work. The servers may have rules of their own: here nothing is forbidden, only told.

/** Nothing when the tool is fit, as far as is known. */
export function unfitState(tool: StoreTool): State | undefined {
  const state = stateOf(statusOf(tool))
  return state.tone === 'bad' ? state : undefined
}

type Named = Parameters<typeof nameOfTool>[0]
/** Asks before tools are handed out that speak against it, each with its state; there may be some of which nobody knows it. */
export async function mayStillGo(unfit: [Named, string][], unread: Named[] = []): Promise<boolean> {
  if (!unfit.length && !unread.length) return true
  return ask({
    title: [
      unfit.length && `${unfit.length} 件器具不宜使用`,
      unread.length && `${unread.length} 件器具的状态未能核对`,
    ]
      .filter(Boolean)
      .join('，'),
    content: '是否仍要领用？',
    about: [...unfit, ...unread.map(tool => [tool, '状态未核对'] as const)]
      .map(([tool, state]) => `${nameOfTool(tool)}：${state}`)
      .join('\n'),
    confirmText: '仍要领用',
  })
}

export function useHandOut() {
  /** Tools of a draft, which may stand otherwise by now. */
  const old = new Set<StoreTool>()
  async function readAnew(): Promise<void> {
    const ask = async (tool: StoreTool) => {
      const reply = await lookUp(tool.id, true)
      // Else the next time.
      if (reply.success && old.delete(tool)) Object.assign(tool, reply.data?.data?.[0])
    }
    await Promise.all([...old].map(ask))
  }
  return {
    restored(tools: StoreTool[]) {
      for (const tool of tools) old.add(tool)
      void readAnew()
    },
    /** Asks before unfit tools are handed out. */
    async mayHandOut(tools: () => StoreTool[]): Promise<boolean> {
      if (old.size) await busy('加载中', readAnew)
      const unread = [...old].map(toolIdOf)
      const all = tools()
      const unfit = all.filter(unfitState)
      return mayStillGo(
        unfit.map(tool => [tool, statusOf(tool)]),
        all.filter(tool => !unfit.includes(tool) && unread.includes(toolIdOf(tool))),
      )
    },
  }
}

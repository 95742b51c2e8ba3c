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
  /** Tools of a draft of which nobody has told yet how they stand by now. */
  const old = new Set<string>()
  async function readAnew(tools: StoreTool[]): Promise<void> {
    const ask = async (tool: StoreTool) => {
      const reply = await lookUp(toolIdOf(tool), true)
      // Else the next time.
      if (!reply.success) return
      old.delete(toolIdOf(tool))
      const [found] = reply.data?.data ?? []
      if (found) tool.statusName = statusOf(found)
    }
    await Promise.all(tools.map(ask))
  }
  return {
    restored(tools: StoreTool[]) {
      for (const tool of tools) old.add(toolIdOf(tool))
      void readAnew(tools)
    },
    /** Asks before unfit tools are handed out. One can have been found damaged since it was scanned. */
    async mayHandOut(tools: StoreTool[]): Promise<boolean> {
      await busy('加载中', () => readAnew(tools))
      const unfit = tools.filter(unfitState)
      return mayStillGo(
        unfit.map(tool => [tool, statusOf(tool)]),
        tools.filter(tool => !unfit.includes(tool) && old.has(toolIdOf(tool))),
      )
    },
  }
}

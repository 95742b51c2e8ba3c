import { computed, type Ref } from 'vue'
import type { Day } from './useDay'
import type { Stages } from './useStages'

interface Way {
  text: string
  run: () => unknown
}

/** What can be done with the open stage now. The first is the one at the thumb. */
export function useWays(
  day: Day,
  stages: Stages,
  editable: Readonly<Ref<boolean>>,
  remind: () => Promise<'day' | 'ahead' | undefined> | undefined,
) {
  const { index, stage, isDone } = stages

  async function commit() {
    if (index.value === 2 && day.isDirector.value) {
      if (!stages.isFit()) return
      const answer = await remind()
      if (!answer) return
      if (answer === 'ahead') return stages.completeAhead()
    }
    await stages.submit({})
  }

  const keep = { text: '离线提交', run: () => stages.submit({ offline: true }) }
  const upload = { text: '上传', run: stages.upload }
  const supplement = { ...upload, text: '增补' }
  const ahead = { text: '提前完工', run: stages.completeAhead }
  const revert = { text: '撤回', run: () => stages.revert() }
  const pause = { text: '暂停作业', run: () => stages.suspend() }

  /** A stage that lies behind the day. */
  function waysBack(): Way[] {
    const director = day.isDirector.value
    const isLeft = day.mayEndAhead.value && day.state.whole?.state !== 'COMPLETED'
    return [
      ...(index.value === 0 && editable.value ? [supplement] : []),
      ...(index.value === 1 && day.done.value === 2 && director ? [revert] : []),
      ...(index.value === 2 && director && isLeft ? [ahead] : []),
    ]
  }

  return computed((): Way[] => {
    if (day.closedBecause.value || day.state.phase !== 'ready') return []
    const director = day.isDirector.value
    const online = !day.offline.value && !day.state.waits && day.state.missing !== 'day'
    if (isDone.value) return online ? waysBack() : []
    if (!editable.value) return []
    if (!online) return director ? [keep] : []
    if (!director) return [upload]
    return [
      { text: index.value === 2 ? '收工' : `提交${stage.value.title}阶段`, run: commit },
      keep,
      upload,
      ...(index.value > 0 ? [pause] : []),
      ...(index.value === 0 || (index.value === 2 && day.mayEndAhead.value) ? [ahead] : []),
    ]
  })
}

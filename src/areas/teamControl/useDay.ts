import { computed, ref, shallowReactive, shallowReadonly } from 'vue'
import { tellDayChanged, wholeIdOf } from '@/common/businessServiceZQ/plans'
import {
  getDailyRisks,
  getPlanExtend,
  getPlanInfo,
  getPlanWorkers,
  setCurrentRisk,
  type DailyRisk,
  type Worker,
} from '@/common/businessServiceZQ/queries'
import { same } from '@/common/code'
import {
  commitOffLineWorkFlowData,
  dropQueued,
  waiting,
  type QueuedStageCommit,
} from '@/common/locationSaveHelper/queue'
import { afterStage, withQueue } from '@/common/businessServiceZQ/queuedDay'
import type { MediaItem } from '@/common/media'
import { dealZqTime, formatDate } from '@/common/public/dates'
import type { DailyPlan, Plan } from '@/common/records'
import { done, readable, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { isOver, stages, stagesDone, type StageIndex } from '@/common/stages'
import { peek, read } from '@/common/storage'
import { useOffline } from '@/composables/useOffline'
import { today } from '@/platform/clock'
import type { PageHandle } from '@/platform/pages'
import { within } from '@/platform/patience'
import { busy } from '@/platform/ui'
import { draftsOf, keepDrafts, notAmong } from './drafts'
import { pickDay, storedItems } from './flow'

/** A slow upload goes on behind the page. */
const patience = 8000

/** The shown day of a plan, as the server knows it plus what still waits on this phone. */
export function useDay(page: PageHandle) {
  const me = personInfo()?.id
  const offline = useOffline()

  // A plan that was not approved yet has no days.
  const given = (read('workFlowData')?.dailyPlans ?? []).filter(plan => plan.period)
  const state = shallowReactive({
    day: pickDay(given, page.query.selectDate || formatDate(today())),
    whole: undefined as Plan | undefined,
    /** Unknown until the server was asked. */
    workers: undefined as Worker[] | undefined,
    /** Of all days of the plan; unknown until the server has told. */
    risks: undefined as DailyRisk[] | undefined,
    phase: 'loading' as 'loading' | 'ready' | 'failed',
    /** An earlier stage was still on its way when the day was read: the next one has to queue behind it. */
    waits: false,
    /** What the server did not take of what was kept here, until it is sent again. */
    refusal: '',
  })

  const queued = (id: string) => waiting('stage').filter(entry => entry.id === id)

  /** What the server refused, and all that follows it, comes back into its stage to be mended and sent again. */
  async function takeBack(id: string): Promise<void> {
    const refusal = queued(id).find(entry => entry.refused)
    if (!refusal) return
    for (const { tabCurrentIndex: index, imageList, queueId } of queued(id)) {
      await keepDrafts(id, index, [...imageList, ...notAmong(imageList, draftsOf(id, index))])
      await dropQueued('stage', queueId)
    }
    const { title } = stages[refusal.tabCurrentIndex]
    tellDayChanged()
    const next = refusal.badPhoto ? '请替换该照片后重新提交' : '照片仍在，请重新提交'
    state.refusal = `离线保存的${title}阶段未提交成功：${refusal.refused}。${next}`
  }

  function show(day: DailyPlan) {
    // No record of a day tells its risk under this name.
    const dailyRisk = day.dailyRisk ?? (day.dayRiskLevel as DailyPlan['dailyRisk'])
    state.day = withQueue({ ...day, dailyRisk })
    state.waits = queued(day.id).length > 0
    state.phase = 'ready'
  }

  let run = 0
  let shown = ''
  async function load(chosen = state.day): Promise<void> {
    const asked = readable(async () => done(await bring(chosen)))
    const own = run
    const came = await asked
    if (!came.success && own === run) state.phase = 'failed'
  }
  /** What is shown stays while the same day is read again: somebody may be taking a photo for it. */
  async function bring(chosen?: DailyPlan): Promise<void> {
    if (!chosen) return
    const own = ++run
    const { id } = chosen
    if (id !== shown) Object.assign(state, { phase: 'loading', refusal: '' })
    shown = id
    if (queued(id).length)
      await busy('上传离线数据...', async () => {
        if (!offline.value) await within(patience, commitOffLineWorkFlowData(), undefined)
        // Of a day that is over it can still be sent by hand. On a full phone it stays in the queue, too.
        if (!closedBecause.value) await takeBack(id).catch(() => undefined)
      })
    if (offline.value) {
      const cached = peek('lineOff_Plans').find(plan => plan.id === id)
      return show({ ...chosen, ...cached })
    }
    const [day, workers, whole, extend, risks] = await busy('加载中...', () =>
      Promise.all([
        getPlanInfo(id),
        getPlanWorkers(id),
        getPlanInfo(wholeIdOf(chosen)),
        getPlanExtend(id, { quiet: true }),
        getDailyRisks(id, { quiet: true }),
      ]),
    )
    if (own !== run) return
    if (!day.success || !workers.success) {
      state.phase = 'failed'
      return
    }
    state.workers = workers.data
    state.whole = whole.success ? whole.data : undefined
    state.risks = risks.success ? risks.data : undefined
    const personArray = workers.data.map(({ personId }) => ({ id: personId }))
    const { startPositionType } = (extend.success && extend.data) || {}
    show({
      ...chosen,
      startPositionType,
      ...day.data,
      dailyRisk: setCurrentRisk(state.risks, chosen.period).dailyRisk,
      personArray,
    })
  }

  const isDirector = computed(() => same(state.day?.directorId, me))
  const isMember = computed(
    () => isDirector.value || !!state.workers?.some(worker => same(worker.personId, me)),
  )

  const date = ref(formatDate(today()))
  const readDate = () => (date.value = formatDate(today()))
  page.every(30_000, readDate)

  /** Ending the plan ahead dates its end today. */
  const mayEndAhead = computed(() => {
    const last = dealZqTime(state.whole?.endTime?.slice(0, 10))
    return state.day?.period === dealZqTime(date.value) && state.day.period !== last
  })

  /** Why nothing can be done here; empty when something can. */
  const closedBecause = computed(() => {
    const { day } = state
    if (!day) return '没有可执行的作业'
    if (day.dataSource === 'NEWKRD') return '共享作业只能查看'
    if (day.state === 'REVOKED') return '该日作业已取消'
    if (day.state === 'PAUSED') return '该日作业间断'
    if (isOver(day, date.value)) return '不是今日作业，只能查看'
    if (!offline.value && state.workers && !isMember.value) return '您不是该作业的班组成员，只能查看'
    return ''
  })

  const itemsOf = (index: StageIndex): MediaItem[] => {
    if (!state.day) return []
    const waits = queued(state.day.id).filter(entry => entry.tabCurrentIndex === index)
    const stored = storedItems(state.day, state.workers ?? [], index)
    const ids = new Set(stored.map(item => item.fileId))
    return [...stored, ...waits.flatMap(entry => entry.imageList.filter(item => !ids.has(item.fileId)))]
  }

  return {
    me,
    /** The days that the page was given: several when the person has several open jobs today. */
    given,
    state: shallowReadonly(state),
    offline,
    load,
    /** Another day or job; `load` brings the rest of it. */
    choose: (day: DailyPlan) => void Object.assign(state, { day, risks: undefined }),
    /** The page knows at once how far the day has come, whatever the network does next. */
    advance(stage: QueuedStageCommit & { savedAt: string }) {
      state.day = afterStage(state.day!, stage)
    },
    clearRefusal: () => void (state.refusal = ''),
    /** Asks for them where they didn't load with the day. */
    async getRisks(): Promise<Result<DailyRisk[]>> {
      if (state.risks) return done(state.risks)
      const reply = await getDailyRisks(state.day!.id)
      if (reply.success) state.risks = reply.data
      return reply
    },
    isDirector,
    mayEndAhead,
    closedBecause,
    /** The same at this moment: the page may have been left open over midnight. */
    whyClosed() {
      readDate()
      return closedBecause.value
    },
    itemsOf,
    done: computed(() => (state.day ? stagesDone(state.day) : 0)),
  }
}
export type Day = ReturnType<typeof useDay>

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
import { gotLost } from '@/common/locationSaveHelper/queue/verdict'
import { afterStage, beforeStage, withoutAnswer, withQueue } from '@/common/businessServiceZQ/queuedDay'
import type { MediaItem } from '@/common/media'
import { dealZqTime, formatDate, getDateWithPeriod, parseDate } from '@/common/public/dates'
import type { DailyPlan, Plan } from '@/common/records'
import { done, readable, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { isOver, stages, stagesDone, withoutPhotos, type StageIndex } from '@/common/stages'
import { peek, read } from '@/common/storage'
import { useOffline } from '@/composables/useOffline'
import { today } from '@/platform/clock'
import { onShow, type PageHandle } from '@/platform/pages'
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
    /** What the server hasn't told of it: the day is shown as the phone knows it, or without the photos of its team. */
    missing: undefined as 'day' | 'team' | undefined,
    /** An earlier stage was still on its way when the day was read: the next one has to queue behind it. */
    waits: false,
    /** What the server did not take of what was kept here, until it is sent again. */
    refusal: '',
  })

  const queued = (id: string) => waiting('stage').filter(entry => entry.id === id)

  /** What the server refused, and all that follows it, comes back into its stage to be mended and sent again. */
  async function takeBack(day: DailyPlan): Promise<DailyPlan> {
    const { id } = day
    const refusal = queued(id).find(entry => entry.refused)
    if (!refusal) return day
    for (const { tabCurrentIndex: index, imageList, queueId } of queued(id)) {
      await keepDrafts(id, index, [...imageList, ...notAmong(imageList, draftsOf(id, index))])
      await dropQueued('stage', queueId)
    }
    const { title } = stages[refusal.tabCurrentIndex]
    tellDayChanged()
    const next = refusal.badPhoto ? '请替换该照片后重新提交' : '照片仍在，请重新提交'
    state.refusal = `离线保存的${title}阶段未提交成功：${refusal.refused}。${next}`
    return beforeStage(day, refusal.tabCurrentIndex)
  }

  function show(day: DailyPlan, missing?: 'day' | 'team') {
    // No record of a day tells its risk under this name.
    const dailyRisk = day.dailyRisk ?? (day.dayRiskLevel as DailyPlan['dailyRisk'])
    state.day = withQueue({ ...day, dailyRisk })
    state.waits = queued(day.id).length > 0
    state.missing = missing
    state.phase = 'ready'
  }

  let run = 0
  let shown = ''
  /**
   * Tells whether the day is shown anew. With `mayTake` it asks without a word, and shows what has come only where that
   * disturbs nobody.
   */
  async function load(mayTake?: () => boolean): Promise<boolean> {
    const asked = readable(async () => done(await bring(state.day, mayTake)))
    const own = run
    const came = await asked
    if (!came.success && own === run) state.phase = 'failed'
    return !came.success || came.data
  }
  /** What is shown stays while the same day is read again: somebody may be taking a photo for it. */
  async function bring(chosen?: DailyPlan, mayTake?: () => boolean): Promise<boolean> {
    if (!chosen) return false
    const { id } = chosen
    // The queue tells when it is through.
    if (mayTake && queued(id).length && !queued(id).some(entry => entry.refused)) return false
    const own = ++run
    const masked: typeof busy = mayTake ? (_, work) => work() : busy
    const forgotten = { workers: undefined, whole: undefined, risks: undefined, missing: undefined }
    if (id !== shown) Object.assign(state, { phase: 'loading', refusal: '', ...forgotten })
    shown = id
    const isShown = state.phase === 'ready'
    if (queued(id).length && !offline.value)
      await masked('上传离线数据...', () => within(patience, commitOffLineWorkFlowData(), undefined))
    const answers = offline.value ? undefined : await masked('加载中...', () => askFor(chosen))
    if (own !== run || mayTake?.() === false) return false
    // A server in trouble takes no day away that somebody has before him.
    const isRefused = answers?.slice(0, 2).some(answer => !answer.success && !gotLost(answer))
    if (mayTake && isShown && isRefused) return false
    // Of a day that is over it can still be sent by hand, and one that is gone shows nothing. On a full phone it stays in
    // the queue, too.
    const mayShow = !answers || answers[0].success || gotLost(answers[0])
    const known = mayShow && !closedBecause.value ? await takeBack(chosen).catch(() => chosen) : chosen
    if (own !== run) return false
    if (answers) take(answers, known, isShown)
    else show(withoutAnswer(known, isShown), 'day')
    return true
  }

  const askFor = (day: DailyPlan) =>
    Promise.all([
      getPlanInfo(day.id),
      getPlanWorkers(day.id, { quiet: true }),
      getPlanInfo(wholeIdOf(day)),
      getPlanExtend(day.id, { quiet: true }),
      getDailyRisks(day.id, { quiet: true }),
    ])
  function take(answers: Awaited<ReturnType<typeof askFor>>, known: DailyPlan, isShown: boolean): void {
    const [day, workers, whole, extend, risks] = answers
    if (workers.success) state.workers = workers.data
    if (whole.success) state.whole = whole.data
    if (risks.success) state.risks = risks.data
    const isKept = () => isDirector.value || peek('lineOff_Plans').some(plan => plan.id === known.id)
    if (gotLost(day) && (isShown || isKept())) return show(withoutAnswer(known, isShown), 'day')
    if (!day.success || !(workers.success || gotLost(workers))) {
      state.phase = 'failed'
      return
    }
    const personArray = state.workers?.map(({ personId }) => ({ id: personId }))
    const { startPositionType } = (extend.success && extend.data) || {}
    show(
      {
        ...withoutPhotos(known),
        ...(startPositionType && { startPositionType }),
        ...day.data,
        dailyRisk: setCurrentRisk(state.risks, known.period).dailyRisk,
        ...(personArray && { personArray }),
      },
      workers.success ? undefined : 'team',
    )
  }

  const isDirector = computed(() => same(state.day?.directorId, me))
  const isMember = computed(
    () => isDirector.value || !!state.workers?.some(worker => same(worker.personId, me)),
  )

  const date = ref(formatDate(today()))
  const readDate = () => (date.value = formatDate(today()))
  page.every(30_000, readDate)
  onShow(readDate)

  const isToday = computed(() => state.day?.period === dealZqTime(date.value))

  /** Ending the plan ahead dates its end today. What was begun yesterday may leave a last day that nobody needs. */
  const mayEndAhead = computed(() => {
    const isLast = dealZqTime(state.whole?.endTime?.slice(0, 10)) === dealZqTime(date.value)
    return isToday.value ? !isLast : isLast && !!state.day && !isOver(state.day, date.value)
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
    choose: (day: DailyPlan) => void (state.day = day),
    /** The page knows at once how far the day has come, whatever the network does next. */
    advance(stage: QueuedStageCommit & { savedAt: string }) {
      state.day = afterStage(state.day!, stage)
    },
    /** The same of photos that this person has sent alone. */
    addPhotos(lists: Record<string, string[]>, asDirector: boolean) {
      if (asDirector) return void (state.day = { ...state.day!, ...lists })
      const isOwn = ({ personId }: Worker) => same(personId, me)
      const { workers = [] } = state
      const own = workers.find(isOwn) ?? { personId: me!, personName: personInfo()?.name ?? '' }
      state.workers = [...workers.filter(worker => !isOwn(worker)), { ...own, ...lists }]
    },
    clearRefusal: () => void (state.refusal = ''),
    /** Asks for them where they didn't load with the day. */
    async getRisks(): Promise<Result<DailyRisk[]>> {
      if (state.risks) return done(state.risks)
      const { id } = state.day!
      const reply = await getDailyRisks(id)
      if (reply.success && id === state.day!.id) state.risks = reply.data
      return reply
    },
    isDirector,
    /** The date of a day that isn't today's: a page may have been left open over midnight. */
    otherDate: computed(() =>
      state.day && !isToday.value
        ? formatDate(parseDate(getDateWithPeriod(state.day.period)), 'MM月dd日')
        : '',
    ),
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

import { autoUnBindDevice } from '@/areas/devices/bind'
import { startDevices } from '@/areas/devices/team'
import { foreignPlace, outdatedPlace, type Site } from '@/areas/site/site'
import {
  endingAhead,
  reverting,
  suspending,
  tellDayChanged,
  wholeIdOf,
} from '@/common/businessServiceZQ/plans'
import { getPlanState } from '@/common/businessServiceZQ/queries'
import { emit } from '@/common/events'
import { dealZqTime, formatDate } from '@/common/public/dates'
import type { Failure } from '@/common/result'
import { foundProblem, useAction, type Check } from '@/composables/useAction'
import { useSend } from '@/composables/useSend'
import { today } from '@/platform/clock'
import type { PageHandle } from '@/platform/pages'
import { ask, busy, toast } from '@/platform/ui'
import { stageChecks } from './flow'
import type { Day } from './useDay'
import { useStagePhotos } from './useStagePhotos'
import { useStageSending } from './useStageSending'

const boundElsewhere = '当前现场视频终端已被其他现场绑定'

interface Sending {
  offline?: boolean
  /** Photos only; the stage stays where it is. */
  upload?: boolean
}

/** The open stage, and what moves the day on or back. */
export function useStages(page: PageHandle, day: Day, site: () => Site, onBoundElsewhere: () => void) {
  const photos = useStagePhotos(day)
  const { index, stage, items, isDone, openStage, reload, leftIn, unsent, forget } = photos
  const { send, keep, updateKept } = useStageSending(day, photos, site)
  const plan = () => day.state.day!

  async function afterCommit(): Promise<unknown> {
    await updateKept()
    tellDayChanged()
    if (index.value === 0) void startDevices(plan())
    if (index.value < 2) return reload()
    await autoUnBindDevice(plan())
    return page.closeAfter(1500)
  }

  function showAnew(stays = false) {
    tellDayChanged()
    return reload(stays)
  }

  /** After a refusal the day may stand elsewhere than the page thinks; the photos stay. That of a photo tells nothing of it. */
  const followServer = ({ why, file }: Failure) => (why === 'refused' && !file ? showAnew(true) : undefined)

  const checksOf = (sending: Sending): Check[] => [
    { when: day.whyClosed(), toast: day.closedBecause.value },
    { when: day.state.phase !== 'ready', toast: '数据未加载完成，请稍后再试' },
    ...stageChecks({
      plan: plan(),
      index: index.value,
      items: items.value,
      site: site(),
      offline: !!sending.offline,
      upload: !!sending.upload,
    }),
    { when: isDone.value && !unsent().length, toast: '请选择图片再增补' },
  ]

  const submit = useAction((sending: Sending) => ({
    checks: () => checksOf(sending),
    question: () => (isDone.value ? undefined : outdatedPlace(site())),
    mask: sending.upload ? '上传中...' : '提交中...',
    pauses: true,
    send: () => (sending.offline ? keep() : send(sending.upload)),
    then: async ({ isOutdated }) => {
      if (isOutdated) return showAnew()
      await forget()
      day.clearRefusal()
      if (sending.offline) {
        toast('离线保存成功')
        emit('refreshHomeDailyPlans')
        if (index.value === 2 && !day.offline.value) void autoUnBindDevice(plan())
        return page.closeAfter(2000)
      }
      const isMove = !isDone.value && !sending.upload && day.isDirector.value
      return isMove ? afterCommit() : showAnew()
    },
    refused: async failure => {
      if (failure.message.includes(boundElsewhere)) return onBoundElsewhere()
      await followServer(failure)
      // Another phone has ended it: it takes no more photos, and the button at the thumb would take it back.
      if (index.value === 1 && isDone.value) openStage(2)
    },
  }))

  /** What lacks for a start may follow one that was reported since the page was opened. */
  async function upload(): Promise<void> {
    const sending = { upload: true }
    const isStart = index.value === 0 && !isDone.value && !day.offline.value
    if (isStart && checksOf(sending).some(({ when }) => when)) {
      await day.load()
      if (isDone.value) openStage(0)
    }
    await submit(sending)
  }

  const isLastOpen = () => index.value === 2 && !isDone.value
  const finishAhead = useSend(() => {
    const current = plan()
    const ending = endingAhead(current)
    let hasEnded = false
    return {
      ...ending,
      checks: () => (isLastOpen() ? [foreignPlace(site())] : []),
      send: async () => {
        if (isLastOpen()) {
          const sent = await send()
          if (!sent.success) return sent
          hasEnded = true
          if (!sent.data.isOutdated) await forget()
          await updateKept(sent.data.isOutdated)
          tellDayChanged()
        }
        return ending.send()
      },
      then: async () => {
        tellDayChanged()
        await autoUnBindDevice(plan())
        await page.closeAfter(2000)
      },
      async refused(failure: Failure) {
        await followServer(failure)
        if (!hasEnded || failure.why !== 'refused') return
        await autoUnBindDevice(current)
        toast(`当日已收工，提前完工未成功。${failure.message}`, { icon: 'fail', duration: 10_000 })
      },
    }
  })

  /** Ends the whole plan before its last day; an open last stage is submitted first. */
  async function completeAhead(): Promise<void> {
    const whole = await busy('加载中...', () => getPlanState(wholeIdOf(plan())))
    if (!whole.success) return
    if (whole.data.state === 'COMPLETED') {
      toast('作业计划已完工')
      return showAnew()
    }
    const notStarted = plan().state === 'NOT_STARTED'
    if (notStarted && whole.data.state !== 'WORKING')
      return toast('当日作业未开工,作业计划要执行中才能提前完工')
    const question = isLastOpen() && outdatedPlace(site())
    if (!question || (await ask(question))) await finishAhead()
  }

  const revert = useSend(() => ({
    checks: () => [{ when: plan().period !== dealZqTime(formatDate(today())), toast: '当天作业才能撤回' }],
    question: () => ({ title: '提示', content: '是否撤回作业阶段的提交？' }),
    ...reverting(plan().id, () => page.closeAfter(1500)),
    refused: followServer,
  }))

  const suspend = useSend(() => ({
    ...suspending(plan().id, () => page.closeAfter(1500)),
    refused: followServer,
  }))

  return {
    index,
    items,
    stage,
    isDone,
    openStage,
    reload,
    /** Whether the open stage can be submitted; what is missing is told. */
    isFit: () => !foundProblem(checksOf({})),
    leftIn,
    unsent,
    submit,
    upload,
    completeAhead,
    revert,
    suspend,
  }
}
export type Stages = ReturnType<typeof useStages>

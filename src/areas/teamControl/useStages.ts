import { computed } from 'vue'
import { autoUnBindDevice, speakToTeam, startRecordings, stopRecordings } from '@/areas/devices/team'
import { coordinateOf, foreignPlace, type Site } from '@/areas/site/site'
import {
  addPlanAction,
  endingAhead,
  planAction,
  resumeOrSuspend,
  tellDayChanged,
  type PlanAction,
} from '@/common/businessServiceZQ/plans'
import { getPlanInfo, getPlanState } from '@/common/businessServiceZQ/queries'
import { same } from '@/common/code'
import { emit } from '@/common/events'
import { enqueue } from '@/common/locationSaveHelper/queue'
import { dealZqTime, formatDate, getFormatTimeWithDate } from '@/common/public/dates'
import { done, failed, type Failure, type Result } from '@/common/result'
import { groupOf, idsByList, stages, type StageIndex } from '@/common/stages'
import { change } from '@/common/storage'
import { batchUpload } from '@/common/util/uploads'
import { foundProblem, useAction, type Check } from '@/composables/useAction'
import { today } from '@/platform/clock'
import type { PageHandle } from '@/platform/pages'
import { busy, toast } from '@/platform/ui'
import { stageChecks } from './flow'
import type { Day } from './useDay'
import { useStagePhotos } from './useStagePhotos'

const time = () => getFormatTimeWithDate(today())
const boundElsewhere = '当前现场视频终端已被其他现场绑定'

interface Sending {
  offline?: boolean
  /** Photos only; the stage stays where it is. */
  upload?: boolean
}

/** The open stage, and the ways to send it. */
export function useStages(page: PageHandle, day: Day, site: () => Site, onBoundElsewhere: () => void) {
  const photos = useStagePhotos(day)
  const { index, items, isDone, openStage, own, unsent, keepUnsent, forget } = photos
  const plan = () => day.state.day!
  const stage = computed(() => stages[index.value])

  async function upload(): Promise<Result> {
    for (const item of own()) {
      item.uploadType = groupOf(stage.value, item.picture_group).kind
      item.address ||= site().location
    }
    const uploaded = await batchUpload(own())
    if (uploaded.success) await keepUnsent()
    return uploaded
  }

  /** Answers get lost, and networks repeat requests by themselves: what was refused may have arrived before. */
  async function hasArrived(lists: Record<string, string[]>): Promise<boolean> {
    const known = await getPlanInfo(plan().id)
    if (!known.success || !known.data[stage.value.time]) return false
    return Object.entries(lists).every(([list, ids]) => {
      const there = known.data[list]
      return ids.every(id => Array.isArray(there) && there.includes(id))
    })
  }
  /** The stage whose answer did not come. */
  let unanswered = ''

  async function send({ upload: photosOnly }: Sending): Promise<Result<unknown>> {
    const uploaded = await upload()
    if (!uploaded.success) return uploaded
    const { id } = plan()
    const asDirector = day.isDirector.value
    const lists = idsByList(stage.value, own(), !asDirector)
    if (isDone.value) return addPlanAction(id, lists, asDirector)
    const { location, startPositionType } = site()
    const asMember = photosOnly || !asDirector
    const suffix: PlanAction = asMember ? stage.value.member : stage.value.director
    const reply = await planAction(suffix, id, {
      planId: id,
      location,
      coordinate: coordinateOf(site()),
      ...lists,
      time: time(),
      isOffline: '0',
      ...(asMember && { personId: day.me, personType: asDirector ? 0 : 1 }),
      ...(!asMember && index.value === 0 && { startPositionType }),
    })
    if (reply.success || asMember) return reply
    unanswered = reply.why === 'unanswered' ? id + index.value : ''
    if (reply.why !== 'refused' || !(await hasArrived(lists))) return reply
    toast('提交成功')
    return done()
  }

  /** The phone knows at once how far the day has come, whatever the network does next. */
  async function advance(photos: object): Promise<void> {
    const { id } = plan()
    const reached = { ...photos, state: stage.value.state, [stage.value.time]: time() }
    await change('lineOff_Plans', old =>
      old.map(each => (each.id === id ? { ...each, ...reached } : each)),
    ).catch(() => undefined)
    day.state.day = { ...plan(), ...reached }
  }

  const settle = () => advance(idsByList(stage.value, own(), false))

  async function keep(): Promise<Result> {
    const { id, directorId, riskLevel, content, location, beginTime, endTime, directorName } = plan()
    const { longitude, latitude, location: place } = site()
    const imageList = own()
    try {
      await enqueue('stage', {
        id,
        planId: id,
        location: place || '无位置信息',
        coordinate: coordinateOf(site()),
        tabCurrentIndex: index.value,
        directorId,
        info: { riskLevel, content, location, beginTime, endTime, directorName },
        imageList,
        asked: unanswered === id + index.value && imageList.every(item => item.fileId),
      })
    } catch {
      toast('手机存储空间不足，未能保存')
      return failed('unsent', '')
    }
    const start = { startingLocation: place, startingCoordinateX: longitude, startingCoordinateY: latitude }
    await advance({ [stage.value.waiting]: imageList, ...(index.value === 0 && start) })
    return done()
  }

  async function afterCommit(): Promise<unknown> {
    await settle()
    tellDayChanged()
    const current = plan()
    if (index.value === 0) {
      const told = '设备已启用，已开展远程监控，注意保护个人隐私，离开工作场所后请取下设备！'
      void speakToTeam(current, told)
      if (same(current.workCharacter, '03')) void startRecordings(current)
    }
    if (index.value < 2) return reload()
    await freeDevices()
    return page.closeAfter(1500)
  }

  async function freeDevices(): Promise<void> {
    void speakToTeam(plan(), '请妥善保管并充电')
    await autoUnBindDevice(plan())
    void stopRecordings(plan())
  }

  /** Opens the stage that is due; one behind it can stay open. */
  async function reload(stays = false) {
    const looksBack = stays && isDone.value
    await day.load()
    openStage(Math.min(looksBack ? index.value : 2, day.done.value) as StageIndex)
  }

  function showAnew() {
    tellDayChanged()
    return reload()
  }

  /** After a refusal the day may stand elsewhere than the page thinks; the photos stay. */
  const followServer = ({ why }: Failure) => (why === 'refused' ? showAnew() : undefined)

  const checksOf = (sending: Sending): Check[] => [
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
    mask: sending.upload ? '上传中...' : '提交中...',
    send: () => (sending.offline ? keep() : send(sending)),
    then: async () => {
      await forget()
      if (sending.offline) {
        toast('离线保存成功')
        emit('refreshHomeDailyPlans')
        return page.closeAfter(2000)
      }
      const isMove = !isDone.value && !sending.upload && day.isDirector.value
      return isMove ? afterCommit() : showAnew()
    },
    refused: failure =>
      failure.message.includes(boundElsewhere) ? onBoundElsewhere() : followServer(failure),
  }))

  const isLastOpen = () => index.value === 2 && !isDone.value
  const finishAhead = useAction((ending: ReturnType<typeof endingAhead>) => ({
    checks: () => (isLastOpen() ? [foreignPlace(site())] : []),
    question: () => ending.question,
    send: async () => {
      if (isLastOpen()) {
        const sent = await send({})
        if (!sent.success) return sent
        await forget()
        await settle()
        tellDayChanged()
      }
      return ending.send()
    },
    done: '操作成功',
    then: async () => {
      tellDayChanged()
      await freeDevices()
      await page.closeAfter(2000)
    },
    refused: followServer,
  }))

  /** Ends the whole plan before its last day; an open last stage is submitted first. */
  async function completeAhead(): Promise<void> {
    const whole = await busy('加载中...', () => getPlanState(plan().parentId ?? plan().id))
    if (!whole.success) return
    if (whole.data.state === 'COMPLETED') {
      toast('作业计划已完工')
      return showAnew()
    }
    const notStarted = plan().state === 'NOT_STARTED'
    if (notStarted && whole.data.state !== 'WORKING')
      return toast('当日作业未开工,作业计划要执行中才能提前完工')
    await finishAhead(endingAhead(plan()))
  }

  const revert = useAction(() => ({
    checks: () => [{ when: plan().period !== dealZqTime(formatDate(today())), toast: '当天作业才能撤回' }],
    question: () => ({ title: '提示', content: '是否撤回作业阶段的提交？' }),
    send: () => planAction('/state/_revert', plan().id, { planId: plan().id, reason: '' }),
    refused: followServer,
    then: showAnew,
  }))

  const suspend = useAction(() => ({
    question: () => ({ title: '提示', content: '是否暂停作业？暂停后可在首页今日作业或待办中恢复。' }),
    send: () => resumeOrSuspend('suspend', plan().id),
    refused: followServer,
    then: () => page.closeAfter(1500),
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
    unsent,
    submit,
    completeAhead,
    revert,
    suspend,
  }
}
export type Stages = ReturnType<typeof useStages>

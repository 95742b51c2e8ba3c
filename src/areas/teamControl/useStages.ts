import { computed, ref, watch } from 'vue'
import { autoUnBindDevice, speakToTeam, startRecordings, stopRecordings } from '@/areas/devices/team'
import { addPlanAction, planAction, resumeOrSuspend, type PlanAction } from '@/common/businessServiceZQ/plans'
import { getPlanState } from '@/common/businessServiceZQ/queries'
import { same } from '@/common/code'
import { emit } from '@/common/events'
import { post, withQuery } from '@/common/httpServiceZQ'
import { enqueue } from '@/common/locationSaveHelper/queue'
import type { MediaItem } from '@/common/media'
import { dealZqTime, formatDate, getFormatTimeWithDate } from '@/common/public/dates'
import { done, failed, type Result } from '@/common/result'
import { groupOf, idsByList, stages, type StageIndex } from '@/common/stages'
import { change, read } from '@/common/storage'
import { useAppStore } from '@/common/store/appStore'
import { batchUpload } from '@/common/util/uploads'
import { useAction } from '@/composables/useAction'
import { today } from '@/platform/clock'
import type { PageHandle } from '@/platform/pages'
import { ask, toast } from '@/platform/ui'
import { lastDone, stageChecks, type Site } from './flow'
import type { Day } from './useDay'

const time = () => getFormatTimeWithDate(today())
const boundElsewhere = '当前现场视频终端已被其他现场绑定'

/** Lists on other pages that show the day. */
function tellOthers(): void {
  emit('refreshHomeDailyPlans')
  emit('updateQueryDailyData')
  emit('inspectUpLoad')
}

interface Sending {
  offline?: boolean
  /** Photos only; the stage stays where it is. */
  upload?: boolean
}

/** The photos of the open stage, and the ways to send them. */
export function useStages(page: PageHandle, day: Day, site: () => Site, onBoundElsewhere: () => void) {
  const index = ref<StageIndex>(0)
  const items = ref<MediaItem[]>([])
  const plan = () => day.state.day!
  const stage = computed(() => stages[index.value])
  const isDone = computed(() => index.value < day.done.value)
  const draftKey = () => `${plan().id}-${index.value}`

  /** What was not submitted comes back, also after the app was closed. */
  function openStage(wanted: StageIndex) {
    index.value = wanted
    const stored = day.itemsOf(wanted).map(item => ({ ...item, unEdit: isDone.value }))
    const ids = new Set(stored.map(item => item.fileId).filter(Boolean))
    const drafts = read('stageDrafts')[draftKey()] ?? []
    items.value = [...stored, ...drafts.filter(item => !item.fileId || !ids.has(item.fileId))]
  }
  watch(items, list => {
    const stored = new Set(day.itemsOf(index.value).flatMap(item => [item.fileId, item.filePath]))
    const fresh = list.filter(item => !stored.has(item.fileId ?? item.filePath))
    void change('stageDrafts', old => ({ ...old, [draftKey()]: fresh }))
  })
  const forget = () =>
    change('stageDrafts', old =>
      Object.fromEntries(Object.entries(old).filter(([key]) => key !== draftKey())),
    )

  const own = () => items.value.filter(item => same(item.personId, day.me))

  async function upload(): Promise<Result> {
    for (const item of own()) {
      item.uploadType = groupOf(stage.value, item.picture_group).kind
      item.address ||= site().location
    }
    return batchUpload(own())
  }

  async function send({ upload: photosOnly }: Sending): Promise<Result<unknown>> {
    const uploaded = await upload()
    if (!uploaded.success) return uploaded
    const { id } = plan()
    const asDirector = day.isDirector.value
    const lists = idsByList(stage.value, own(), !asDirector)
    if (isDone.value) return addPlanAction(id, lists, asDirector)
    const { longitude, latitude, location, startPositionType } = site()
    const asMember = photosOnly || !asDirector
    const suffix: PlanAction = asMember ? stage.value.member : stage.value.director
    return planAction(suffix, id, {
      planId: id,
      location,
      coordinate: longitude === undefined ? '' : `${longitude},${latitude}`,
      ...lists,
      time: time(),
      isOffline: '0',
      ...(asMember && { personId: day.me, personType: asDirector ? 0 : 1 }),
      ...(!asMember && index.value === 0 && { startPositionType }),
    })
  }

  async function keep(): Promise<Result> {
    const { id, directorId, riskLevel, content, location, beginTime, endTime, directorName } = plan()
    const { longitude, latitude, location: place } = site()
    const imageList = own()
    try {
      await enqueue('stage', {
        id,
        planId: id,
        location: place,
        coordinate: longitude === undefined ? '' : `${longitude},${latitude}`,
        tabCurrentIndex: index.value,
        directorId,
        info: { riskLevel, content, location, beginTime, endTime, directorName },
        imageList,
      })
    } catch {
      toast('手机存储空间不足，未能保存')
      return failed('unsent', '')
    }
    const { state, waiting, time: moment } = stage.value
    await change('lineOff_Plans', old =>
      old.map(each => (each.id === id ? { ...each, state, [waiting]: imageList, [moment]: time() } : each)),
    )
    return done()
  }

  async function afterCommit(): Promise<unknown> {
    tellOthers()
    const current = plan()
    if (index.value === 0) {
      const told = '设备已启用，已开展远程监控，注意保护个人隐私，离开工作场所后请取下设备！'
      void speakToTeam(current, told)
      if (same(current.workCharacter, '03')) void startRecordings(current)
    }
    if (index.value < 2) return reload()
    void speakToTeam(current, '请妥善保管并充电')
    await autoUnBindDevice(current)
    void stopRecordings(current)
    return page.closeAfter(1500)
  }

  async function reload() {
    await day.load()
    openStage(Math.min(day.done.value, 2) as StageIndex)
  }

  const submit = useAction((sending: Sending) => ({
    checks: () => [
      { when: day.state.phase !== 'ready', toast: '数据未加载完成，请稍后再试' },
      ...stageChecks({
        plan: plan(),
        index: index.value,
        items: items.value,
        site: site(),
        offline: !!sending.offline,
        upload: !!sending.upload,
      }),
      { when: isDone.value && own().every(item => item.fileId), toast: '请选择图片再增补' },
    ],
    mask: sending.upload ? '上传中...' : '提交中...',
    send: () => (sending.offline ? keep() : send(sending)),
    then: async () => {
      await forget()
      if (sending.offline) {
        toast('离线保存成功')
        emit('refreshHomeDailyPlans')
        return page.closeAfter(2000)
      }
      if (isDone.value || sending.upload || !day.isDirector.value) {
        tellOthers()
        return reload()
      }
      return afterCommit()
    },
    refused: ({ message }) => {
      if (message.includes(boundElsewhere)) onBoundElsewhere()
    },
  }))

  const finishAhead = useAction((moment: string) => ({
    send: () =>
      post(withQuery('/quv-pla/plans/planId/ahead/state/_complete', { planId: plan().id, _method: 'put' }), {
        time: moment,
      }),
    done: '操作成功',
    then: async () => {
      tellOthers()
      void speakToTeam(plan(), '请妥善保管并充电')
      await autoUnBindDevice(plan())
      void stopRecordings(plan())
      await page.closeAfter(2000)
    },
  }))

  /** Ends the whole plan before its last day; an open last stage is submitted first. */
  async function completeAhead(): Promise<void> {
    const whole = await getPlanState(plan().parentId ?? plan().id)
    if (!whole.success) return
    const notStarted = plan().state === 'NOT_STARTED'
    if (notStarted && whole.data.state !== 'WORKING')
      return toast('当日作业未开工,作业计划要执行中才能提前完工')
    const moment = lastDone(plan(), time())
    const content = `作业已执行至${moment.slice(0, 10)},是否确定提前完工`
    if (!(await ask({ title: '提示', content, confirmText: '提前完工' }))) return
    if (index.value === 2 && !isDone.value) {
      const sent = await send({})
      if (!sent.success) return
      await forget()
    }
    await finishAhead(moment)
  }

  const revert = useAction(() => ({
    checks: () => [{ when: plan().period !== dealZqTime(formatDate(today())), toast: '当天作业才能撤回' }],
    question: () => ({ title: '提示', content: '是否撤回作业阶段的提交？' }),
    send: () => planAction('/state/_revert', plan().id, { planId: plan().id, reason: '' }),
    then: () => {
      tellOthers()
      return reload()
    },
  }))

  const suspend = useAction(() => ({
    question: () => ({ title: '提示', content: '是否暂停作业？暂停后可在首页今日作业或待办中恢复。' }),
    send: () => resumeOrSuspend('suspend', plan().id),
    then: () => {
      tellOthers()
      useAppStore().refreshHomeCount = true
      return page.closeAfter(1500)
    },
  }))

  return { index, items, stage, isDone, openStage, reload, submit, completeAhead, revert, suspend }
}
export type Stages = ReturnType<typeof useStages>

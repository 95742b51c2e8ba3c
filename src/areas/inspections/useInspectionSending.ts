import { foreignPlace, outdatedPlace, soughtPlace, unknownPlace, type Site } from '@/areas/site/site'
import { emit } from '@/common/events'
import { post } from '@/common/httpServiceZQ'
import {
  enqueue,
  isFiled,
  prepareInspection,
  verdictOn,
  type QueuedInspection,
} from '@/common/locationSaveHelper/queue'
import { getFormatTimeWithDate } from '@/common/public/dates'
import { done, failed, type Failure, type Result } from '@/common/result'
import { change } from '@/common/storage'
import { useAppStore } from '@/common/store/appStore'
import { foundProblem, useAction, type Check } from '@/composables/useAction'
import { now, today } from '@/platform/clock'
import { onBack, type PageHandle } from '@/platform/pages'
import { ask, busy, toast } from '@/platform/ui'
import { remoteSource } from './kinds'
import { loadPlan } from './plan'
import { isBegun, recordOf, violationsOf, writtenText, type InspectionForm } from './record'
import type { Inspecting } from './useInspection'

function inspectionChecks(form: InspectionForm, site: Site, offline: boolean, who: string): Check[] {
  const hasPhoto = form.imageList.length || violationsOf(form).some(each => each.imageList.length)
  return [
    soughtPlace(site),
    ...(offline ? [] : [unknownPlace(site)]),
    foreignPlace(site),
    { when: !form.inspectors.length, toast: `请选择${who}`, field: who },
    { when: !hasPhoto, toast: '请上传现场采集图片', field: '现场采集' },
    { when: !form.type, toast: '请选择检查类型', field: '检查类型' },
    { when: !form.coverGroupId || !form.coverGroupName, toast: '请选择被检单位', field: '被检单位' },
    { when: form.torture && !form.torturers.length, toast: '请选择现场考问人员' },
    { when: form.showsLevel && !form.inspectionLevel, toast: '请选择检查等级' },
  ]
}

const noRoom = '手机存储空间不足，未能保存'

/** Checks an inspection, then sends it or keeps it for later. */
export function useInspectionSending(
  page: PageHandle,
  inspecting: Inspecting,
  site: () => Site,
  passesDistance: (planId: string, site: Site) => Promise<boolean> | undefined,
) {
  const { form, offline } = inspecting

  /** Written on since it went out. */
  const isEdited = () => !!form.asked && form.asked.text !== writtenText(form)

  const entry = (): QueuedInspection => {
    const { riskLevel, beginTime, endTime, directorName } = form.plan
    const { longitude, location } = site()
    return {
      ...recordOf(form, site(), getFormatTimeWithDate(today())),
      system: site().system,
      asked: form.asked?.at,
      edited: isEdited(),
      // Photos are stamped with the place of sign-in.
      imageList: form.imageList.map(item =>
        Object.assign(item, { address: longitude === undefined ? item.address || location : location }),
      ),
      problems: form.problems,
      violations: violationsOf(form),
      sourceIndex: form.id ? 0 : 1,
      inspectionDataId: form.id,
      info: {
        riskLevel,
        beginTime,
        endTime,
        directorName,
        content: form.content,
        location: form.location,
      },
    }
  }

  const finishes = async () =>
    !inspecting.unfinished.value ||
    ask({ content: '有一条违章未填完，提交后不再保留，是否提交？', confirmText: '提交' })

  /** Work that has not begun, or is over, can't be inspected. */
  async function planAllows(): Promise<boolean> {
    const isOpen = () => !form.plan.state || ['WORKING', 'FINISHED'].includes(form.plan.state)
    // The work may have begun since the page was opened.
    if (!isOpen() && !offline.value) await busy('提交中...', () => loadPlan(form))
    if (isOpen()) return true
    if (form.plan.state !== 'NOT_STARTED') {
      toast('当前关联的日作业状态必须是已开工或已作业状态')
      return false
    }
    const content = '该作业未开工，禁止提交'
    if (await ask({ title: '温馨提示', content, confirmText: '本地保存' })) await keepDraft()
    return false
  }
  const keepDraft = () =>
    inspecting.save().then(
      () => toast('本地保存成功'),
      () => toast(noRoom),
    )

  /** Only a visit to planned work has a place where it belongs. */
  const isNear = () =>
    offline.value ||
    !form.planId ||
    form.dataSource === remoteSource ||
    site().longitude === undefined ||
    passesDistance(form.planId, site())

  async function placeHolds(): Promise<boolean> {
    const question = outdatedPlace(site())
    return !question || ask(question)
  }

  const told = (failure: Failure) => {
    toast(failure.message, { duration: 3000 })
    return failure
  }
  async function send(): Promise<Result<{ message?: string } | undefined>> {
    const record = entry()
    if (form.asked) {
      const filed = await isFiled('inspection', record)
      if (!filed.success) return told(filed)
      if (filed.data) return done(undefined)
    }
    const request = await prepareInspection(record)
    if (!request.success) return told(request)
    const { path, body } = request.data
    const text = writtenText(form)
    const noteAsked = (isOpen = true) => {
      form.asked = isOpen ? { text, at: now() } : undefined
      return inspecting.save().catch(() => undefined)
    }
    await noteAsked()
    const reply = await post<{ message?: string }>(path, { ...body, submissionControl: true, isOffline: '0' })
    if (reply.success) return reply
    // The network sends some requests again by itself, and the second one is refused.
    const filed = reply.why === 'refused' ? await isFiled('inspection', record) : undefined
    if (filed?.success && filed.data) return done(undefined)
    await noteAsked(verdictOn(reply) !== 'refused')
    return reply
  }

  async function keep(): Promise<Result<undefined>> {
    try {
      await enqueue('inspection', entry())
    } catch {
      return told(failed('unsent', noRoom))
    }
    await change('lineOff_Dutys', old => old.filter(duty => duty.id !== form.id)).catch(() => undefined)
    return done()
  }

  const submit = useAction((later: boolean) => ({
    send: () => (later ? keep() : send()),
    then: async reply => {
      await inspecting.forget()
      // An earlier attempt had arrived without an answer.
      if (!later && isEdited())
        await ask({ content: '该检查此前已提交成功，之后修改的内容没有提交', showCancel: false })
      toast(later ? '离线保存成功' : reply?.message || '提交成功')
      if (form.id && !later) emit('inspectUpLoad')
      emit('refreshHomeOnDutys')
      const store = useAppStore()
      if (store.isMajorControl) Object.assign(store, { majorControlChange: true, isMajorControl: false })
      await page.closeAfter(later ? 2000 : 3000)
    },
    // Somebody else may have carried out the assignment.
    refused({ why }) {
      if (why !== 'refused' || !form.id) return
      emit('inspectUpLoad')
      emit('refreshHomeOnDutys')
    },
  }))

  let asking = false
  async function start(later = false) {
    if (asking || submit.running.value) return
    asking = true
    try {
      const who = inspecting.role.value.inspectors
      if (foundProblem(inspectionChecks(form, site(), later || offline.value, who))) return
      if ((await finishes()) && (await planAllows()) && (await placeHolds()) && (await isNear()))
        await submit(later || offline.value)
    } finally {
      asking = false
    }
  }
  // Who goes back knows that nothing is lost.
  onBack(() => {
    if (isBegun(form) && !submit.running.value) void keepDraft()
    return true
  })
  /** The app ended, or the page was left, before the answer came. */
  async function hasArrived(): Promise<boolean> {
    if (!inspecting.isSent || offline.value) return false
    const filed = await busy('加载中', () => isFiled('inspection', entry()))
    return filed.success && filed.data
  }
  return { start, keepDraft, hasArrived, running: submit.running }
}

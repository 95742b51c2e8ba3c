import { codeText, same, type CodeLike } from '@/common/code'
import { emit } from '@/common/events'
import { post, withQuery } from '@/common/httpServiceZQ'
import { getNetStateIsOffline_sync } from '@/common/locationSaveHelper/network'
import { beforeStage, daysUnderWay, keptDays } from '@/common/businessServiceZQ/queuedDay'
import { reached } from '@/common/operation'
import { formatDate, getFormatTimeWithDate } from '@/common/public/dates'
import type { DailyPlan, Plan } from '@/common/records'
import { done, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { wrongDay } from '@/common/serverDay'
import { stagesDone } from '@/common/stages'
import { change, write } from '@/common/storage'
import { today } from '@/platform/clock'
import type { PageHandle } from '@/platform/pages'
import { busy, toast } from '@/platform/ui'
import { getPlanInfo, getPlans } from './queries'

/** The id of the work plan that a day belongs to; a work plan has its own. */
export const wholeIdOf = ({ id, parentId, periodType }: Plan): string =>
  (periodType !== 'WHOLE' && parentId) || id

type PlanAction =
  | `/state/${'_start' | '_finish' | '_complete' | '_revert'}`
  | `/workers/${'_start' | '_finish' | '_complete'}`
export const pathOf = (action: PlanAction, planId: string): string =>
  withQuery(`/quv-pla/plans/planId${action}`, { planId, _method: 'put' })

/** Photos that come after the start stage was reported. */
export function addPlanAction(planId: string, lists: object, asDirector: boolean): Promise<Result<unknown>> {
  const path = `/quv-pla/plan/planId/${asDirector ? '' : 'worker/'}upload/planFileId`
  return post(withQuery(path, { planId }), { ...lists })
}

export const uploadTicketAttachmentId = (planId: string, fileIds: string[]): Promise<Result<unknown>> =>
  post(
    withQuery('/quv-pla/plan/planId/upload/ticketAttachmentId', {
      ticketAttachmentId: fileIds.join(),
      planId,
    }),
  )

/** Every list that shows a day hears that it has moved on. */
export function tellDayChanged(): void {
  emit('refreshHomeDailyPlans')
  emit('updateQueryDailyData')
  emit('inspectUpLoad')
}

/** A step of a plan or a day: it is done when one of these states is reached. */
export const moving = (planId: string, ...states: DailyPlan['state'][]) =>
  reached(
    () => getPlanInfo(planId),
    plan => states.includes(plan.state),
  )

// Actions on a day.

/** The phone keeps what became of the day, whatever the network does next. */
const moved =
  (planId: string, move: (day: DailyPlan) => DailyPlan, next?: () => unknown) =>
  async (): Promise<unknown> => {
    // A full phone hears of it from the server.
    await change('lineOff_Plans', old =>
      old.map(day => (day.id === planId ? { ...move(day), movedHere: true } : day)),
    ).catch(() => undefined)
    tellDayChanged()
    return next?.()
  }

const pausing = (action: 'suspend' | 'resumeSuspend', planId: string) => ({
  mask: '加载中',
  send: () => post(withQuery(`/quv-pla/plans/state/${action}`, { planId }), { planId }),
})
export const suspending = (planId: string, next?: () => unknown) => ({
  ...pausing('suspend', planId),
  ...moving(planId, 'SUSPEND'),
  done: '作业暂停成功',
  then: moved(planId, day => ({ ...day, state: 'SUSPEND' }), next),
})
export const resuming = (planId: string, next?: () => unknown) => ({
  ...pausing('resumeSuspend', planId),
  ...moving(planId, 'WORKING', 'FINISHED'),
  done: '作业恢复成功',
  then: moved(planId, day => ({ ...day, state: stagesDone(day) > 1 ? 'FINISHED' : 'WORKING' }), next),
})
/** Takes its end back: work goes on. Where another phone has done so, one more would take back the start. */
export const reverting = (planId: string, next?: () => unknown) => ({
  async send(): Promise<Result<unknown>> {
    const day = await getPlanInfo(planId)
    if (!day.success || day.data.state === 'WORKING') return day
    return post(pathOf('/state/_revert', planId), { planId, reason: '' })
  },
  ...moving(planId, 'WORKING'),
  done: '撤回成功',
  then: moved(planId, day => beforeStage(day, 1), next),
})

/** An action that ends a plan before its last day, at the end of the last day that was worked. */
export function endingAhead(day: DailyPlan) {
  const lastDone = day.state === 'NOT_STARTED' && codeText(day.newestCompleteTime as CodeLike)
  const time = lastDone || getFormatTimeWithDate(today())
  return {
    question: () => ({
      title: '提示',
      content: `作业已执行至${time.slice(0, 10)},是否确定提前完工`,
      confirmText: '提前完工',
    }),
    send() {
      const path = withQuery('/quv-pla/plans/planId/ahead/state/_complete', {
        planId: day.id,
        _method: 'put',
      })
      return post(path, { time })
    },
    ...moving(wholeIdOf(day), 'COMPLETED'),
    done: '操作成功',
  }
}

const workFlow = 'pages/quorlin/daily/workFlow_zq'

async function handOver(dailyPlans: DailyPlan[]): Promise<{ selectDate: string }> {
  await write('workFlowData', { dailyPlans })
  return { selectDate: formatDate(today()) }
}

/** Opens team control for one day of a plan; resolves when that page closes. Who only looks needs no full team. */
export async function dealDailyFlow(page: PageHandle, plan: DailyPlan, looks = false): Promise<void> {
  if (!looks && !plan.dataIntegrity) return toast('缺少班组成员，不符合开工条件')
  await page.open(workFlow, await handOver([plan]))
}

export async function dealDailyFlowPkd(page: PageHandle, plan: DailyPlan): Promise<void> {
  if (plan.state === 'COMPLETED') return toast('收工阶段不能上传票卡单图片')
  await page.open('pages/quorlin/daily/workFlow_pkd', await handOver([plan]))
}

const keptPlans = () => keptDays().filter(plan => plan.period === formatDate(today(), 'yyyyMMdd'))

/** Why team control can't be opened for a day that is to be worked on. */
export function whyNotControlled({ state, dataIntegrity }: DailyPlan): string {
  if (state === 'SUSPEND') return '当日作业暂停中，请到首页今日作业或待办中恢复暂停才能操作'
  return dataIntegrity === false ? '缺少班组成员，不符合开工条件' : ''
}

const closed: DailyPlan['state'][] = ['COMPLETED', 'REVOKED', 'PAUSED']

/** What a repair's caller means: its own day, also where it still runs since yesterday, or none. */
function ofRepair(open: DailyPlan[], caller: string): DailyPlan[] {
  const running = daysUnderWay()
  const begun = (day: DailyPlan) => running.filter(each => same(wholeIdOf(each), wholeIdOf(day)))
  // Most repairs are over before their next day comes. A start may still be on its way.
  const later = open.filter(
    day =>
      same(day.workCharacter, '05') &&
      day.state === 'NOT_STARTED' &&
      (day.parentState === 'WORKING' || begun(day).length),
  )
  const before = caller === '低压抢修' ? later.flatMap(begun) : []
  return before.length ? before : open.filter(day => !later.includes(day))
}

/** Opens team control for the person's open plans of today. True when there is none. */
export async function teamControl(page: PageHandle, caller?: '低压抢修' | '创建计划'): Promise<boolean> {
  const offline = getNetStateIsOffline_sync()
  const reply = offline ? done(keptPlans()) : await busy('加载中', () => getPlans(1))
  if (!reply.success) return false
  const all = reply.data.filter(plan => !closed.includes(plan.state) && plan.dataSource !== 'NEWKRD')
  const open = caller ? ofRepair(all, caller) : all
  const [first] = open
  if (!first) {
    const none = caller ? '今日创建作业失败' : '今日无待办日作业'
    if (caller !== '低压抢修') toast((!offline && wrongDay.value) || none)
    return true
  }
  const why = whyNotControlled(first)
  if (why) toast(why)
  else {
    const query = await handOver(open)
    if (caller === '创建计划') page.replace(workFlow, query)
    else void page.open(workFlow, query)
  }
  return false
}

const captions: Record<string, string> = {
  NOT_STARTED: '开工',
  WORKING: '继续作业',
  FINISHED: '继续作业',
  SUSPEND: '恢复暂停',
}
export const getBtnTitle = (state: CodeLike, dataSource: CodeLike): string =>
  (!same(dataSource, 'NEWKRD') && captions[codeText(state)]) || '查看'

/** Who is neither the director nor a member only looks. */
export const getNewBtnTitle = (state: CodeLike, personIds: CodeLike[], dataSource: CodeLike): string =>
  personIds.some(id => same(id, personInfo()?.id)) ? getBtnTitle(state, dataSource) : '查看'

const operationTexts: Record<string, string> = {
  PlanCameraRemove: '解绑摄像头(自己)',
  PlanCameraRemove1: '解绑摄像头(他人)',
  PlanCamerasAdd: '添加摄像头',
  PlanCamerasUpdate: '更新摄像头',
  PlanInspectionArrange: '安排检查计划',
  PlanInspectorsUpdate: '更新检查人员',
  PlanWorkersUpdate: '更新作业人员',
  PlanCreate: '编制作业计划',
  PlanUpdate: '更新作业计划',
  PlanRevert: '回到上一个环节',
  PlanPause: '间断/恢复作业计划',
  PlanResume: '恢复作业计划',
  PlanRevoke: '取消作业计划',
  PlanStart: '开工',
  PlanFinish: '已作业',
  PlanSuspend: '暂停',
  PlanSuspendResume: '暂停恢复',
  PlanComplete: '收工',
  PlanCompleteWhole: '提前收工',
  PlanAheadComplete: '提前完工',
}
export const getDailyOperateText = (name: string): string | undefined => operationTexts[name]

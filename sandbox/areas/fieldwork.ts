/*
 * Answers for work plans and their single days, and moves a day from not started to completed.
 * Requests find their plan or day by the planId in the query, and most of those that change
 * something go through dayOf, which turns whole plans away. Checks on person, state and files come
 * before the assignment, so a refused request changes nothing. Assignments go straight into the
 * world's objects, which later reads and other areas see at once. Starting or completing a day can
 * also move the state of the plan it belongs to.
 */
import { addDays, dealZqTime, formatDate, parseDate } from '../../src/common/public/dates'
import { stages, type StageIndex } from '../../src/common/stages'
import { refuse, route, type Call, type Json } from '../server/routes'
import { strict } from '../server/strict'
import {
  dateOf,
  daysOf,
  fieldworkOf,
  wholeOf,
  withoutWorkers,
  type Day,
  type WholePlan,
} from '../world/fieldwork'
import { boundElsewhere } from '../world/terminals'
import { timeOf } from '../world/workflow'
import { checkFiles, idsIn } from './files'

export function planOf({ world, query }: Call) {
  const { plans, days } = fieldworkOf(world)
  const id = query.planId
  return [...days, ...plans].find(plan => plan.id === id) ?? refuse(404, '作业计划不存在')
}

/**
 * Whole plans are found by planOf too, but have no stages of their own here, so they end in a 400.
 */
function dayOf(call: Call): Day {
  const day = planOf(call)
  return day.periodType === 'DAILY' ? (day as Day) : refuse(400, '不是日作业')
}

/**
 * The director counts as being on the plan even when missing from its workers.
 */
export const isOn = (plan: WholePlan | Day, personId: string | undefined) =>
  plan.directorId === personId || plan.workers.some(worker => worker.personId === personId)

/** Whether a date is among the days that are asked for. */
export function isWithin(date: string, { query, now }: Call): boolean {
  const first = query.date || formatDate(new Date(now))
  // Both ends are included, hence the minus one: 3 days from 2026-12-22 end on 2026-12-24. Without
  // parameters the span is today alone. Comparing text works because the dates put the year first
  // and pad with zeros.
  const last = formatDate(addDays(parseDate(first), Number(query.days ?? 1) - 1))
  return first <= date && date <= last
}

const daysFor = ({ world }: Call, personId: unknown, fits: (day: Day) => boolean) => {
  const { days, plans } = fieldworkOf(world)
  // Returns new objects, so the added fields do not end up in the stored days. parentState stays
  // undefined when the parent is not found.
  return days
    .filter(day => isOn(day, String(personId)) && fits(day))
    .map(day => ({
      ...withoutWorkers(day),
      parentState: plans.find(plan => plan.id === day.parentId)?.state,
      dayRiskLevel: day.dailyRisk,
    }))
}
route('GET', '/quv-pla/persons/personId/plans', call =>
  daysFor(call, call.query.personId, day => isWithin(dateOf(day), call)),
)
// idsIn accepts a single date as well as a list and drops whatever is not text.
route('POST', '/quv-pla/persons/plans', call =>
  daysFor(call, call.body.personId, day => idsIn(call.body.dateList).includes(dateOf(day))),
)
route('GET', '/quv-pla/plans/planId', call => {
  const plan = planOf(call)
  // Times sort as text and the last is the newest. Days without one give '', which sorts first, so
  // the result is '' when no day is completed.
  const newestCompleteTime = daysOf(call.world, wholeOf(call.world, plan.id))
    .map(day => String(day.completeTime ?? ''))
    .sort()
    .at(-1)
  return { ...withoutWorkers(plan), newestCompleteTime }
})
route('GET', '/quv-pla/plans/planId/workers', call => planOf(call).workers)
route('GET', '/quv-pla/plans/planId/extend', call => ({ startPositionType: planOf(call).locatedBy }))
const listsOf = (index: StageIndex) =>
  stages[index].groups.flatMap(group => [group.list, ...(group.memberList ? [group.memberList] : [])])

/**
 * Only the lists of this stage that the body really contains are taken. One left out keeps its
 * stored photos, an empty one replaces them, and no other field of the body can slip into the day.
 */
const filesIn = (body: Json, index: StageIndex): Json =>
  Object.fromEntries(listsOf(index).flatMap(list => (list in body ? [[list, body[list]]] : [])))

/** Whether no later day of its plan is still to be carried out. */
const isLastDay = ({ world }: Call, day: Day) =>
  !daysOf(world, wholeOf(world, day.id)).some(
    ({ period, state }) => !['COMPLETED', 'REVOKED'].includes(state) && period > day.period,
  )

/**
 * The entry at a stage's index is the state a day must have to enter it: index 1 needs WORKING.
 * Suspended and revoked days appear nowhere here, so all three stages refuse them.
 */
const order = ['NOT_STARTED', 'WORKING', 'FINISHED', 'COMPLETED']
const stateNames: Record<string, string> = {
  NOT_STARTED: '未开工',
  WORKING: '已开工',
  FINISHED: '已作业',
  COMPLETED: '已收工',
  SUSPEND: '已暂停',
}

// Registers two routes per stage: the director's, which moves the state, and the members', which
// only adds photos.
stages.forEach((stage, at) => {
  const index = at as StageIndex
  route('POST', `/quv-pla/plans/planId${stage.director}`, call => {
    const day = dayOf(call)
    const { body } = call
    if (day.directorId !== call.person.id) refuse(403, '只有负责人可以提交')
    if (day.state !== order[index])
      refuse(400, `当前作业${stateNames[day.state] ?? day.state}，不能${stage.title}`)
    // Terminals matter at the start alone; later stages go through even if one has been bound
    // elsewhere since.
    if (index === 0 && boundElsewhere(call.world, wholeOf(call.world, day.id)).length)
      refuse(400, '当前现场视频终端已被其他现场绑定，请调整绑定视频设备！')
    const files = filesIn(body, index)
    checkFiles(call, Object.values(files))
    // '112.1,28.2' gives longitude 112.1 and latitude 28.2. The values are used at the start only.
    const [longitude, latitude] = String(body.coordinate ?? '').split(',')
    // The client's time wins, since a stage may be sent long after it happened; a missing or empty
    // one falls back to the server's clock.
    Object.assign(day, files, { state: stage.state, [stage.time]: body.time || timeOf(call.now) })
    if (index === 0)
      Object.assign(day, {
        startingLocation: body.location,
        startingCoordinateX: longitude,
        startingCoordinateY: latitude,
        locatedBy: body.startPositionType ?? 'app',
      })
    const whole = wholeOf(call.world, day.id)
    // The first day to start also starts the whole plan. The next line needs the day's new state,
    // so both must follow the assignment. A completed day closes the plan when all later days are
    // completed or revoked; earlier days are not asked about.
    if (whole.state === 'NOT_STARTED') whole.state = 'WORKING'
    if (day.state === 'COMPLETED' && isLastDay(call, day)) whole.state = 'COMPLETED'
    return { success: true, message: '提交成功' }
  })
  route('POST', `/quv-pla/plans/planId${stage.member}`, call => {
    const day = dayOf(call)
    if (!isOn(day, call.person.id)) refuse(403, '您不是该作业的班组成员')
    const files = filesIn(call.body, index)
    checkFiles(call, Object.values(files))
    // Photos go to the sender's own worker entry. personType 0, or a director who is not among the
    // workers, leaves own falsy, and they go to the day.
    const own = call.body.personType !== 0 && day.workers.find(worker => worker.personId === call.person.id)
    Object.assign(own || day, files)
    return { success: true, message: '上传成功' }
  })
})

route('POST', '/quv-pla/plans/planId/state/_revert', call => {
  const day = dayOf(call)
  // Back in WORKING, the day can be finished again. With strict set, the || below yields true,
  // which Object.assign ignores, so finishTime stays; otherwise it is emptied.
  if (day.state !== 'FINISHED') refuse(400, '只有已完工的作业可以撤回')
  // A server may keep the time of the stage that was taken back.
  Object.assign(day, { state: 'WORKING' }, strict || { finishTime: '' })
  return { success: true, message: '撤回成功' }
})

// The empty prefix makes the route that writes to the day; 'worker/' asks for membership and
// writes to the sender's entry. Both take the lists of the first stage only.
for (const worker of ['', 'worker/'])
  route('POST', `/quv-pla/plan/planId/${worker}upload/planFileId`, call => {
    const day = dayOf(call)
    if (worker && !isOn(day, call.person.id)) refuse(403, '您不是该作业的班组成员')
    const files = filesIn(call.body, 0)
    checkFiles(call, Object.values(files))
    const own = worker && day.workers.find(each => each.personId === call.person.id)
    Object.assign(own || day, files)
    return { success: true, message: '增补成功' }
  })

/** Photos of the paper ticket. The director's come for the whole plan, and belong to its day of today. */
route('POST', '/quv-pla/plan/planId/upload/ticketAttachmentId', call => {
  const { world, query, now } = call
  const days = daysOf(world, wholeOf(world, query.planId))
  // Splitting an empty text gives one empty id, which the filter removes.
  const ids = (query.ticketAttachmentId ?? '').split(',').filter(Boolean)
  checkFiles(call, [ids])
  const period = dealZqTime(timeOf(now).slice(0, 10))
  // If no day falls on today, the last in the list takes the photos, so the plan must have at
  // least one day.
  Object.assign(days.find(day => day.period === period) ?? days.at(-1)!, { ticketAttachmentIds: ids })
  return { success: true, message: '提交成功' }
})
route('POST', '/quv-pla/plans/ticket/file/planId/_push', call => {
  const { ticketAttachmentIds, personId } = call.body
  checkFiles(call, [ticketAttachmentIds])
  const own = dayOf(call).workers.find(worker => worker.personId === personId)
  if (!own) refuse(403, '您不是该作业的班组成员')
  // Object.assign returns the worker, which is truthy, so the answer after && is what gets sent.
  return Object.assign(own, { ticketAttachmentIds }) && { success: true, message: '提交成功' }
})

route('POST', '/quv-pla/plans/state/suspend', call => {
  const day = dayOf(call)
  if (!['WORKING', 'FINISHED'].includes(day.state)) refuse(400, '当前作业不能暂停')
  // The state is remembered so that a finished day resumes as finished and does not have to be
  // finished again.
  Object.assign(day, { before: day.state, state: 'SUSPEND' })
  return { success: true, message: '作业暂停成功' }
})
route('POST', '/quv-pla/plans/state/resumeSuspend', call => {
  const day = dayOf(call)
  if (day.state !== 'SUSPEND') refuse(400, '当前作业未暂停')
  // A day that was suspended without a remembered state resumes as WORKING.
  day.state = (day.before as Day['state'] | undefined) ?? 'WORKING'
  return { success: true, message: '作业恢复成功' }
})

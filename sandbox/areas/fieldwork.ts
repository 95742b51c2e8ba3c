import { addDays, formatDate, parseDate } from '../../src/common/public/dates'
import { stages, type StageIndex } from '../../src/common/stages'
import { distance } from '../../src/common/util/geography'
import { refuse, route, type Call, type Json } from '../server/routes'
import { fieldworkOf, type Day, type Inspection, type SupervisionRecord } from '../world/fieldwork'
import { boundElsewhere, wholeOf } from '../world/terminals'
import { hasFile } from './files'

const timeOf = (now: number) => formatDate(new Date(now), 'yyyy-MM-dd HH:mm:ss')
const newId = (kind: string, list: unknown[]) => `${kind}${String(list.length + 1).padStart(30, '0')}`

const idsIn = (value: unknown): string[] =>
  Array.isArray(value) ? value.flatMap(idsIn) : typeof value === 'string' ? [value] : []

/** A record whose photos never arrived is refused. */
function checkFiles({ world }: Call, ...lists: unknown[]): void {
  const missing = idsIn(lists).find(fileId => !hasFile(world, fileId))
  if (missing) refuse(400, `附件不存在：${missing}`)
}

// --- plans and their days ------------------------------------------------------------------------------------------

/** The record without the members that the server gives as lists of their own. */
const plain = <T extends { workers: unknown }>({ workers: _, ...record }: T) => record

function planOf({ world, query }: Call) {
  const { plans, days } = fieldworkOf(world)
  const id = query.planId
  return [...days, ...plans].find(plan => plan.id === id) ?? refuse(404, '作业计划不存在')
}

function dayOf(call: Call): Day {
  const day = planOf(call)
  return day.periodType === 'DAILY' ? (day as Day) : refuse(400, '不是日作业')
}

const isOn = (day: Day, personId: string | undefined) =>
  day.directorId === personId || day.workers.some(worker => worker.personId === personId)

function isWithin(date: string, { query, now }: Call): boolean {
  const first = query.date || formatDate(new Date(now))
  const last = formatDate(addDays(parseDate(first), Number(query.days ?? 1) - 1))
  return first <= date && date <= last
}

const dateOf = ({ period }: Day) => `${period.slice(0, 4)}-${period.slice(4, 6)}-${period.slice(6)}`

route('GET', '/quv-pla/persons/personId/plans', call =>
  fieldworkOf(call.world)
    .days.filter(day => isOn(day, call.query.personId) && isWithin(dateOf(day), call))
    .map(plain),
)
route('POST', '/quv-pla/persons/plans', ({ world, body }) => {
  const { days, plans } = fieldworkOf(world)
  return days
    .filter(day => isOn(day, String(body.personId)) && idsIn(body.dateList).includes(dateOf(day)))
    .map(day => ({
      ...plain(day),
      parentState: plans.find(plan => plan.id === day.parentId)?.state,
      dayRiskLevel: day.dailyRisk,
    }))
})
route('GET', '/quv-pla/plans/planId', call => {
  const plan = planOf(call)
  const siblings = fieldworkOf(call.world).days.filter(day => day.parentId === (plan.parentId ?? plan.id))
  const newestCompleteTime = siblings
    .map(day => String(day.completeTime ?? ''))
    .sort()
    .at(-1)
  return { ...plain(plan), newestCompleteTime }
})
route('GET', '/quv-pla/plans/planId/workers', call => planOf(call).workers)
route('GET', '/quv-pla/plans/planId/extend', call => ({
  startPositionType: planOf(call).startPositionType ?? 'app',
}))
route('GET', '/quv-pla/extra/plans/planId', call => {
  const { plans, days } = fieldworkOf(call.world)
  const asked = planOf(call)
  const whole = plans.find(plan => plan.id === (asked.parentId ?? asked.id))!
  return {
    plan: plain(asked),
    dailyPlans: days.filter(day => day.parentId === whole.id).map(plain),
    workers: whole.workers,
    ticketNos: [],
    dailyRisks: days
      .filter(day => day.parentId === whole.id)
      .map(day => ({ effectiveTime: `${dateOf(day)} 00:00:00`, riskLevel: day.dailyRisk })),
  }
})

const listsOf = (index: StageIndex) =>
  stages[index].groups.flatMap(group => [group.list, ...(group.memberList ? [group.memberList] : [])])

const filesIn = (body: Json, index: StageIndex): Json =>
  Object.fromEntries(listsOf(index).flatMap(list => (list in body ? [[list, body[list]]] : [])))

/** Whether no later day of its plan is still to be carried out. */
const isLastDay = ({ world }: Call, day: Day) =>
  !fieldworkOf(world).days.some(
    ({ parentId, period, state }) =>
      parentId === day.parentId && !['COMPLETED', 'REVOKED'].includes(state) && period > day.period,
  )

const order = ['NOT_STARTED', 'WORKING', 'FINISHED', 'COMPLETED']
const stateNames: Record<string, string> = {
  NOT_STARTED: '未开工',
  WORKING: '作业中',
  FINISHED: '已完工',
  COMPLETED: '已收工',
  SUSPEND: '已暂停',
}

stages.forEach((stage, at) => {
  const index = at as StageIndex
  route('POST', `/quv-pla/plans/planId${stage.director}`, call => {
    const day = dayOf(call)
    const { body } = call
    if (day.directorId !== call.person.id) refuse(403, '只有负责人可以提交')
    if (day.state !== order[index])
      refuse(400, `当前作业${stateNames[day.state] ?? day.state}，不能${stage.title}`)
    if (index === 0 && boundElsewhere(call.world, wholeOf(call.world, day.id)).length)
      refuse(400, '当前现场视频终端已被其他现场绑定，请调整绑定视频设备！')
    const files = filesIn(body, index)
    checkFiles(call, Object.values(files))
    const [longitude, latitude] = String(body.coordinate ?? '').split(',')
    Object.assign(day, files, { state: stage.state, [stage.time]: body.time || timeOf(call.now) })
    if (index === 0)
      Object.assign(day, {
        startingLocation: body.location,
        startingCoordinateX: longitude,
        startingCoordinateY: latitude,
        startPositionType: body.startPositionType ?? 'app',
      })
    const whole = fieldworkOf(call.world).plans.find(plan => plan.id === day.parentId)
    if (whole?.state === 'NOT_STARTED') whole.state = 'WORKING'
    if (whole && day.state === 'COMPLETED' && isLastDay(call, day)) whole.state = 'COMPLETED'
    return { success: true, message: '提交成功' }
  })
  route('POST', `/quv-pla/plans/planId${stage.member}`, call => {
    const day = dayOf(call)
    if (!isOn(day, call.person.id)) refuse(403, '您不是该作业的班组成员')
    const files = filesIn(call.body, index)
    checkFiles(call, Object.values(files))
    Object.assign(day.workers.find(worker => worker.personId === call.person.id) ?? day, files)
    return { success: true, message: '上传成功' }
  })
})

route('POST', '/quv-pla/plans/planId/state/_revert', call => {
  const day = dayOf(call)
  if (day.state !== 'FINISHED') refuse(400, '只有已完工的作业可以撤回')
  return Object.assign(day, { state: 'WORKING', finishTime: '' }) && { success: true, message: '撤回成功' }
})

for (const worker of ['', 'worker/'])
  route('POST', `/quv-pla/plan/planId/${worker}upload/planFileId`, call => {
    const day = dayOf(call)
    const files = filesIn(call.body, 0)
    checkFiles(call, Object.values(files))
    const own = worker && day.workers.find(each => each.personId === call.person.id)
    Object.assign(own || day, files)
    return { success: true, message: '增补成功' }
  })

route('POST', '/quv-pla/plans/state/suspend', call => {
  const day = dayOf(call)
  if (!['WORKING', 'FINISHED'].includes(day.state)) refuse(400, '当前作业不能暂停')
  Object.assign(day, { before: day.state, state: 'SUSPEND' })
  return { success: true, message: '作业暂停成功' }
})
route('POST', '/quv-pla/plans/state/resumeSuspend', call => {
  const day = dayOf(call)
  if (day.state !== 'SUSPEND') refuse(400, '当前作业未暂停')
  day.state = (day.before as Day['state'] | undefined) ?? 'WORKING'
  return { success: true, message: '作业恢复成功' }
})

// --- inspections ---------------------------------------------------------------------------------------------------

const withPlan = (call: Call, inspection: Inspection) => {
  const day = fieldworkOf(call.world).days.find(each => each.id === inspection.planId)
  return { ...inspection, planView: day && plain(day) }
}

function inspectionOf({ world, query }: Call): Inspection {
  const found = fieldworkOf(world).inspections.find(each => each.id === query.inspectionId)
  return found ?? refuse(404, '检查计划不存在')
}

route('GET', '/quv-pla/persons/personId/inspections', call =>
  fieldworkOf(call.world)
    .inspections.filter(
      each =>
        (!call.query.state || each.state === call.query.state) &&
        each.inspectors.some(inspector => inspector.personId === call.query.personId) &&
        isWithin(each.date, call),
    )
    .map(each => withPlan(call, each)),
)
route('GET', '/quv-pla/inspections/inspectionId', call => withPlan(call, inspectionOf(call)))
route('GET', '/quv-pla/inspections/inspectionId/inspectors', call => {
  const { inspectors, planId, type = 'BY_SELF' } = inspectionOf(call)
  return inspectors.map(inspector => ({ ...inspector, planId, inspectionType: type }))
})
for (const list of ['violations', 'problems', 'torturers'])
  route('GET', `/quv-pla/inspections/inspectionId/${list}`, call => inspectionOf(call)[list] ?? [])
route(
  'GET',
  '/quv-pla/inspections/inspectionId/implicators',
  call => inspectionOf(call).sharedImplicators ?? [],
)

/** What both ways of filing an inspection write down. */
function filed(call: Call): Partial<Inspection> {
  const { body, world } = call
  const findings = [body.problems, body.violations].flat().filter(Boolean) as Json[]
  checkFiles(call, body.attachmentIds, ...findings.map(finding => finding.attachmentIds))
  const inspectors = (body.inspectors ?? [{ personId: call.person.id }]) as { personId: string }[]
  return {
    ...body,
    state: 'COMPLETED',
    completeTime: timeOf(call.now),
    date: String(body.date ?? body.signInTime ?? timeOf(call.now)).slice(0, 10),
    inspectors: inspectors.map(({ personId }) => ({
      personId,
      personName: world.people.find(person => person.id === personId)?.name ?? '',
    })),
  }
}

route('POST', '/quv-pla/inspections', call => {
  const { inspections } = fieldworkOf(call.world)
  inspections.push({ ...filed(call), id: newId('B3', inspections), planned: false } as Inspection)
  return { success: true, message: '提交成功' }
})
route('POST', '/quv-pla/inspections/inspectionId/_commit', call => {
  const inspection = inspectionOf(call)
  if (inspection.state === 'COMPLETED') refuse(400, '该检查计划已提交')
  Object.assign(inspection, filed(call), { id: inspection.id })
  return { success: true, message: '提交成功' }
})
route('GET', '/quv-pla/extra/getPlan/SignCoordinate', call => {
  const { appCoordinateX, appCoordinateY } = call.query
  const { startingCoordinateX, startingCoordinateY } = planOf(call)
  const signCoordinateX = startingCoordinateX || appCoordinateX
  const signCoordinateY = startingCoordinateY || appCoordinateY
  const apart = distance(
    Number(signCoordinateY),
    Number(signCoordinateX),
    Number(appCoordinateY),
    Number(appCoordinateX),
  )
  return {
    overFive: apart > 5000,
    distance: apart,
    appCoordinateX,
    appCoordinateY,
    signCoordinateX,
    signCoordinateY,
    signCoordinateSource: '负责人打卡位置',
  }
})

// --- leaders' supervision ------------------------------------------------------------------------------------------

const recordOf = ({ world, query }: Call): SupervisionRecord =>
  fieldworkOf(world).records.find(each => each.id === query.id) ?? refuse(404, '督导记录不存在')

route('GET', '/quv-pla/supervision/query/recordPage', ({ world, query, now }) => {
  const { records, supervisions } = fieldworkOf(world)
  const rows = records
    .map(record => ({
      planSupervisionRecordView: record,
      planSupervisionView: supervisions.find(plan => plan.id === record.supervisionId),
    }))
    .filter(({ planSupervisionRecordView: record, planSupervisionView: plan }) => {
      const date = String(plan?.supervisionDate ?? record.beginTime ?? '').slice(0, 10)
      return (
        (!query.state || record.state === Number(query.state)) &&
        (!query.beginTime || date >= query.beginTime) &&
        (!query.endTime || date <= query.endTime)
      )
    })
  const size = Number(query.size ?? 10)
  const from = (Number(query.page ?? 1) - 1) * size
  return {
    total: rows.length,
    items: rows.slice(from, from + size).map(row => {
      const { planSupervisionView: plan, planSupervisionRecordView: record } = row
      const end = plan ? addDays(parseDate(plan.supervisionDate), 2).getTime() : now
      return {
        ...row,
        planSupervisionView: plan && { ...plan, leaveTime: Math.max(0, end - now) },
        plaPersonLeaderCadreView: {
          id: plan?.leaderCadreId ?? record.leaderCardId,
          name: plan?.leaderName ?? record.name,
        },
      }
    }),
  }
})
route(
  'GET',
  '/quv-pla/supervisionCommand/detail/id',
  ({ world, query }) =>
    fieldworkOf(world).supervisions.find(plan => plan.id === query.id) ?? refuse(404, '督导计划不存在'),
)
route('GET', '/quv-pla/supervision/detail/supervisionRecord/id', recordOf)
route('GET', '/quv-pla/supervision/getViolation/id', call => recordOf(call).violationList ?? [])
route('GET', '/quv-pla/supervisionCommand/checkPlan/planId', ({ world, query }) => {
  const day = fieldworkOf(world).days.find(each => each.id === query.planId)
  const result = !!day && !['REVOKED', 'PAUSED'].includes(day.state)
  return { result, message: result ? '' : '该作业已取消或停工' }
})

function fileRecord(call: Call): Json {
  const { body } = call
  const violations = (body.violationList ?? []) as Json[]
  checkFiles(call, body.attachmentId, ...violations.map(violation => violation.attachmentIds))
  const { records } = fieldworkOf(call.world)
  const known = records.find(record => record.id === body.id)
  const record = known ?? ({ id: newId('B6', records) } as SupervisionRecord)
  if (!known) records.push(record)
  const found = [...((record.violationList as Json[] | undefined) ?? []), ...violations]
  Object.assign(record, body, {
    id: record.id,
    state: 1,
    attachmentIds: body.attachmentId,
    violationList: found,
    violationNum: found.length,
  })
  return { success: true, message: '提交成功' }
}
route('POST', '/quv-pla/supervisionCommand/submitSupervisionRecord', fileRecord)
route('POST', '/quv-pla/supervisionCommand/updateSupervisionRecord', fileRecord)
route('GET', '/quv-pla/supervisionCommand/deleteSupervisionRecord/id', call => {
  const { records } = fieldworkOf(call.world)
  records.splice(records.indexOf(recordOf(call)), 1)
  return { success: true, message: '删除成功' }
})

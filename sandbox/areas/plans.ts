/*
 * Answers questions about published plans and their days, and changes them in place. A question
 * runs through `searched`, is cut to one page, and only then gets days, workers, tickets, risks
 * and terminals added. A change first passes `ownPlanOf` or `teamOf`, which check the person and
 * the state, and then writes to the shared records of the world, so the next question sees it. All
 * of this relies on `refuse` ending the call: checks stand before the writes that they guard.
 */
import { dealZqTime } from '../../src/common/public/dates'
import { distance } from '../../src/common/util/geography'
import { refuse, route, type Call } from '../server/routes'
import type { World } from '../world'
import { addDictionaries } from '../world/dictionaries'
import {
  dateOf,
  daysOf,
  fieldworkOf,
  isOver,
  sizeOf,
  wholeOf,
  withoutWorkers,
  type Day,
  type WholePlan,
} from '../world/fieldwork'
import { papersOf } from '../world/personRecords'
import { checkPlan, levelOf } from '../world/planChecks'
import { changePlan, namesOf } from '../world/publishing'
import { hasTerminal, needsTerminal, terminalsOf } from '../world/terminals'
import { workplaceOf } from '../world/teams'
import { ticketsOf } from '../world/tickets'
import { fitsWires } from '../world/groundWires'
import { commandsOf, draft, openStep, timeOf, type Row } from '../world/workflow'
import { isOn, planOf } from './fieldwork'
import { inspectorLists, isInspectedBy } from './inspectionPlans'
import { fits } from './library'
import { pageOf, personOf } from './people'
import { note, submit } from './workflow'

// Plans that have been published: looking for them, changing them, and what hangs on them.

const risksOf = (world: World, whole: WholePlan) =>
  daysOf(world, whole).map(day => {
    const date = dateOf(day)
    // Risks are matched by date alone, because their time of day follows it in the same string.
    // What is found here overrides the default procedures but not the date or the level, which are
    // set after it. The defaults G1 and G2 are for plans without any `dailyRisks`; a list that
    // merely lacks this date gives none.
    const own = ((whole.dailyRisks ?? []) as Row[]).find(risk => String(risk.effectiveTime).startsWith(date))
    return {
      proceduresIds: whole.dailyRisks ? [] : ['G1', 'G2'],
      ...own,
      effectiveTime: `${date} 00:00:00`,
      riskLevel: Number(day.dailyRisk ?? whole.riskLevel),
    }
  })

/** A plan or a day with everything that hangs on it. */
function withAll(world: World, plan: WholePlan | Day): Row {
  // A single day also comes with its sibling days, tickets and terminals, because these are looked
  // up through the whole plan. Only `plan` and `workers` stay those of the record asked for.
  const whole = wholeOf(world, plan.id)
  return {
    plan: withoutWorkers(plan),
    dailyPlans: daysOf(world, whole).map(withoutWorkers),
    workers: plan.workers,
    ticketNos: ticketsOf(world)
      .filter(ticket => ticket.planId === whole.id)
      .map(ticket => ticket.ticketNo),
    dailyRisks: risksOf(world, whole),
    cameras: terminalsOf(whole),
  }
}
route('GET', '/quv-pla/extra/plans/planId', call => withAll(call.world, planOf(call)))

// --- looking for plans ---------------------------------------------------------------------------------------------

const oneOf = (value: unknown, list = '') => !list || list.split(',').includes(String(value))

const isOurs = (whole: WholePlan) => !!whole.groupPath

addDictionaries('plan', { PlanWorkerCountType: 'WCT10 10人及以上;WCT3 3-9人;WCT1 1-2人' })

/** Whether the work is within so many metres of a point. */
function isAround(plan: WholePlan | Day, { startingCoordinate, distance: metres }: Call['query']): boolean {
  // Without a point or a radius there is nothing to test. Once both are given, work without
  // coordinates is left out.
  if (!startingCoordinate || !metres) return true
  const { startingCoordinateX: x, startingCoordinateY: y } = plan
  // The question writes longitude first, as X stands before Y in the plan, but `distance` takes
  // latitude first. Swapping either pair would measure to another place.
  const [longitude, latitude] = startingCoordinate.split(',').map(Number) as [number, number]
  return !!x && !!y && distance(Number(y), Number(x), latitude, longitude) <= Number(metres)
}

/** Conditions whose values have names of their own. */
const modes: Record<string, Record<string, (whole: WholePlan, query: Call['query']) => boolean>> = {
  cameraMode: {
    // The conditions in this table judge the whole plan, even when days are searched. A value that
    // is not listed here sets no condition.
    1: (whole, { cameraType }) => hasTerminal(whole, cameraType),
    2: (whole, { cameraType }) => !hasTerminal(whole, cameraType),
  },
  queryName: {
    COUNT_OF_NEEDCAMERA: needsTerminal,
    COUNT_OF_HAVECAMERA: whole => needsTerminal(whole) && hasTerminal(whole),
    COUNT_OF_NOTCAMERA: whole => needsTerminal(whole) && !hasTerminal(whole),
  },
  groupModeApp: { 1: isOurs, 2: whole => !isOurs(whole) },
  // Contracted out, and kept in operation.
  groupMode: { 4: whole => !isOurs(whole), 6: isOurs },
  // No device of this world has its position written down.
  produceDeviceMode: { 1: () => false },
}

/** Teams that need a closer look: more people, or an older or a more careless one, than the question names. */
function isCritical(world: World, { directorId, workers }: WholePlan | Day, query: Record<string, string>) {
  // The defaults of 0 switch a condition off, as no team is smaller and no deduction should lie
  // below it.
  const { manyPeople = 0, oldManBoundaries = 0, personalScore = 0 } = query
  // The director counts as one of the team, so manyPeople=5 is met by a director with four
  // workers.
  const papers = [directorId, ...workers.map(worker => worker.personId)].map(
    id => papersOf(world, personOf(world, id)).more,
  )
  // Only years are compared: born in 1970 and a world that begins in 2020 make 50, whatever the
  // month. `birthDate` has to start with the year, since a single NaN makes the comparison below
  // false even against 0.
  const ages = papers.map(
    ({ birthDate }) => new Date(world.since).getFullYear() - parseInt(String(birthDate)),
  )
  // Different people may meet the conditions, one by age and another by deducted points.
  return (
    papers.length >= Number(manyPeople) &&
    Math.max(...ages) >= Number(oldManBoundaries) &&
    Math.max(...papers.map(({ currentYearDeducted }) => Number(currentYearDeducted ?? 0))) >=
      Number(personalScore)
  )
}

/** Which plans or days answer a question, the latest first. */
function searched({ world, query }: Call, plans: (WholePlan | Day)[]): (WholePlan | Day)[] {
  // `period` stands in for a missing limit, so on its own it asks for a single day. The limits are
  // brought into the notation in which days keep their `period`, because they are compared as
  // strings.
  const begin = dealZqTime(query.beginDate ?? query.period ?? '')
  const end = dealZqTime(query.endDate ?? query.period ?? '')
  const unit = query.groupId ?? ''
  // `filter` makes a new list, so `reverse` leaves the order in the world alone.
  return plans
    .filter(plan => {
      // Only days have a `period`; they begin and end on it. A whole plan spans its first to its
      // last date, without the time of day.
      const [first, last] =
        'period' in plan
          ? [String(plan.period), String(plan.period)]
          : [dealZqTime(plan.beginTime.slice(0, 10)), dealZqTime(plan.endTime.slice(0, 10))]
      const isInside = workplaceOf(world, plan).includes(unit)
      // All conditions must hold, and one that was not asked for lets everything through. Dates
      // need only overlap: work from day 3 to day 9 answers a question for days 5 to 6, since 3 <=
      // 6 and 9 >= 5. With a unit given, groupMode '2' turns the last test round and keeps what
      // lies outside it.
      return (
        (!end || first <= end) &&
        (!begin || last >= begin) &&
        fits(plan, query, ['location', 'content', 'directorName']) &&
        (!query.directorId || plan.directorId === query.directorId) &&
        (!query.personIdApp || isOn(plan, query.personIdApp)) &&
        (!query.personId || isOn(plan, query.personId)) &&
        (!query.keyWord ||
          ['directorName', 'location', 'content'].some(name =>
            fits(plan, { [name]: query.keyWord! }, [name]),
          )) &&
        oneOf(plan.voltage, query.voltages) &&
        oneOf(sizeOf(plan), query.workerCountTypes) &&
        oneOf(plan.electricMode, query.electricMode ?? query.electricModes) &&
        plan.workers.length >= Number(query.workerCountMin ?? 0) &&
        plan.workers.length <= Number(query.workerCountMax ?? Infinity) &&
        isAround(plan, query) &&
        oneOf(plan.state, query.states) &&
        fitsWires(plan, query.groundwireMode) &&
        oneOf(plan.speciality, query.specialities) &&
        oneOf(plan.workType, query.workType) &&
        oneOf(plan.workCharacter, query.workCharacter) &&
        oneOf(plan.riskLevel, query.riskLevels) &&
        oneOf(plan.dataSource, query.dataSources) &&
        isCritical(world, plan, query) &&
        isInspectedBy(world, plan.id, query) &&
        Object.entries(modes).every(
          ([name, values]) => values[query[name] ?? '']?.(wholeOf(world, plan.id), query) ?? true,
        ) &&
        // "2" asks for everybody else's.
        (!unit || isInside === (query.groupMode !== '2'))
      )
    })
    .reverse()
}

route('GET', '/quv-pla/extra/plans/_query', call => {
  const { world, query } = call
  const { days, plans } = fieldworkOf(world)
  // Paging comes before `withAll`, so only the records of this page are filled in.
  const found = pageOf(searched(call, query.periodType === 'DAILY' ? days : plans), query)
  const items = found.items.map(plan => ({ ...withAll(world, plan), ...inspectorLists(world, plan.id) }))
  return { ...found, items }
})
route('GET', '/quv-pla/extra/daily_plans/_query', call => {
  const found = pageOf(searched(call, fieldworkOf(call.world).days), call.query)
  return {
    ...found,
    items: found.items.map(day => ({
      plan: withoutWorkers(day),
      todayState: day.state,
      cameras: terminalsOf(wholeOf(call.world, day.id)),
    })),
  }
})

// --- what a plan consists of -----------------------------------------------------------------------------------------

const part = (name: string, give: (whole: WholePlan, world: World) => unknown) =>
  route('GET', `/quv-pla/plans/planId/${name}`, ({ world, query }) =>
    give(wholeOf(world, query.planId), world),
  )
part('risks', whole => whole.risks ?? [])
part('daily_risk', (whole, world) => risksOf(world, whole))
// The dates are read from the states of the days, so they follow whatever the pause action last
// wrote there.
part('paused_date', (whole, world) => ({
  reason: whole.pauseReason ?? '',
  pausedData: daysOf(world, whole)
    .filter(day => day.state === 'PAUSED')
    .map(dateOf),
}))
route('GET', '/quv-gis/gis/plan/equips/*', () => ({ code: 200, result: [] }))

const logOf = (world: World) => world.part('log', () => [] as Row[])
route('GET', '/quv-pla/commons/command_targets/targetId/allcommands', ({ world, query }) => ({
  list: logOf(world).filter(entry => entry.planId === query.targetId),
  persons: world.people.map(({ userId, name }) => ({ ucUserId: userId, name })),
}))

// --- changing a plan -------------------------------------------------------------------------------------------------

/** The plan, when this person may change it and there is something left to change. */
function ownPlanOf({ world, query, person }: Call): WholePlan {
  const whole = wholeOf(world, query.planId)
  // The creator passes here as well, which is why cancelling asks for the director once more.
  if (![whole.directorId, whole.creatorId].includes(person.id))
    refuse(403, '只有负责人或编制人可以操作该作业')
  if (isOver(whole)) refuse(400, '该作业已结束，不能操作')
  return whole
}

route('POST', '/quv-pla/plans/planId', call => {
  const { world, body, person, now } = call
  const whole = ownPlanOf(call)
  checkPlan(world, body)
  // One open change blocks all others, even those that would need no approval, so that an approved
  // change does not land on a plan altered in the meantime.
  const isWaiting = commandsOf(world).some(each => each.command.planId === whole.id && openStep(each))
  if (isWaiting) refuse(400, '该作业的变更正在审核，请等待审核结果')
  // A lower number is more dangerous. For a plan at level 3, a change that keeps 3 or goes to 4 is
  // written at once, while one to 2 goes on to approval.
  if (levelOf(body) >= levelOf(whole)) {
    changePlan(world, whole, body)
    note(call, whole.id, 'PlanUpdate', '修改作业计划')
    return { success: true, message: '保存成功' }
  }
  // More dangerous than what was approved: somebody must look at it first.
  const view = { directorName: whole.directorName, declareGroupName: whole.groupName }
  // The plan itself stays as it is; the change travels in the command. `planId` comes after the
  // body so that it is the plan checked above, and the test for waiting changes finds the command
  // by it.
  const command = draft(world, 'PLAN_RISKLEVEL_CHANGES', { ...body, planId: whole.id }, view, person.id, now)
  submit(world, command, now)
  note(call, whole.id, 'PlanUpdate', '风险等级变更，提交审核')
  return { success: true, message: '风险等级变更已提交审核' }
})

// --- who works on it -------------------------------------------------------------------------------------------------

/** A day, or a plan with all its days that are still to be carried out: for its director alone. */
function teamOf(call: Call): (WholePlan | Day)[] {
  // Returns the records to write to, unlike the function of this name in the fieldwork module,
  // which gives a number. Days that are completed or revoked are left out, so they keep the team
  // they had.
  const { world, person } = call
  const plan = planOf(call)
  if (plan.directorId !== person.id) refuse(403, '只有工作负责人可以变更人员')
  if (['COMPLETED', 'REVOKED'].includes(plan.state)) refuse(400, '该作业已结束，不能变更人员')
  if (plan.periodType === 'DAILY') return [plan]
  const open = daysOf(world, plan as WholePlan).filter(day => !['COMPLETED', 'REVOKED'].includes(day.state))
  return [plan, ...open]
}
route('POST', '/quv-pla/plans/planId/workers', call => {
  const ids = ((call.body.workers ?? []) as Row[]).map(worker => String(worker.personId))
  if (!ids.length) refuse(400, '工作班成员不能为空')
  // The new list replaces the old one in each record: who is missing from it leaves, and its order
  // is taken over.
  for (const plan of teamOf(call)) {
    // Who stays keeps the photos of the day.
    plan.workers = ids.map(
      id =>
        plan.workers.find(worker => worker.personId === id) ?? {
          personId: id,
          personName: personOf(call.world, id).name,
        },
    )
    if ('dataIntegrity' in plan) plan.dataIntegrity = true
  }
  note(call, wholeOf(call.world, call.query.planId).id, 'PlanWorkersUpdate')
  return { success: true, message: '更新成功' }
})
route('POST', '/quv-pla/plans/planId/_director', call => {
  const { world, body } = call
  const { directorId, declareGroupId: groupId } = body
  const { directorName, declareGroupName: groupName, groupPath, groupPathName } = namesOf(world, body)
  if (!directorName) refuse(400, '工作负责人不存在')
  const changes = { directorId, directorName, groupId, groupName, groupPath, groupPathName }
  // `teamOf` checks against the director of before, so this is the last change of the kind that a
  // director who hands over can make.
  for (const plan of teamOf(call)) Object.assign(plan, changes)
  return { success: true, message: '更新成功' }
})

/** Cancels the days that are still to come, unless one is under way. */
function dropDays(world: World, whole: WholePlan, message: string): void {
  // All days are checked before the first is written, so a refusal changes nothing. Days that are
  // COMPLETED, NOT_STARTED and PAUSED end as COMPLETED, REVOKED and REVOKED; one that is WORKING,
  // FINISHED or SUSPEND stops the whole action.
  const days = daysOf(world, whole).filter(day => day.state !== 'COMPLETED')
  if (days.some(day => ['WORKING', 'FINISHED', 'SUSPEND'].includes(day.state))) refuse(400, message)
  for (const day of days) day.state = 'REVOKED'
}

const action = (path: string, name: string, act: (whole: WholePlan, call: Call) => void) =>
  route('POST', `/quv-pla/plans/planId/${path}`, call => {
    // The note is written last, so an action that refuses leaves none.
    const whole = ownPlanOf(call)
    act(whole, call)
    note(call, whole.id, name, String(call.body.reason ?? ''))
    return { success: true, message: '操作成功' }
  })
action('state/_revoke', 'PlanRevoke', (whole, { world, body, person }) => {
  if (whole.directorId !== person.id) refuse(403, '只允许工作负责人操作')
  if (!body.reason) refuse(400, '请输入取消原因')
  dropDays(world, whole, '作业正在进行，不能取消')
  whole.state = 'REVOKED'
})
action('state/_pause', 'PlanPause', (whole, { world, body }) => {
  // This is the full list of pauses and not an addition. If A is paused and the list names only B,
  // then A returns to NOT_STARTED and B becomes PAUSED; an empty list resumes every paused day.
  const paused = ((body.pausedData ?? []) as string[]).map(dealZqTime)
  const days = daysOf(world, whole)
  const open = days.filter(day => day.state === 'NOT_STARTED' || day.state === 'PAUSED')
  // Expects at least one day, and the days in order of date.
  if (paused.includes(days.at(-1)!.period)) refuse(400, '作业的最后一天不能间断')
  if (!paused.every(period => open.some(day => day.period === period))) refuse(400, '只能间断未开工的作业日')
  whole.pauseReason = body.reason
  for (const day of open) day.state = paused.includes(day.period) ? 'PAUSED' : 'NOT_STARTED'
})
action('ahead/state/_complete', 'PlanAheadComplete', (whole, { world, body, now }) => {
  if (whole.state !== 'WORKING') refuse(400, '大作业要执行中才能提前完工')
  // Has to come before the plan is closed: it refuses while a day is under way, and otherwise
  // revokes the days that are left.
  dropDays(world, whole, '当日作业还未收工')
  Object.assign(whole, { state: 'COMPLETED', endTime: body.time ?? timeOf(now) })
})

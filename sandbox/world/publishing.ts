/*
 * Turns an approved form into the stored records of a plan and rewrites them when the plan
 * changes. The whole plan is filled first, then a record for each calendar day is derived from it,
 * and last the inspection tasks are hung on those days by id. That order matters, because each
 * step reads what the one before has written. The records live in the lists of fieldworkOf and are
 * changed in place.
 */
import { addDays, dealZqTime, formatDate, parseDate } from '../../src/common/public/dates'
import type { World } from '.'
import { fieldworkOf, type Day, type WholePlan } from './fieldwork'
import { procedureRisk } from './planChecks'
import { newId, type Command, type Row } from './workflow'

interface DailyRisk extends Row {
  effectiveTime: string
  riskLevel: unknown
}
interface Worker {
  personId: string
  name?: string
  personName?: string
}

/** The names that the server adds to the ids of a plan. */
export function namesOf(world: World, plan: Row): Row {
  const person = (id: unknown) => world.people.find(each => each.id === id)
  const organisation = (id: unknown) => world.organisations.find(each => each.id === id)
  // declareGroupId wins over groupId. If the chosen id finds no organisation, the name falls back
  // to the director's team, while the group's paths stay undefined.
  const group = organisation(plan.declareGroupId ?? plan.groupId)
  const owner = organisation(plan.equipmentOwnerId)
  return {
    directorName: person(plan.directorId)?.name,
    signerName: person(plan.signerId)?.name,
    declareGroupName: group?.name ?? person(plan.directorId)?.team?.name,
    groupPath: group?.path,
    groupPathName: group?.pathName,
    unitName: group?.pathName.split('/')[1],
    ownerOrganizationPathName: organisation(plan.ownerOrganizationId)?.pathName,
    equipmentOwnerPathName: owner?.pathName ?? '',
    equipmentOwnerPath: owner?.path ?? '',
  }
}

const datesBetween = (begin: string, end: string): string[] => {
  const dates: string[] = []
  // Dates are compared without their times, so both ends count: a plan from 20:00 on one day to
  // 06:00 on the next gives two dates. An end date before the begin gives an empty list.
  for (let day = parseDate(begin); formatDate(day) <= end.slice(0, 10); day = addDays(day, 1))
    dates.push(formatDate(day))
  return dates
}

/** One day's record for each day of a plan. Days that have begun stay as they are. */
function makeDays(world: World, whole: WholePlan): void {
  const all = fieldworkOf(world).days
  const dates = datesBetween(whole.beginTime, whole.endTime)
  const risks = (whole.dailyRisks ?? []) as DailyRisk[]
  const untouched = (day: Day) => day.parentId === whole.id && day.state === 'NOT_STARTED'
  // filter hands the loop its own list, so splicing all skips no entry. A day that has begun
  // survives even when its date has fallen out of the plan.
  for (const day of all.filter(untouched))
    if (!dates.some(date => dealZqTime(date) === day.period)) all.splice(all.indexOf(day), 1)
  for (const date of dates) {
    const period = dealZqTime(date)
    // A day without its own entry in dailyRisks takes the risk level of the whole plan.
    const risk = risks.find(each => each.effectiveTime.startsWith(date))?.riskLevel ?? whole.riskLevel
    const known = all.find(day => day.parentId === whole.id && day.period === period)
    if (known && known.state !== 'NOT_STARTED') continue
    // The plan's id must not reach the day, and the workers are copied one by one below, so that
    // editing a day's team leaves the plan's alone.
    const { id: _, workers, ...shared } = whole
    // A rewritten day keeps its id, since inspection tasks point to it through planId. Only the
    // outer days take the plan's clock times: with three days from 08:00 to 18:00, the first
    // begins at 08:00, the last ends at 18:00, and the other bounds are 00:00:00 and 23:59:59.
    const day = {
      ...shared,
      id: known?.id ?? newId('A2'),
      parentId: whole.id,
      periodType: 'DAILY',
      state: 'NOT_STARTED',
      period,
      beginTime: date === dates[0] ? whole.beginTime : `${date} 00:00:00`,
      endTime: date === dates.at(-1) ? whole.endTime : `${date} 23:59:59`,
      dailyRisk: risk,
      proceduresRiskLevel: procedureRisk(risk),
      dataIntegrity: workers.length > 0,
      personArray: workers.map(worker => ({ id: worker.personId })),
      workers: workers.map(worker => ({ ...worker })),
      startTime: '',
      finishTime: '',
      completeTime: '',
      startingLocation: '',
    } as unknown as Day
    // Assigning into the existing object keeps its place in the list and any member that the new
    // record does not name.
    if (known) Object.assign(known, day)
    else all.push(day)
  }
}

const workersOf = (workers: unknown) =>
  ((workers ?? []) as Worker[]).map(({ personId, name, personName }) => ({
    personId,
    personName: name ?? personName ?? '',
  }))

const leftEmpty =
  'remark projectName projectType projectCode environmentRisk ticketCategory signerId equipmentOwnerId equipmentOwnerPathName subOrganizationId subOrganizationName supervisionUnitId supervisionUnitName'.split(
    ' ',
  )
/** A form replaces what stood there: the app leaves out what was emptied. */
export const rewrite = (record: object, form: Row): object =>
  Object.assign(record, Object.fromEntries(leftEmpty.map(name => [name, ''])), form)

/** Writes the form of a plan into its record, and its days with it. */
export function changePlan(world: World, whole: WholePlan, form: Row): void {
  const names = namesOf(world, form)
  // Read before the form is laid over the record, because the form may carry an id or state of its
  // own; both are put back below.
  const { id, state } = whole
  Object.assign(rewrite(whole, form), names, {
    id,
    state,
    groupId: form.declareGroupId,
    groupName: names.declareGroupName,
    workers: workersOf(form.workers),
  })
  makeDays(world, whole)
}

/** A task for everybody who must be present at a plan's days. */
export function assignInspectors(world: World, whole: WholePlan, inspectors: unknown): void {
  const { days, inspections } = fieldworkOf(world)
  for (const { personId, name, inspectDate } of (inspectors ?? []) as Row[]) {
    const date = String(inspectDate).slice(0, 10)
    const day = days.find(each => each.parentId === whole.id && each.period === dealZqTime(date))
    const isAssigned = inspections.some(
      each => each.planId === day?.id && each.inspectors.some(inspector => inspector.personId === personId),
    )
    // An inspector whose date matches no day of this plan is dropped without an error. Tasks are
    // added here and not withdrawn.
    if (!day || isAssigned) continue
    inspections.push({
      id: newId('A3'),
      state: 'NOT_STARTED',
      planned: true,
      type: 'BY_SELF',
      planId: day.id,
      date,
      inspectors: [{ personId: String(personId), personName: String(name) }],
    })
  }
}

/** What an approved plan becomes: the whole plan, its days, and the tasks of those who must be present. */
export function publish(world: World, command: Command): void {
  const whole = {
    id: newId('A1'),
    periodType: 'WHOLE',
    state: 'NOT_STARTED',
    creatorId: command.startedBy,
    permitKey: command.processInstanceId,
  } as unknown as WholePlan
  fieldworkOf(world).plans.push(whole)
  // periodType and dataSource stand after the spread, so the form can't override them.
  changePlan(world, whole, { ...command.command, periodType: 'WHOLE', dataSource: 'QUV' })
  assignInspectors(world, whole, command.command.inspectors)
}

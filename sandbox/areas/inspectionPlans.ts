/*
 * Decides who is to inspect a day and in which role, and reports it to other modules. The planned
 * inspections in the shared fieldwork list are the only store: the readers filter them by day and
 * role, and the POST route rewrites them date by date. Inspections that are no longer NOT_STARTED
 * are never changed or removed here; they only keep their inspectors from being planned again.
 */
import { formatDate } from '../../src/common/public/dates'
import { refuse, route, type Json } from '../server/routes'
import type { World } from '../world'
import { fieldworkOf, type Inspection } from '../world/fieldwork'
import { newId } from '../world/workflow'
import { planOf } from './fieldwork'
import { organisationRecord, personOf } from './people'

// Who inspects a day, and in which role.

/** The lists of a day's inspectors, and the right to choose them. */
const kinds: Record<string, [list: string, right?: string]> = {
  BY_SELF: ['inspectorsBySelf', 'DAILYPLA:NEW'],
  BY_SAFETY: ['inspectorsBySafety', 'DAYINSPECTOR:NEW'],
  BY_PANGTSA: ['inspectorsByPangtsa'],
}

/**
 * Inspections filed without a plan are left out, even if they name the same day.
 */
const plannedFor = (world: World, planId: string): Inspection[] =>
  fieldworkOf(world).inspections.filter(each => each.planned && each.planId === planId)

/** Those of all roles together, and those of each. */
export function inspectorLists(world: World, planId: string): Json {
  // Read once and shared by all lists. A person with two roles stands twice in inspectors and once
  // in the list of each role.
  const planned = plannedFor(world, planId)
  const peopleOf = (inspections: Inspection[]) =>
    inspections
      .flatMap(inspection => inspection.inspectors)
      .map(({ personId, personName }) => {
        const { organisation } = personOf(world, personId)
        // Somebody without an organisation stays in the list, with pathName undefined.
        const { pathName } = organisation ? organisationRecord(world, organisation) : {}
        return { personId, personName, personGroupPathName: pathName }
      })
  return {
    inspectors: peopleOf(planned),
    ...Object.fromEntries(
      Object.entries(kinds).map(([type, [list]]) => [
        list,
        peopleOf(planned.filter(each => each.type === type)),
      ]),
    ),
  }
}

/** Whether somebody of this name, or anybody in this role, is to inspect the day. */
export function isInspectedBy(
  world: World,
  planId: string,
  { inspectorPersonName, inspectionType }: Record<string, string>,
): boolean {
  const people = plannedFor(world, planId)
    .filter(each => !inspectionType || each.type === inspectionType)
    .flatMap(each => each.inspectors)
  // The name matches in part and within the role, if one is given. With neither name nor role the
  // answer is true, even for a day that nobody inspects.
  return inspectorPersonName
    ? people.some(({ personName }) => personName.includes(inspectorPersonName))
    : !inspectionType || people.length > 0
}

/** The persons named are all who inspect the day in this role; who is left out need not come any more. */
route('POST', '/quv-pla/plans/planId/inspections', call => {
  const { world, body, person, now } = call
  const planId = planOf(call).id
  const type = String(body.inspectionType)
  const [, right = ''] = kinds[type] ?? refuse(400, '检查类型不存在')
  const planned = plannedFor(world, planId).filter(each => each.type === type)
  // Filtering makes copies, so removing entries from the shared list below does not disturb these
  // two arrays.
  const open = planned.filter(each => each.state === 'NOT_STARTED')
  // Whoever has already inspected in this role on that date gets no second inspection.
  const hasInspected = (id: string, date: string) =>
    planned.some(
      each =>
        !open.includes(each) && each.date === date && each.inspectors.some(({ personId }) => personId === id),
    )
  // Who was chosen may hand the inspection on.
  const isChosen = open.some(each => each.inspectors.some(({ personId }) => personId === person.id))
  if (!person.powerPC.includes(right) && !isChosen) refuse(403, '没有安排检查人员的权限')

  const chosen = (body.inspectors ?? []) as { personId: string; inspectDate: string }[]
  // Checks all dates before the first change, so a refusal leaves the plan as it was. Only the
  // form is checked, not whether the day exists.
  if (!chosen.every(({ inspectDate }) => /^\d{4}-\d\d-\d\d$/.test(inspectDate))) refuse(400, '检查日期不正确')
  const dates = new Set(chosen.map(({ inspectDate }) => inspectDate))
  // An empty choice still needs a date to work on, so it clears the open inspections of the
  // current day.
  if (!dates.size) dates.add(formatDate(new Date(now)))
  const { inspections } = fieldworkOf(world)
  for (const date of dates) {
    const inspectors = chosen
      .filter(({ inspectDate, personId }) => inspectDate === date && !hasInspected(personId, date))
      .map(({ personId }) => ({ personId, personName: personOf(world, personId).name }))
    const [first, ...others] = open.filter(each => each.date === date)
    // One open inspection per date is enough. With inspectors left, the first is kept and the
    // others go; with none left, all go. If two are open and P1 and P2 are chosen but P1 has
    // already inspected, the first gets P2 alone and the second is removed.
    const over = inspectors.length ? others : [first, ...others]
    // first is undefined when nothing was open on that date.
    for (const each of over) if (each) inspections.splice(inspections.indexOf(each), 1)
    if (!inspectors.length) continue
    // Reusing the open inspection keeps its id valid for whoever already holds it.
    if (first) first.inspectors = inspectors
    else
      inspections.push({
        id: newId('A3'),
        state: 'NOT_STARTED',
        planned: true,
        type,
        planId,
        date,
        inspectors,
      })
  }
  return { success: true, message: '操作成功' }
})

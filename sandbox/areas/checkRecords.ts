/*
 * Serves what inspections found: their problems, violations and the people involved, for one
 * inspection or across the completed ones. The small handlers read one list of an inspection each.
 * The query instead turns every completed inspection into a record with recordOf, joining it with
 * its plan, and then lets answers test that record against the filters. Nothing here changes the
 * stored inspections.
 */
import { refuse, route, type Call, type Json } from '../server/routes'
import { addDictionaries } from '../world/dictionaries'
import { fieldworkOf, type Inspection } from '../world/fieldwork'
import { inspectionOf, withPlan } from './inspections'
import { anyOf, pageOf, personOf } from './people'
import { withoutPhotos } from './violations'

addDictionaries('plan', {
  InspectionViolation: 'IS_VIOLATION 存在违章;NOT_VIOLATION 无违章',
  InspectionSource: 'APP 手机录入;APP_BY_FAR 远程督查;PC 网页录入',
})

/**
 * A missing list counts as empty, so callers can map over it without a check.
 */
const listOf = (value: unknown) => (value ?? []) as Json[]

/** Who is to see to a problem is told by name. */
const problemsOf = ({ world }: Pick<Call, 'world'>, { id, problems }: Inspection): Json[] =>
  listOf(problems).map((problem, at) => ({
    ...problem,
    id: `Q${at}${id}`,
    liableGroupPathName: world.organisations.find(each => each.id === problem.liableGroupId)?.pathName,
    liablePersonName: world.people.find(each => each.id === problem.liablePersonId)?.name,
  }))
const withoutViolators = ({ violators: _, ...violation }: Json) => violation

const parts: Record<string, (call: Call, inspection: Inspection) => Json[]> = {
  problems: problemsOf,
  // Violators and photos are both taken off here, whereas recordOf takes off the violators and
  // collects them in a list of their own.
  violations: (_, { violations }) =>
    listOf(violations).map(violation => withoutPhotos(withoutViolators(violation))),
  torturers: (_, { torturers }) => listOf(torturers),
  implicators: (_, { sharedImplicators }) => listOf(sharedImplicators),
}
for (const [name, give] of Object.entries(parts))
  route('GET', `/quv-pla/inspections/inspectionId/${name}`, call => give(call, inspectionOf(call)))
// Problem ids are not stored but made from the position and the inspection's id: the second
// problem of inspection I7 is Q1I7. To find one, the problems of all inspections are built again,
// and reordering a stored list would change their ids.
route('GET', '/quv-pla/problems/problemId', call => {
  const all = fieldworkOf(call.world).inspections.flatMap(inspection => problemsOf(call, inspection))
  return all.find(({ id }) => id === call.query.problemId) ?? refuse(404, '问题不存在')
})

/** An inspection that was carried out, with the day that it looked at and all that it found. */
function recordOf(call: Call, inspection: Inspection) {
  // withPlan nests the plan inside the inspection; the two are separated here so that the record
  // holds them side by side.
  const { planView: plan, ...own } = withPlan(call, inspection)
  const violations = listOf(inspection.violations)
  return {
    inspection: own as Inspection,
    plan,
    inspectors: inspection.inspectors,
    violations: violations.map(withoutViolators),
    problems: problemsOf(call, inspection),
    violators: violations.flatMap(violation => listOf(violation.violators)),
    implicators: listOf(inspection.sharedImplicators),
  }
}

function answers(call: Call, { inspection, plan, inspectors, violations }: ReturnType<typeof recordOf>) {
  const { query, world } = call
  // The defaults leave a range open: text compares above an empty string and below 9.
  const {
    inspectDateAfter = '',
    inspectDateBefore = '9',
    createDateAfter = '',
    createDateBefore = '9',
  } = query
  const created = String(inspection.completeTime ?? '')
  // The organisation paths of the inspectors, joined into one text, so that an id anywhere along a
  // path can be found by substring.
  const inspectedBy = inspectors
    .map(({ personId }) => personOf(world, personId).organisation?.path ?? '')
    .join()
  // The inspection's own group path goes before that of its plan.
  const inspected = String(inspection.coveGroupPath ?? plan?.groupPath ?? '')
  // The inspection date is a day, so its bounds are cut to ten characters; the completion time is
  // compared with the bounds as they come. groupId may match the inspecting or the inspected side,
  // personUnitId only the former and unitId only the latter. An inspection without inspectors
  // never matches, because some is false for an empty list.
  return (
    inspection.date >= inspectDateAfter.slice(0, 10) &&
    inspection.date <= inspectDateBefore.slice(0, 10) &&
    created >= createDateAfter &&
    created <= createDateBefore &&
    anyOf(!!inspection.planned, query.planned) &&
    anyOf(!!inspection.proposalDescribe, query.proposal) &&
    anyOf(inspection.type, query.inspectionType) &&
    anyOf(inspection.dataSource ?? 'APP', query.dataSource) &&
    anyOf(inspection.speciality ?? plan?.speciality, query.speciality) &&
    anyOf(plan?.riskLevel, query.riskLevels) &&
    anyOf(violations.length ? 'IS_VIOLATION' : 'NOT_VIOLATION', query.inspectionViolation) &&
    (!query.personId || inspectors.some(({ personId }) => personId === query.personId)) &&
    inspectors.some(({ personName }) => personName.includes(query.inspectorName ?? '')) &&
    String(inspection.location ?? plan?.location).includes(query.location ?? '') &&
    `${inspectedBy},${inspected}`.includes(query.groupId ?? '') &&
    inspectedBy.includes(query.personUnitId ?? '') &&
    inspected.includes(query.unitId ?? '')
  )
}

/** Inspections of all plans that were carried out, the latest first. */
route('GET', '/quv-pla/extra/inspections/_query', call => {
  const found = fieldworkOf(call.world)
    .inspections.filter(each => each.state === 'COMPLETED')
    .map(inspection => recordOf(call, inspection))
    .filter(record => answers(call, record))
  // filter has made a new array, so reversing it leaves the world's order alone.
  return pageOf(found.reverse(), call.query)
})

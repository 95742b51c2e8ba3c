/*
 * Lists inspections by person or by day and records their results. An inspection is either planned
 * beforehand and later committed, or created already completed, as a visit without a plan or as a
 * problem seen on video. Filing and committing share filed, which checks attachments, files the
 * violations and stamps the result as COMPLETED; the video route builds its record itself. All of
 * them work on the one inspections list of the world's fieldwork, which the statistics read as
 * well.
 */
import { distance } from '../../src/common/util/geography'
import { refuse, route, type Call, type Json } from '../server/routes'
import { fieldworkOf, withoutWorkers, type Inspection } from '../world/fieldwork'
import { newId, timeOf } from '../world/workflow'
import { isWithin, planOf } from './fieldwork'
import { checkFiles } from './files'
import { organisationRecord, personOf } from './people'
import { fileViolations } from './violations'

/**
 * Returns a shallow copy, so adding planView leaves the stored inspection alone. planView is
 * undefined when planId matches no day.
 */
export const withPlan = (call: Call, inspection: Inspection) => {
  const day = fieldworkOf(call.world).days.find(each => each.id === inspection.planId)
  return { ...inspection, planView: day && withoutWorkers(day) }
}

/**
 * Returns the stored object itself, not a copy, which lets _commit change it in place.
 */
export function inspectionOf({ world, query }: Call): Inspection {
  const found = fieldworkOf(world).inspections.find(each => each.id === query.inspectionId)
  return found ?? refuse(404, '检查计划不存在')
}

/** For whom somebody inspects. */
function unitOf({ world }: Call, personId: string): Json {
  const { organisation } = personOf(world, personId)
  // An empty object adds nothing when spread, so an inspector without an organisation is still
  // listed.
  if (!organisation) return {}
  const { unitId, unitName, dept, deptName, id, name, path, pathName } = organisationRecord(
    world,
    organisation,
  )
  return {
    personUnitId: unitId,
    personUnitName: unitName,
    personDeptId: dept,
    personDeptName: deptName,
    personGroupId: id,
    personGroupName: name,
    personGroupPath: path,
    personGroupPathName: pathName,
  }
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
/** What a person is still to inspect in one role. */
route('GET', '/quv-pla/persons/personId/inspections/_query', call => {
  const { personId, inspectionType } = call.query
  return fieldworkOf(call.world).inspections.flatMap(inspection => {
    const inspector = inspection.inspectors.find(each => each.personId === personId)
    // An inspection without a type matches no role here, although the inspectors route treats it
    // as BY_SELF.
    if (!inspector || !inspection.planned || inspection.type !== inspectionType) return []
    // Takes the plan back out, so that it stands beside the inspection and not inside it as well.
    const { planView: plan, ...own } = withPlan(call, inspection)
    const { date: inspectDate, planId } = own
    return { plan, planInspector: { ...inspector, inspectionType, inspectDate, planId }, inspection: own }
  })
})
route('GET', '/quv-pla/plans/planId/inspections', ({ world, query }) =>
  fieldworkOf(world).inspections.filter(each => each.planId === query.planId),
)
route('GET', '/quv-pla/inspections/inspectionId', call => withPlan(call, inspectionOf(call)))
route('GET', '/quv-pla/inspections/inspectionId/inspectors', call => {
  const { inspectors, planId, date, type = 'BY_SELF' } = inspectionOf(call)
  // On another day nobody inspects.
  if (call.query.date && call.query.date !== date) return []
  return inspectors.map(inspector => ({
    ...inspector,
    ...unitOf(call, inspector.personId),
    planId,
    inspectionType: type,
  }))
})
/** What both ways of filing an inspection write down. */
function filed(call: Call, id: string): Inspection {
  const { body, world } = call
  // Either list may be missing or a single object: flat evens that out and filter drops the
  // undefined ones.
  const findings = [body.problems, body.violations].flat().filter(Boolean) as Json[]
  // Runs before fileViolations, so that a file refused here leaves no violations behind.
  checkFiles(call, body.attachmentIds, ...findings.map(finding => finding.attachmentIds))
  // Without named inspectors, the person who files is the inspector.
  const inspectors = (body.inspectors ?? [{ personId: call.person.id }]) as { personId: string }[]
  // The id and the time come after the body and override what it sent.
  const visit = { ...body, id, completeTime: timeOf(call.now) }
  // The order matters again: violations, state, date and inspectors replace the raw values from
  // the body. The date is the first ten characters of body.date, else of the sign-in time, else of
  // now, which leaves 'yyyy-MM-dd'. An unknown inspector is kept with an empty name.
  return {
    ...visit,
    violations: fileViolations(call, body.violations, visit),
    state: 'COMPLETED',
    createTime: visit.completeTime,
    personName: call.person.name,
    date: String(body.date ?? body.signInTime ?? timeOf(call.now)).slice(0, 10),
    inspectors: inspectors.map(({ personId }) => ({
      personId,
      personName: world.people.find(person => person.id === personId)?.name ?? '',
    })),
  }
}

route('POST', '/quv-pla/inspections', call => {
  const { inspections } = fieldworkOf(call.world)
  // planned comes last, so a body cannot pass its inspection off as planned.
  inspections.push({ ...filed(call, newId('B3')), planned: false })
  return { success: true, message: '提交成功' }
})
/** A problem seen on a live video makes a remote inspection of its own. */
route('POST', '/quv-pla/createProblemAndInspection', call => {
  const { body, world } = call
  const { planId, recorderId } = body as { planId?: string; recorderId?: string }
  const { days, inspections } = fieldworkOf(world)
  // Checked before anything is written, since the new inspection points to this day by planId.
  if (!days.some(day => day.id === planId)) refuse(400, '作业计划不存在')
  checkFiles(call, body.attachmentIds)
  const recorder = { personId: recorderId, personName: personOf(world, recorderId ?? '').name }
  // The body describes a problem, not an inspection, so it goes into problems and does not pass
  // through filed. problemTypes may be one value or a list: ['a', 'b'] becomes 'a|b', and a
  // missing one becomes ''.
  inspections.push({
    id: newId('B3'),
    state: 'COMPLETED',
    planned: false,
    type: 'BY_FAR',
    planId,
    date: timeOf(call.now).slice(0, 10),
    completeTime: timeOf(call.now),
    ...recorder,
    inspectors: [recorder],
    problems: [{ ...body, problemType: ([body.problemTypes ?? []].flat() as string[]).join('|') }],
  } as unknown as Inspection)
  return { success: true, message: '提交成功' }
})
route('POST', '/quv-pla/inspections/inspectionId/_commit', call => {
  const inspection = inspectionOf(call)
  // Has to come before filed, or a second commit would file the violations again.
  if (inspection.state === 'COMPLETED') refuse(400, '该检查计划已提交')
  // Merging into the stored object keeps its place in the list and the fields that neither the
  // body nor filed sets, such as planned.
  Object.assign(inspection, filed(call, inspection.id))
  return { success: true, message: '提交成功' }
})
route('GET', '/quv-pla/extra/getPlan/SignCoordinate', call => {
  const { appCoordinateX, appCoordinateY } = call.query
  const { startingCoordinateX, startingCoordinateY } = planOf(call)
  // Without a start in the plan, the caller's own position stands in for it; the two points are
  // then the same and the distance is 0.
  const signCoordinateX = startingCoordinateX || appCoordinateX
  const signCoordinateY = startingCoordinateY || appCoordinateY
  // distance is given Y before X for both points.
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

import { refuse, route, type Call, type Json } from '../server/routes'
import { strict } from '../server/strict'
import { addDictionaries } from '../world/dictionaries'
import { fieldworkOf } from '../world/fieldwork'
import { clausesOf } from '../world/library'
import {
  apply,
  inspectionOf,
  recordViolations,
  violationsOf,
  violatorsOf,
  type Violation,
} from '../world/violations'
import { personBy, timeOf } from '../world/workflow'
import { checkFiles } from './files'
import { sendMessage } from './messages'
import { pageOf } from './people'
import { decidersOf } from './workflow'

addDictionaries('plan', {
  ViolatorState:
    'COMMITTED 已登记;APPEALING 申诉中;CONFIRMED 已确认;COMPLETED 已整改;CLOSED 已闭环;REVOKED 已撤销',
  InspectionMethod: '1 现场检查;2 视频检查',
})

const fines: Record<string, number> = { SERIOUS1: 5000, SERIOUS2: 3000, SERIOUS3: 2000, GENERAL: 200 }

/** What a clause costs the violators, how often they did it before, and who answers with them. */
route('POST', '/quv-pla/extra/violators/_query/_year', ({ world, body }) => {
  const clause = clausesOf(world).find(each => each.id === body.regulationId) ?? refuse(404, '条款不存在')
  const { days } = fieldworkOf(world)
  const violators = ((body.violators ?? []) as { personId?: string }[]).filter(each => each.personId)
  const committed = violationsOf(world)
    .filter(violation => violation.regulationId === body.regulationId)
    .flatMap(violation => violation.violators)
  const director = days.find(day => day.id === body.planId)
  const isViolator = (id?: string) => violators.some(each => each.personId === id)
  return {
    views: violators.map(({ personId }) => ({
      personId,
      repeatNum: committed.filter(each => each.personId === personId).length + 1,
      deducted: clause.score,
      fines: fines[String(clause.type)],
    })),
    implicators:
      director && !isViolator(director.directorId)
        ? [
            {
              personId: director.directorId,
              personName: director.directorName,
              type: 'RELATED',
              role: 'DIRECTOR',
              deducted: 1,
              fines: (fines[String(clause.type)] ?? 0) / 2,
            },
          ]
        : [],
  }
})

route('GET', '/quv-pla/extra/torturers/page', ({ world, query }) => {
  const day = fieldworkOf(world).days.find(each => each.id === query.planId)
  const people = query.type === 'PLAN' ? (day?.workers ?? []) : []
  const rows = people.map(({ personId, personName }) => {
    const person = world.people.find(each => each.id === personId)
    return {
      personId,
      personName,
      userAccount: person?.account,
      path: person?.organisation?.pathName,
      type: query.type,
    }
  })
  return pageOf(
    rows.filter(
      row =>
        (!query.personName || row.personName.includes(query.personName)) &&
        (!query.userAccount || row.userAccount?.includes(query.userAccount)),
    ),
    query,
  )
})

route('POST', '/quv-pla/supervisionCommand/createViolation', call => {
  const { world, body } = call
  const record =
    fieldworkOf(world).records.find(each => each.id === body.supervisionRecordId) ??
    refuse(404, '督导记录不存在')
  record.violationList = [
    ...((record.violationList ?? []) as Json[]),
    ...fileViolations(call, [body], { planId: record.planId }),
  ]
  return { success: true, message: '提交成功' }
})

// --- records -------------------------------------------------------------------------------------------------------

/** Everybody who is at fault hears of it. */
export function fileViolations(call: Call, found: unknown, visit: Json): Violation[] {
  const { world, person, now } = call
  const violations = recordViolations(world, found, person, { completeTime: timeOf(now), ...visit })
  for (const { id, remark, violators } of violations)
    for (const { personId } of violators)
      sendMessage(
        world,
        personBy(world, personId)?.userId ?? '',
        '违章告知',
        `您有一条违章待处理：<a data-fl="5" data-violationId="${id}" data-violatorId="${personId}">${String(remark ?? '')}</a>`,
        now,
      )
  return violations
}

const violationOf = ({ world, query }: Call): Violation =>
  violationsOf(world).find(each => each.id === query.violationId) ?? refuse(404, '违章不存在')
/** Lists of what a visit has found promise none. */
export const withoutPhotos = ({ attachmentIds, ...violation }: Json): Json => ({
  ...violation,
  ...(!strict && { attachmentIds }),
})
const withoutViolators = ({ violators: _, ...violation }: Violation): Json => violation

route('GET', '/quv-pla/violations/violationId', call => withoutViolators(violationOf(call)))
route('GET', '/quv-pla/violations/violationId/violators', call => violationOf(call).violators)
route('POST', '/quv-pla/extra/violators/batch/_state', ({ world, body }) => {
  const ids = Object.values(body)
  const found = violatorsOf(world).filter(({ id }) => ids.includes(id))
  return Object.fromEntries(found.map(({ id, state }) => [id, state]))
})

const isOneOf = (value: unknown, wanted = '') => !wanted || wanted.split(',').includes(String(value))
const contains = (value: unknown, wanted = '') => String(value ?? '').includes(wanted)

route('GET', '/quv-pla/extra/violators/_query', ({ world, query, person }) => {
  const {
    planGroupId = '',
    personId,
    isPersonId,
    isRecorderId,
    recordDateAfter = '',
    recordDateBefore = '9',
  } = query
  // A safety officer who asks for his own department means all of its people.
  const asksForAll = person.roles.includes('MAIN_SAFETY_OFFICER') && planGroupId === person.organisation?.id
  const found = violationsOf(world).flatMap(violation => {
    const inspection = inspectionOf(world, violation)
    const date = String(inspection?.completeTime ?? '').slice(0, 10)
    const fits =
      contains(inspection?.coveGroupPath, planGroupId) &&
      (!isRecorderId || violation.recorderId === isRecorderId) &&
      contains(violation.description, query.description) &&
      ['category', 'inspectionMethod', 'inspectionType', 'type', 'character'].every(name =>
        isOneOf(violation[name], query[name]),
      ) &&
      date >= recordDateAfter &&
      date <= recordDateBefore
    if (!fits) return []
    return violation.violators
      .filter(
        violator =>
          (!personId || violator.personId === personId) &&
          (!isPersonId || asksForAll || violator.personId === isPersonId) &&
          contains(violator.personName, query.personName) &&
          isOneOf(violator.state, query.state),
      )
      .map(violator => ({ violator, violation: withoutViolators(violation), inspection }))
  })
  return pageOf(found.reverse(), query)
})
route('GET', '/quv-pla/extra/violators/_exposure', ({ world, query }) =>
  violationsOf(world)
    .slice(-Number(query.limit ?? 6))
    .reverse()
    .map(violation => ({ violation: withoutViolators(violation), violator: violation.violators[0] })),
)

/** An application surely keeps its words and its files. */
const keptOf = (body: Json): Json =>
  Object.fromEntries(Object.entries(body).filter(([name]) => /^(reason|\w*content)$|Ids$/i.test(name)))

// --- what becomes of them --------------------------------------------------------------------------------------------

for (const [name, defineKey] of Object.entries({
  _appeal: 'VIOLATION_APPEAL',
  _correct: 'VIOLATION_CORRECT',
  _close: 'VIOLATION_CLOSE',
}))
  route('POST', `/quv-pla/violations/violationId/${name}`, call => {
    const { world, body, person, now } = call
    checkFiles(call, body.attachmentIds, body.examAttachmentIds, body.educationAttachmentIds)
    const violator =
      violationOf(call).violators.find(each => each.personId === body.personId) ??
      refuse(404, '违章人员不存在')
    // Nobody has to decide about a closing.
    const deciders = name === '_close' ? [] : decidersOf(world, defineKey)
    apply(world, defineKey, violator, strict ? keptOf(body) : body, person, deciders, now)
    return { success: true, message: '提交成功' }
  })

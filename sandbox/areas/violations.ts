import { refuse, route, type Json } from '../server/routes'
import { fieldworkOf } from '../world/fieldwork'
import { clausesOf } from '../world/library'
import { newId } from '../world/workflow'
import { pageOf } from './people'

const fines: Record<string, number> = { SERIOUS1: 5000, SERIOUS2: 3000, SERIOUS3: 2000, GENERAL: 200 }

/** What a clause costs the violators, how often they did it before, and who answers with them. */
route('POST', '/quv-pla/extra/violators/_query/_year', ({ world, body }) => {
  const clause = clausesOf(world).find(each => each.id === body.regulationId) ?? refuse(404, '条款不存在')
  const { inspections, days } = fieldworkOf(world)
  const violators = ((body.violators ?? []) as { personId?: string }[]).filter(each => each.personId)
  const committed = inspections
    .flatMap(inspection => (inspection.violations ?? []) as Json[])
    .filter(violation => violation.regulationId === body.regulationId)
    .flatMap(violation => violation.violators as { personId: string }[])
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

route('POST', '/quv-pla/supervisionCommand/createViolation', ({ world, body }) => {
  const record =
    fieldworkOf(world).records.find(each => each.id === body.supervisionRecordId) ??
    refuse(404, '督导记录不存在')
  const list = (record.violationList ?? []) as Json[]
  record.violationList = [...list, { ...body, id: newId('V') }]
  return { success: true, message: '提交成功' }
})

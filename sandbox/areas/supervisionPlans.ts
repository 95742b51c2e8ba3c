import { refuse, route, type Call } from '../server/routes'
import { strict } from '../server/strict'
import { fieldworkOf, type SupervisionPlan } from '../world/fieldwork'
import { cadresOf } from '../world/supervisions'
import { newId, type Row } from '../world/workflow'
import { fits } from './library'
import { pageOf } from './people'

// Which leader is to visit which site or team, and when.

route('GET', '/quv-otp/personLeader/query/page', ({ world, query }) =>
  pageOf(
    cadresOf(world).filter(
      cadre =>
        fits(cadre, query, ['name', 'position', 'work']) &&
        cadre.path.includes(query.organizationId ?? '') &&
        (!query.personId || cadre.personId === query.personId),
    ),
    query,
  ),
)
route(
  'GET',
  '/quv-otp/personLeader/id',
  ({ world, query }) => cadresOf(world).find(each => each.id === query.id) ?? refuse(404, '领导信息不存在'),
)
route('GET', '/quv-otp/personLeader/getPlanSupervisionPage', ({ world, query }) =>
  pageOf(
    cadresOf(world)
      .filter(
        cadre =>
          cadre.path.includes(query.organizationId ?? '') &&
          (!query.personId || cadre.personId === query.personId),
      )
      .map(({ id, name }) => ({
        id,
        name,
        num: fieldworkOf(world).supervisions.filter(plan => plan.leaderCadreId === id).length,
      })),
    query,
  ),
)

const planOf = ({ world }: Call, id: unknown): SupervisionPlan =>
  fieldworkOf(world).supervisions.find(plan => plan.id === id) ?? refuse(404, '督导计划不存在')

/** The list tells no more of them than this. */
const listed = ['id', 'planName', 'supervisionDate', 'supervisionType', 'state', 'riskLevel', 'workType']
route('GET', '/quv-pla/supervision/query/page', ({ world, query }) =>
  pageOf(
    fieldworkOf(world)
      .supervisions.filter(
        plan =>
          fits(plan, query, ['planName']) &&
          ['leaderCadreId', 'state', 'riskLevel', 'supervisionType'].every(
            name => !query[name] || String(plan[name]) === query[name],
          ),
      )
      .map(plan => (strict ? Object.fromEntries(listed.map(name => [name, plan[name]])) : plan))
      .reverse(),
    query,
  ),
)
const ofDay = ['location', 'speciality', 'workType', 'workCharacter', 'riskLevel', 'content']
route('GET', '/quv-pla/supervisionCommand/detail/id', call => {
  const plan = planOf(call, call.query.id)
  const { days, records } = fieldworkOf(call.world)
  const day = days.find(each => each.id === plan.planId)
  const record = records.find(each => each.supervisionId === plan.id)
  return {
    ...plan,
    planSupervisionRecordViewId: record?.id,
    ...Object.fromEntries(ofDay.map(name => [name, day?.[name]])),
  }
})

/** Where the leader goes. */
function targetOf({ world, body }: Call, type: SupervisionPlan['supervisionType']): Row {
  if (type === '01') {
    const group = world.organisations.find(each => each.id === body.groupId)
    if (!group || group.classification === 'UNIT') return refuse(400, '督导班组不存在')
    return { groupId: group.id, groupName: group.pathName, planName: group.name }
  }
  const day = fieldworkOf(world).days.find(each => each.id === body.planId) ?? refuse(400, '日作业不存在')
  const { id: planId, plaAbstract: planName, riskLevel, workType } = day
  return { planId, planName, riskLevel, workType }
}
function dateOf({ body }: Call): string {
  const date = String(body.supervisionDate)
  return /^\d{4}-\d\d-\d\d 00:00:00$/.test(date) ? date : refuse(400, '督导日期格式错误')
}

/** The leader finds the visit among the tasks: it has a record that waits to be filled. */
route('POST', '/quv-pla/supervisionCommand/create', call => {
  const { world, body, person } = call
  const cadre = cadresOf(world).find(each => each.id === body.id) ?? refuse(400, '督导领导不存在')
  const supervisionType = body.supervisionType === '01' ? '01' : '02'
  const plan: SupervisionPlan = {
    id: newId('A5'),
    leaderCadreId: cadre.id,
    leaderName: cadre.name,
    leaderPersonId: cadre.personId,
    organizationPath: cadre.path,
    supervisionType,
    supervisionDate: dateOf(call),
    state: 'VALID',
    creatorName: person.name,
    leadingDeptName: person.organisation?.name,
    ...targetOf(call, supervisionType),
  }
  const { supervisions, records } = fieldworkOf(world)
  supervisions.push(plan)
  records.push({
    id: newId('A6'),
    supervisionId: plan.id,
    leaderCardId: cadre.id,
    supervisionType,
    type: '01',
    state: 2,
  })
  return { success: true }
})

/** What was carried out stays as it was planned. */
function openPlanOf(call: Call, id: unknown): SupervisionPlan {
  const plan = planOf(call, id)
  return plan.state === 'VALID' ? plan : refuse(400, '该督导计划已执行')
}
route('POST', '/quv-pla/supervisionCommand/update', call => {
  const plan = openPlanOf(call, call.body.id)
  Object.assign(plan, { supervisionDate: dateOf(call), ...targetOf(call, plan.supervisionType) })
  return { success: true }
})
route('GET', '/quv-pla/supervisionCommand/delete/id', call => {
  const plan = openPlanOf(call, call.query.id)
  const { supervisions, records } = fieldworkOf(call.world)
  supervisions.splice(supervisions.indexOf(plan), 1)
  const waiting = records.findIndex(record => record.supervisionId === plan.id)
  if (waiting >= 0) records.splice(waiting, 1)
  return { success: true }
})

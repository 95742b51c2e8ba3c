import { addDays, parseDate } from '../../src/common/public/dates'
import { refuse, route, type Call, type Json } from '../server/routes'
import { addDictionaries } from '../world/dictionaries'
import { fieldworkOf, type SupervisionPlan, type SupervisionRecord } from '../world/fieldwork'
import { cadresOf } from '../world/supervisions'
import { newId } from '../world/workflow'
import { checkFiles } from './files'
import { pageOf } from './people'
import { fileViolations, withoutPhotos } from './violations'

addDictionaries('plan', {
  DiscoveProblemType: '01 未戴安全帽;02 未系安全带;03 未设围栏;04 无人监护;06 其他',
  SceneEvaluate: '1 优秀;2 良好;3 一般;4 较差',
  SupervisionType: '01 下班组;02 去现场',
  SupervisionState: 'VALID 生效中;DONE 已督导;EXPIRED 已失效',
  SupervisionRecordType: '01 计划督导;02 临时督导',
})
addDictionaries('person', {
  LeaderPositionLeGrade: '1 公司领导;2 部门正职;3 部门副职;4 班组长',
  LeaderJob: '01 安全生产;02 电网建设;03 市场营销;04 党建',
  JobSituation: '1 在职;2 退休',
})

const recordOf = ({ world }: Call, id: unknown): SupervisionRecord =>
  fieldworkOf(world).records.find(each => each.id === id) ?? refuse(404, '督导记录不存在')

const violationsOf = ({ violationList = [] }: Json) => violationList as Json[]
/** Violations are a list of their own. */
function viewOf(record: SupervisionRecord): Json {
  const { violationList: _, ...view } = record
  return { ...view, violationNum: violationsOf(record).length }
}

route('GET', '/quv-pla/supervision/query/recordPage', ({ world, query, now }) => {
  const { records, supervisions } = fieldworkOf(world)
  const rows = records.map(record => {
    const plan = supervisions.find(each => each.id === record.supervisionId)
    const leader = cadresOf(world).find(each => each.id === (plan?.leaderCadreId ?? record.leaderCardId))
    const end = plan && addDays(parseDate(plan.supervisionDate), 2).getTime()
    return {
      planSupervisionRecordView: viewOf(record),
      planSupervisionView: plan && ({ ...plan, leaveTime: Math.max(0, end! - now) } as SupervisionPlan),
      plaPersonLeaderCadreView: leader,
    }
  })
  const found = rows.filter(row => {
    const { planSupervisionRecordView: record, planSupervisionView: plan } = row
    const { name = '', path = '' } = row.plaPersonLeaderCadreView ?? {}
    const date = String(plan?.supervisionDate ?? record.beginTime ?? '').slice(0, 10)
    return (
      ['state', 'type', 'supervisionType'].every(key => !query[key] || String(record[key]) === query[key]) &&
      path.includes(query.organizationId ?? '') &&
      name.includes(query.name ?? '') &&
      String(plan?.planName ?? record.planName).includes(query.planName ?? '') &&
      (!query.beginTime || date >= query.beginTime) &&
      (!query.endTime || date <= query.endTime)
    )
  })
  return pageOf(found, query)
})
route('GET', '/quv-pla/supervision/detail/supervisionRecord/id', call =>
  viewOf(recordOf(call, call.query.id)),
)
route('GET', '/quv-pla/supervision/getViolation/id', call =>
  violationsOf(recordOf(call, call.query.id)).map(withoutPhotos),
)
route('GET', '/quv-pla/supervisionCommand/checkPlan/planId', ({ world, query }) => {
  const day = fieldworkOf(world).days.find(each => each.id === query.planId)
  const result = !!day && !['REVOKED', 'PAUSED'].includes(day.state)
  return { result, message: result ? '' : '该作业已取消或停工' }
})

/** What both ways of writing a record down have in common. */
function written(call: Call): Json {
  const { body, world } = call
  const times = [body.beginTime, body.endTime, body.supervisionDate]
  if (!times.every(time => /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(String(time)))) refuse(400, '时间格式错误')
  if (!cadresOf(world).some(({ id }) => id === body.leaderCardId)) refuse(400, '督导领导不存在')
  checkFiles(call, body.attachmentId, ...violationsOf(body).map(violation => violation.attachmentIds))
  const { attachmentId, ...record } = body
  return { ...record, attachmentIds: attachmentId }
}

route('POST', '/quv-pla/supervisionCommand/submitSupervisionRecord', call => {
  const { body, world } = call
  const { records, supervisions } = fieldworkOf(world)
  const known = records.find(record => record.id === body.id)
  if (known?.state === 1) refuse(400, '该督导记录已提交')
  const record = known ?? ({ id: newId('B6') } as SupervisionRecord)
  const violationList = fileViolations(call, body.violationList, { planId: body.planId })
  Object.assign(record, written(call), { id: record.id, state: 1, violationList })
  if (!known) records.push(record)
  const plan = supervisions.find(each => each.id === record.supervisionId)
  if (plan) plan.state = 'DONE'
  return { success: true, message: '提交成功' }
})
route('POST', '/quv-pla/supervisionCommand/updateSupervisionRecord', call => {
  const record = recordOf(call, call.body.id)
  if (record.state !== 1) refuse(400, '该督导记录未提交')
  const { violationList } = record
  Object.assign(record, written(call), { state: 1, violationList })
  return { success: true }
})
route('GET', '/quv-pla/supervisionCommand/deleteSupervisionRecord/id', call => {
  const { records } = fieldworkOf(call.world)
  records.splice(records.indexOf(recordOf(call, call.query.id)), 1)
  return { success: true, message: '删除成功' }
})

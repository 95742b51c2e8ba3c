import { addDays, parseDate } from '../../src/common/public/dates'
import { refuse, route, type Call, type Json } from '../server/routes'
import { addDictionaries } from '../world/dictionaries'
import { fieldworkOf, type SupervisionRecord } from '../world/fieldwork'
import { newId } from '../world/workflow'
import { checkFiles } from './files'
import { pageOf } from './people'
import { fileViolations } from './violations'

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
  const found = pageOf(rows, query)
  return {
    ...found,
    items: found.items.map(row => {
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
route('GET', '/quv-pla/supervision/detail/supervisionRecord/id', recordOf)
route('GET', '/quv-pla/supervisionCommand/checkPlan/planId', ({ world, query }) => {
  const day = fieldworkOf(world).days.find(each => each.id === query.planId)
  const result = !!day && !['REVOKED', 'PAUSED'].includes(day.state)
  return { result, message: result ? '' : '该作业已取消或停工' }
})

route('POST', '/quv-pla/supervisionCommand/submitSupervisionRecord', call => {
  const { body } = call
  const violations = (body.violationList ?? []) as Json[]
  checkFiles(call, body.attachmentId, ...violations.map(violation => violation.attachmentIds))
  const { records } = fieldworkOf(call.world)
  const known = records.find(record => record.id === body.id)
  const record = known ?? ({ id: newId('B6') } as SupervisionRecord)
  if (!known) records.push(record)
  const found = [
    ...((record.violationList as Json[] | undefined) ?? []),
    ...fileViolations(call, violations, { planId: body.planId }),
  ]
  Object.assign(record, body, {
    id: record.id,
    state: 1,
    attachmentIds: body.attachmentId,
    violationList: found,
    violationNum: found.length,
  })
  return { success: true, message: '提交成功' }
})
route('GET', '/quv-pla/supervisionCommand/deleteSupervisionRecord/id', call => {
  const { records } = fieldworkOf(call.world)
  records.splice(records.indexOf(recordOf(call)), 1)
  return { success: true, message: '删除成功' }
})

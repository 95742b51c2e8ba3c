/*
 * Keeps the violations that headquarters found and moves them through appeal and correction. Each
 * step checks the request against businessStatus, runs a complete workflow through answer, and
 * only then changes the record. A record in 01 or 06 can be appealed, which ends in 04; from 04,
 * 06 or 09 it can be corrected, which ends in 10, where neither step is accepted any more. The
 * other routes and the SRP_DATA_VIOLATION model read the same records.
 */
import { refuse, route, type Call, type Json } from '../server/routes'
import { addDictionaries } from '../world/dictionaries'
import { leaderViolationsOf, type LeaderViolation } from '../world/leaderViolations'
import { commit, draft, end, timeOf } from '../world/workflow'
import { checkFiles } from './files'
import { pageOf } from './people'
import { addModel } from './statistics'
import { decidersOf } from './workflow'

/**
 * Pairs of code and word, divided by ';'. The codes are the values that businessStatus takes
 * below, so changing one here means changing the checks and assignments too.
 */
const statuses = '01 已下发;03 申诉审核中;04 申诉未通过;06 待处理;09 整改退回;10 已办结'
const natures = '01 Ⅰ类严重违章;02 Ⅱ类严重违章;03 一般违章'
const levels = '01 行为违章;02 管理违章'
addDictionaries('plan', {
  SRP_VIOLATION_STATUS: statuses,
  SRP_VIOLATION_NATURE: natures,
  SRP_VIOLATION_LEVEL: levels,
  SRP_CHECK_LEVEL: '01 总部;02 分部',
  SRP_VIOLATIONFILE_FROM: '01 现场督查;02 远程督查',
})

/**
 * Callers send the id under either of two names, and both are compared with violationfileId. The
 * result is the stored record, so changes to it last.
 */
const found = ({ world, query }: Call): LeaderViolation =>
  leaderViolationsOf(world).find(each =>
    [query.violationId, query.violationfileId].includes(each.violationfileId),
  ) ?? refuse(404, '违章档案不存在')

route('GET', '/quv-pla/leader/violations/violationId', call => {
  // The corrections have a route of their own, and the two inner statuses are kept out of the
  // answer.
  const { corrections: _, violationStatus: _status, appealStatus: _appeal, ...record } = found(call)
  return record
})
route('GET', '/quv-pla/leader/violations/violationfileId/queryList', call => found(call).corrections)
// Picks five fields by name, so a field added to the record later does not appear here by itself.
route('GET', '/quv-pla/leader/violators/_exposure', ({ world, query }) =>
  pageOf(
    leaderViolationsOf(world).map(
      ({ violationfileId, violationStaff, violationDate, violationContent, violationPhoto }) => ({
        violationfileId,
        violationStaff,
        violationDate,
        violationContent,
        violationPhoto,
      }),
    ),
    query,
  ),
)

// BUSINESS_STATUS has no dictionary as a field, so its filter names one in a pair; the other
// filters go by the name alone.
addModel<LeaderViolation>('SRP_DATA_VIOLATION', {
  records: ({ world }) => leaderViolationsOf(world),
  fields: {
    VIOLATIONFILE_ID: ['', each => each.violationfileId],
    IS_PROVINCE: ['', each => (each.violationStaffId ? '1' : '0')],
    VIOLATION_ORG_ID: ['', each => each.violationOrgId],
    VIOLATION_STAFF_ID: ['', each => each.violationStaffId],
    VIOLATION_STATUS: ['', each => each.violationStatus],
    VIOLATION_APPEAL_STATUS: ['', each => each.appealStatus],
    APPEAL_TIME: ['', each => each.appealTime],
    VIOLATION_CONTENT: ['违章内容', each => each.violationContent],
    VIOLATION_ORG: ['违章单位名称', each => each.violationOrg],
    VIOLATION_STAFF: ['违章人员名称', each => each.violationStaff],
    VIOLATION_DATE: ['违章日期', each => each.violationDate, 'date'],
    VIOLATION_NATURE: ['违章类别', each => each.violationNature, 'SRP_VIOLATION_NATURE'],
    VIOLATION_LEVEL: ['违章性质', each => each.violationLevel, 'SRP_VIOLATION_LEVEL'],
    VIOLATIONFILE_FROM: ['违章来源', each => each.violationfileFrom, 'SRP_VIOLATIONFILE_FROM'],
    // The app has the words for this one.
    BUSINESS_STATUS: ['业务状态', each => each.businessStatus],
  },
  filters: ['VIOLATION_DATE', 'VIOLATION_NATURE', ['BUSINESS_STATUS', 'SRP_VIOLATION_STATUS']],
})

/** Headquarters answers at once: it stands by what it found, and is content with what was done about it. */
function answer(call: Call, defineKey: string, approves: boolean, msg: string): void {
  const { world, body, person, now } = call
  // The workflow receives a copy of the violation without its corrections, taken before the caller
  // changes the status.
  const { corrections: _, ...violation } = found(call)
  // The order is fixed: the draft makes the command, commit hands it to the deciders, and end
  // closes it with the verdict, all at the same moment.
  const command = draft(world, defineKey, body, violation, person.id, now)
  commit(command, decidersOf(world, defineKey), now)
  end(command, approves ? '同意' : '拒绝', now, msg)
}
/**
 * The statuses here are the codes that allow the step, and hide the dictionary text of the same
 * name. Nothing has been written yet when one of these checks refuses.
 */
const check = (call: Call, text: unknown, statuses: string[]) => {
  checkFiles(call, call.body.attachmentIds)
  if (!text) refuse(400, '说明不能为空')
  if (!statuses.includes(found(call).businessStatus)) refuse(400, '当前状态不能进行该操作')
}

route('POST', '/quv-pla/leader/violations/violationId/_appeal', call => {
  const { body, now } = call
  const violation = found(call)
  check(call, body.reason, ['01', '06'])
  // A violation can be appealed once: appealTime is set below and nothing here clears it.
  if (violation.appealTime) refuse(400, '该违章已申诉')
  const comment = '现场视频清楚，申诉理由不成立'
  answer(call, 'VIOLATION_APPEAL_LEADER', false, comment)
  const { appealHandler, appealHandlerId, appealHandlerOrg, appealHandlerTel } = body
  // Goes through found's stored record, so every later read sees it. The appeal is answered at
  // once, so the record goes straight to 04 and never rests in 03; from 04 a correction is
  // possible.
  Object.assign(violation, {
    appealHandler,
    appealHandlerId,
    appealHandlerOrg,
    appealHandlerTel,
    appealTime: timeOf(now),
    appealExamineTime: timeOf(now),
    appealRejectP: '总部督查三组',
    refuseReviewComments: comment,
    businessStatus: '04',
    appealStatus: '04',
  })
  return { success: true, message: '提交成功' }
})
route('POST', '/quv-pla/leader/violations/violationId/_correct', call => {
  const { body, now } = call
  const violation = found(call)
  // 01 is not enough for a correction, but an appeal from 01 leads to 04, which is.
  check(call, body.content, ['04', '06', '09'])
  answer(call, 'VIOLATION_CORRECT_LEADER', true, '整改到位')
  const entry: Json = {
    correctHandler: body.correctHandler,
    correctHandlerId: body.appealHandlerId,
    violationCorrectReason: body.content,
    correctTime: timeOf(now),
    refuseCorrectComments: '整改到位',
    correctExamineTime: timeOf(now),
  }
  // Added to the end, so the list runs from the oldest correction to the newest.
  violation.corrections.push(entry)
  violation.businessStatus = '10'
  return { success: true, message: '提交成功' }
})

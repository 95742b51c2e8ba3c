/*
 * Turns inspections and their findings into three statistics models: one record per inspection,
 * one per violation and one per violator. Each record starts as a Visit, which joins an inspection
 * to the day it looked at; a Finding adds one violation to that, and the last model adds one
 * violator. Because each step only widens the record, the field readers written for a Visit serve
 * all three models. Records are derived from the world whenever a model asks for them, and nothing
 * is stored here.
 */
import type { Call, Json } from '../server/routes'
import { fieldworkOf, type Day, type Inspection } from '../world/fieldwork'
import { workplaceOf } from '../world/teams'
import { inspectionOf, violationsOf, type Violation, type Violator } from '../world/violations'
import { specialityWords, yesNo } from './planFigures'
import { addModel, type Field } from './statistics'

const kinds = {
  BY_SELF: '到岗到位安全检查',
  BY_SAFETY: '现场安全督察(三级安全督察)',
  BY_PRODUCE: '安全生产巡查',
  BY_SEASON: '季节性安全检查',
  BY_SPECIAL: '专项安全检查',
  BY_STRAIGHT: '综合性安全督察(“四不两直”安全督察)',
  BY_FAR: '远程安全检查',
  BY_VIDEO: '视频履责',
  BY_PANGTSA: '班组自查',
}

/** An inspection, the day's work that it looked at, and what it found. */
interface Visit {
  visit: Inspection
  day?: Day
  place: string
  violations: Violation[]
}
/**
 * An inspection need not belong to a day: when planId matches none, day stays undefined and
 * readers must use day?. The place is the inspection's own coveGroupPath if it has one, then the
 * day's workplace, then ''. Missing violations become an empty list, so callers can count without
 * checking.
 */
const visitIn = ({ world }: Call, visit: Inspection): Visit => {
  const day = fieldworkOf(world).days.find(({ id }) => id === visit.planId)
  return {
    visit,
    day,
    place: String(visit.coveGroupPath ?? (day ? workplaceOf(world, day) : '')),
    violations: (visit.violations ?? []) as Violation[],
  }
}
/**
 * Counts entries, not people: somebody named in two violations of one visit appears twice.
 */
const violatorsIn = ({ violations }: Visit) => violations.flatMap(({ violators }) => violators)
/**
 * What the inspection itself recorded goes before the day's plan; only the risk level comes from
 * the day alone. With satisfies the keys stay known while each reader is checked against Visit.
 */
const common = {
  RISK_LEVEL: ['风险等级', ({ day }) => day?.riskLevel, 'RiskLevel'],
  SPECIALITY: ['专业', ({ visit, day }) => visit.speciality ?? day?.speciality, specialityWords()],
  CONTENT: ['工作内容', ({ visit, day }) => visit.content ?? day?.content],
  LOCATION: ['工作地点', ({ visit, day }) => visit.location ?? day?.location],
} satisfies Record<string, Field<Visit>>

addModel<Visit>('PLA_INSPECTION', {
  records: call => fieldworkOf(call.world).inspections.map(visit => visitIn(call, visit)),
  place: ({ place }) => place,
  fields: {
    ID: ['', ({ visit }) => visit.id],
    PERSON_NAME: ['检查人', ({ visit }) => visit.inspectors.map(({ personName }) => personName).join('、')],
    DATE_: ['检查日期', ({ visit }) => visit.date, 'date'],
    TYPE: ['检查类型', ({ visit }) => visit.type ?? 'BY_SELF', kinds],
    STATE: ['执行状态', ({ visit }) => visit.state, { NOT_STARTED: '未开始', COMPLETED: '已执行' }],
    PERSON_GROUP_PATH_NAME: ['检查单位', ({ visit }) => visit.personGroupName],
    COVER_GROUP_NAME: ['被查单位', ({ visit, day }) => visit.coverGroupName ?? day?.groupPathName],
    VIOLATION_COUNT: ['违章数', ({ violations }) => violations.length],
    VIOLATOR_COUNT: ['违章人数', visit => violatorsIn(visit).length],
    ...common,
    PLANNED: ['', ({ visit }) => !!visit.planned, yesNo],
    HAS_VIOLATION: ['', ({ violations }) => violations.length > 0, yesNo],
  },
  filters: ['DATE_', 'TYPE', 'STATE', 'RISK_LEVEL', 'SPECIALITY'],
  sums: {
    // Three visits with 0, 1 and 4 violations give COUNT 3, VIOLATION_COUNT 5 and
    // COUNT_ON_VIOLATION 2.
    COUNT: () => 1,
    VIOLATION_COUNT: ({ violations }) => violations.length,
    // Adds 1 for a visit however many violations it found, which makes it the counterpart of COUNT
    // in RATE_ON_VIOLATION.
    COUNT_ON_VIOLATION: ({ violations }) => Number(violations.length > 0),
    VIOLATOR_COUNT: visit => violatorsIn(visit).length,
  },
  rates: { RATE_ON_VIOLATION: ['COUNT_ON_VIOLATION', 'COUNT'] },
})

interface Finding extends Visit {
  violation: Violation
}
const findings = (call: Call): Finding[] =>
  violationsOf(call.world).flatMap(violation => {
    const visit = inspectionOf(call.world, violation)
    // flatMap drops the empty array, so a violation whose inspection cannot be found yields no
    // record at all.
    return visit ? { ...visitIn(call, visit), violation } : []
  })
/**
 * Makes a reader for one field of the violation. It asks for no more than a violation, so it fits
 * findings with or without a violator.
 */
const told = (name: string) => (finding: { violation: Json }) => finding.violation[name]
/**
 * TYPE is the violation's own type here, while in PLA_INSPECTION it is the kind of inspection,
 * which is called INSPECTION_TYPE in these records. A violation without a source counts as '1'.
 */
const finding = {
  DESCRIPTION: ['违章内容', told('description')],
  INSPECTION_TYPE: ['检查类型', told('inspectionType'), kinds],
  INSPECTION_METHOD: ['执规方式', told('inspectionMethod'), 'InspectionMethod'],
  TYPE: ['违章程度', told('type'), 'ViolationType'],
  CHARACTER: ['违章性质', told('character'), 'ViolationCharacter'],
  CATEGORY: ['违章类别', told('category'), 'ViolationCategory'],
  SOURCE: ['违章来源', ({ violation }) => violation.source ?? '1', 'ViolationSource'],
  DATE_: ['检查日期', ({ visit }) => visit.date, 'date'],
  COVER_GROUP_NAME: ['被查单位', ({ visit, day }) => visit.coverGroupName ?? day?.groupPathName],
  ...common,
} satisfies Record<string, Field<Finding>>

addModel<Finding>('PLA_VIOLATION', {
  records: findings,
  place: ({ place }) => place,
  fields: { ID: ['', ({ violation }) => violation.id], ...finding },
  filters: ['DATE_', 'INSPECTION_TYPE', 'TYPE', 'RISK_LEVEL', 'SPECIALITY'],
  sums: { COUNT: () => 1 },
})
addModel<Finding & { violator: Violator }>('PLA_VIOLATOR', {
  // A violation with three violators becomes three records and one with none becomes none, so
  // COUNT counts violators here, not violations.
  records: call =>
    findings(call).flatMap(each => each.violation.violators.map(violator => ({ ...each, violator }))),
  place: ({ place }) => place,
  fields: {
    PERSON_NAME: ['违章人员', ({ violator }) => violator.personName],
    RECORDER_NAME: ['登记人', ({ violation }) => violation.recorderName],
    PERSON_ID: ['', ({ violator }) => violator.personId],
    VIOLATION_ID: ['', ({ violation }) => violation.id],
    ...finding,
    STATE: ['处理状态', ({ violator }) => violator.state, 'ViolatorState'],
    DEDUCTED: ['扣分', ({ violator }) => violator.deducted],
    FINES: ['罚款', ({ violator }) => violator.fines],
  },
  filters: ['DATE_', 'STATE', 'RISK_LEVEL'],
  sums: { COUNT: () => 1 },
})

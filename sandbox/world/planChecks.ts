import { formatDate } from '../../src/common/public/dates'
import { refuse } from '../server/routes'
import type { World } from '.'
import type { Row } from './workflow'

const required: [member: string, message: string][] = [
  ['beginTime', '计划开始时间不能为空'],
  ['endTime', '计划结束时间不能为空'],
  ['location', '作业地点不能为空'],
  ['content', '作业内容不能为空'],
  ['directorId', '工作负责人不能为空'],
  ['speciality', '专业不能为空'],
  ['workType', '作业类型不能为空'],
  ['workers', '工作班成员不能为空'],
]
const isEmpty = (value: unknown) => value == null || value === '' || (Array.isArray(value) && !value.length)
const rows = (value: unknown) => (value ?? []) as Row[]

/** How dangerous the worst day of a plan is: 1 is the highest risk. */
export const levelOf = ({ dailyRisks, riskLevel }: Row): number =>
  Math.min(
    ...(rows(dailyRisks).length ? rows(dailyRisks) : [{ riskLevel }]).map(day => Number(day.riskLevel)),
  )

/** How dangerous the steps of a day with this level are. */
export const procedureRisk = (level: unknown): string => (Number(level) <= 3 ? '01' : '03')

/** Refuses a plan that can't be carried out as it is written. */
export function checkPlan({ people }: World, plan: Row): void {
  const missing = required.find(([member]) => isEmpty(plan[member]))
  if (missing) refuse(400, missing[1])
  if (String(plan.endTime) <= String(plan.beginTime)) refuse(400, '结束时间必须晚于开始时间')
  if (!people.some(person => person.id === plan.directorId)) refuse(400, '工作负责人不存在')
  const needsPapers = levelOf(plan) < 4 && !['02', '03'].includes(String(plan.workCharacter))
  if (needsPapers && [plan.tmopId, plan.surveyRecordId].some(isEmpty))
    refuse(400, '三级及以上风险作业必须上传三措一案和勘察记录')
}

/** Somebody must be present on every dangerous day that is still to come. */
export function checkAttendance(plan: Row, now: number): void {
  const today = formatDate(new Date(now))
  const attended = rows(plan.inspectors).map(inspector => String(inspector.inspectDate).slice(0, 10))
  const unattended = rows(plan.dailyRisks)
    .filter(day => Number(day.riskLevel) < 4)
    .map(day => String(day.effectiveTime).slice(0, 10))
    .find(date => date >= today && !attended.includes(date))
  if (unattended) refuse(400, `${unattended}为高风险作业必须安排到岗到位人员`)
}

/*
 * Turns a plan and the situation it is sent in into a list of checks, each with the card, field
 * and toast that belong to it. planChecks first works out the values the conditions share and then
 * returns all checks with their when already decided. Nothing stops at the first mistake here;
 * whoever reads the list picks the first that applies. Which parts a kind of work requires is
 * decided by the helpers from rules and days.
 */
import { formatDate } from '@/common/public/dates'
import type { Check } from '@/composables/useAction'
import { today } from '@/platform/clock'
import { levelOf, unattendedDay } from './days'
import { isAudit, type Mode, type PlanData } from './record'
import { needsContractors, needsDocuments, needsEquipmentOwner, needsProjectCode, showsName } from './rules'

/** The cards of the form, from top to bottom. */
export type Card = 'time' | 'place' | 'people' | 'kind' | 'risk' | 'papers' | 'units' | 'more'

/**
 * loadedBegin counts only in mode 1, and approves only in a mode for which isAudit holds.
 */
export interface Situation {
  mode: Mode
  /** The begin time as it was loaded; the server has agreed to it. */
  loadedBegin?: string
  /** The plan is not only saved but approved. */
  approves?: boolean
}

/** What is wrong with a plan, in the order in which it is told, and where on the form it can be mended. */
export function planChecks(
  plan: PlanData,
  { mode, loadedBegin, approves = false }: Situation,
): (Check & { card: Card })[] {
  const { beginTime, endTime, speciality } = plan
  // Falsy when there are no days, which the check for 作业风险等级 relies on.
  const level = levelOf(plan.dailyRisks)
  // Times are compared as strings, which works because the year comes first and all parts have a
  // fixed width. now therefore needs the same format as the plan's times, down to the minute.
  const now = formatDate(today(), 'yyyy-MM-dd HH:mm')
  // In mode 1 a begin left as it was loaded may lie in the past, but a changed one may not. At
  // 07:30 a loaded 07:00 passes, while moving it to 07:10 is refused. Other modes don't compare
  // the begin with the clock.
  const isNewTime = mode === '0' || (mode === '1' && beginTime !== loadedBegin)
  const needsPapers = needsDocuments(plan, level)
  // Holds the day itself and not just true, because the toast names its date. The toast is built
  // even when the check doesn't apply, hence the condition inside its text.
  const unattended =
    approves && isAudit(mode) && unattendedDay(plan.dailyRisks, plan.inspectors, now.slice(0, 10))
  // Two ids that are both empty are equal as well; the first condition leaves that case to the
  // checks for a missing unit.
  const sameUnit = !!plan.managementUnitId && plan.managementUnitId === plan.constructionUnitId

  // The order carries meaning. Two empty times are also equal, and an empty end sorts before any
  // begin, so the check for missing times has to come first. The cards don't follow one another
  // strictly: attendance belongs to risk but is told after the papers.
  return [
    { card: 'time', when: !beginTime || !endTime, field: '计划结束时间', toast: '请选择计划时间' },
    { card: 'time', when: beginTime === endTime, field: '计划结束时间', toast: '开始时间不能等于结束时间' },
    { card: 'time', when: endTime < beginTime, field: '计划结束时间', toast: '结束时间不能早于开始时间' },
    {
      card: 'time',
      when: isNewTime && beginTime < now,
      field: '计划开始时间',
      toast: '开始时间不能早于当前时间',
    },
    { card: 'place', when: !plan.location.trim(), field: '作业地点', toast: '请输入作业地点' },
    { card: 'place', when: !plan.content.trim(), field: '作业内容', toast: '请填写作业内容' },
    { card: 'people', when: !plan.directorId, field: '负责人', toast: '请选择工作负责人' },
    { card: 'kind', when: !speciality, field: '专业', toast: '请选择专业' },
    { card: 'kind', when: !plan.workType, field: '作业类型', toast: '请选择作业类型' },
    {
      card: 'kind',
      when: speciality === '04' && !plan.signerId,
      field: '工作票签发人/派工人',
      toast: '请选择工作票/派工单签发人',
    },
    {
      card: 'kind',
      when: speciality !== '08' && !plan.workCharacter,
      field: '工作性质',
      toast: '请选择工作性质',
    },
    {
      card: 'kind',
      when: showsName(plan) && !plan.plaAbstract.trim(),
      field: '作业名称',
      toast: '请输入作业名称',
    },
    { card: 'risk', when: !plan.gridRiskLevel, field: '电网风险等级', toast: '请选择电网风险等级' },
    { card: 'risk', when: !level, field: '作业风险等级', toast: '请选择作业风险等级' },
    { card: 'risk', when: !plan.voltage, field: '电压等级', toast: '请选择电压等级' },
    { card: 'risk', when: !plan.electricMode, field: '停电类型', toast: '请选择停电类型' },
    {
      card: 'papers',
      when: needsPapers && !plan.tmopId.length,
      field: '三措一案',
      toast: '请选择三措一案图片',
    },
    {
      card: 'papers',
      when: needsPapers && !plan.surveyRecordId.length,
      field: '勘察记录',
      toast: '请选择勘察记录图片',
    },
    {
      card: 'risk',
      when: unattended,
      field: '到岗到位',
      toast: `${unattended ? unattended.effectiveTime : ''}为高风险作业必须安排到岗到位人员`,
    },
    { card: 'people', when: !plan.personNameList.length, field: '工作班成员', toast: '请选择工作班成员' },
    {
      card: 'units',
      when: needsEquipmentOwner(plan) && (!plan.equipmentOwnerId || !plan.equipmentOwnerPathName),
      field: '设备运维部门',
      toast: '请选择设备运维部门',
    },
    {
      card: 'units',
      when: !plan.managementUnitId || !plan.managementUnitName,
      field: '作业组织（建管）单位',
      toast: '请选择作业组织（建管）单位',
    },
    {
      card: 'units',
      when: !plan.constructionUnitId || !plan.constructionUnitName,
      field: '作业实施（施工）单位',
      toast: '请选择作业实施（施工）单位',
    },
    {
      card: 'units',
      when: mode === '0' && sameUnit,
      field: '作业实施（施工）单位',
      toast: '作业组织(建管)单位和作业实施(施工)单位不能选择相同的单位!',
    },
    {
      card: 'units',
      when: needsContractors(plan) && (!plan.subOrganizationId || !plan.supervisionUnitId),
      field: '分包单位',
      toast: '分包单位或监理单位不能为空',
    },
    {
      card: 'kind',
      when: needsProjectCode(plan) && !plan.projectCode,
      field: '工程编号',
      toast: '请选择工程编号',
    },
  ]
}

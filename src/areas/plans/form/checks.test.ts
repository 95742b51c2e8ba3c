/*
 * Tests the checks of the plan form and its list of days, with the clock set to 2026-12-22 07:30.
 * A valid plan is the base: each row of the table changes it and names the toast that must come
 * first, or undefined if the plan must still pass. The last test covers how dayList takes over
 * what was stored for a day.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { mediaTypes } from '@/common/media'
import { planChecks, type Situation } from './checks'
import { dayList, storedDays, withLevel } from './days'
import { planOf, type PlanData } from './record'

const photo = { type: mediaTypes.photo, fileId: 'f1' }
/**
 * Built anew for each case, because the changes write into it. It has to pass every check, or a
 * row would meet a complaint other than its own. It begins at 08:00, half an hour after the mocked
 * time.
 */
const valid = (): PlanData => ({
  ...planOf({
    beginTime: '2026-12-22 08:00',
    endTime: '2026-12-23 18:00',
    location: '东线 23 号杆',
    content: '更换熔断器',
    directorId: 'P1',
    speciality: '03',
    workType: '0301',
    workCharacter: '01',
    plaAbstract: '更换熔断器',
    voltage: '02',
    electricMode: 'POWER_CUT_WORKING',
    managementUnitId: 'U1',
    managementUnitName: '云溪供电公司',
    constructionUnitId: 'U2',
    constructionUnitName: '配电运检部',
  }),
  personNameList: [{ id: 'P2', name: '林小川' }],
  dailyRisks: dayList('2026-12-22 08:00', '2026-12-23 18:00', [], 5),
})

// This constructor counts months from 0, so 11 is December.
beforeEach(() => {
  vi.useFakeTimers()
  vi.setSystemTime(new Date(2026, 11, 22, 7, 30))
})

/**
 * Takes the first check that applies, so the table fixes the order of the checks as well as their
 * conditions. The mode is 0 unless a row says otherwise.
 */
const told = (change: (plan: PlanData) => unknown, situation: Partial<Situation> = {}) => {
  const plan = valid()
  change(plan)
  return planChecks(plan, { mode: '0', ...situation }).find(check => check.when)?.toast
}
/**
 * At level 3 the papers become required, except with the work character 02, as the table shows.
 */
const raise = (plan: PlanData) => (plan.dailyRisks = plan.dailyRisks.map(day => withLevel(day, 3)))
/**
 * With both papers in place, the check for attendance is the next that can speak up.
 */
const withPapers = (plan: PlanData) => {
  raise(plan)
  Object.assign(plan, { tmopId: [photo], surveyRecordId: [photo] })
}

// A row must satisfy the checks before the one it aims at: the one for 勘察记录 first supplies tmopId.
// Neighbouring rows mark the limits: a begin of 07:29 is refused and 07:30 passes. A begin of
// 07:00 is refused in mode 1 unless it was loaded that way, and passes in mode 2.
it.each<[string | undefined, (plan: PlanData) => unknown, Partial<Situation>?]>([
  [undefined, () => 0],
  ['请选择计划时间', plan => (plan.endTime = '')],
  ['开始时间不能等于结束时间', plan => (plan.endTime = plan.beginTime)],
  ['结束时间不能早于开始时间', plan => (plan.endTime = '2026-12-22 07:59')],
  ['开始时间不能早于当前时间', plan => (plan.beginTime = '2026-12-22 07:29')],
  [undefined, plan => (plan.beginTime = '2026-12-22 07:30')],
  ['开始时间不能早于当前时间', plan => (plan.beginTime = '2026-12-22 07:00'), { mode: '1' }],
  [undefined, plan => (plan.beginTime = '2026-12-22 07:00'), { mode: '1', loadedBegin: '2026-12-22 07:00' }],
  [undefined, plan => (plan.beginTime = '2026-12-22 07:00'), { mode: '2' }],
  ['请输入作业地点', plan => (plan.location = ' ')],
  ['请填写作业内容', plan => (plan.content = '')],
  ['请选择工作负责人', plan => (plan.directorId = '')],
  ['请选择专业', plan => (plan.speciality = '')],
  ['请选择作业类型', plan => (plan.workType = '')],
  ['请选择工作票/派工单签发人', plan => (plan.speciality = '04')],
  ['请选择工作性质', plan => (plan.workCharacter = '')],
  [undefined, plan => Object.assign(plan, { speciality: '08', workType: '0801', workCharacter: '' })],
  ['请输入作业名称', plan => (plan.plaAbstract = '')],
  [undefined, plan => Object.assign(plan, { workCharacter: '02', plaAbstract: '' })],
  ['请选择电网风险等级', plan => (plan.gridRiskLevel = '')],
  ['请选择作业风险等级', plan => (plan.dailyRisks = [])],
  ['请选择电压等级', plan => (plan.voltage = '')],
  ['请选择停电类型', plan => (plan.electricMode = '')],
  ['请选择三措一案图片', raise],
  ['请选择勘察记录图片', plan => (raise(plan), (plan.tmopId = [photo]))],
  [undefined, plan => (raise(plan), (plan.workCharacter = '02'))],
  ['2026-12-22为高风险作业必须安排到岗到位人员', withPapers, { mode: '2', approves: true }],
  [undefined, withPapers, { mode: '2' }],
  ['请选择工作班成员', plan => (plan.personNameList = [])],
  ['请选择设备运维部门', plan => Object.assign(plan, { speciality: '01', workType: '0101' })],
  ['请选择作业组织（建管）单位', plan => (plan.managementUnitId = '')],
  ['请选择作业实施（施工）单位', plan => (plan.constructionUnitName = '')],
  [
    '作业组织(建管)单位和作业实施(施工)单位不能选择相同的单位!',
    plan => (plan.constructionUnitId = plan.managementUnitId),
  ],
  [undefined, plan => (plan.constructionUnitId = plan.managementUnitId), { mode: '1' }],
  [
    '分包单位或监理单位不能为空',
    plan =>
      Object.assign(plan, { workType: '0305', equipmentOwnerId: 'D1', equipmentOwnerPathName: '运检部' }),
  ],
  ['请选择工程编号', plan => (plan.projectType = '01')],
])('tells %s first', (toast, change, situation) => {
  expect(told(change, situation)).toBe(toast)
})

it('keeps what was set for days that stay, and gives new ones the usual level', () => {
  // The stored days come newest first and with a time; the result must run by date and hold dates
  // alone.
  const stored = storedDays([
    { effectiveTime: '2026-12-23 00:00:00', riskLevel: 3, proceduresIds: ['G1'] },
    { effectiveTime: '2026-12-22 00:00:00', riskLevel: 4 },
  ])
  // The span lasts 26 hours but touches three calendar days, and each gets an entry. Nothing is
  // stored for 2026-12-24, so it takes the level 5 passed in.
  const days = dayList('2026-12-22 23:00', '2026-12-24 01:00', stored, 5)
  expect(days.map(day => [day.effectiveTime, day.riskLevel, day.proceduresIds, day.isHighRisk])).toEqual([
    ['2026-12-22', 4, [], false],
    ['2026-12-23', 3, ['G1'], true],
    ['2026-12-24', 5, [], false],
  ])
  // A span that ends before it begins gives an empty list, not an error.
  expect(dayList('2026-12-24 01:00', '2026-12-22 23:00', stored, 5)).toEqual([])
})

/*
 * Describes the detail page of a plan as data: detailHead gives the title, place, risk and state
 * at the top, detailCards the titled groups of fields below. The helpers line, half and yesNo
 * build the field shapes that recur. A field gets its content from a key, a value function, a list
 * of people or a named slot.
 */
import { getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import type { CardHead, Field } from '@/components/card/fields'
import { same } from '@/common/code'
import type { DailyPlan } from '@/common/records'
import { toneOfWork } from '@/common/stages'

type PlanField = Field<DailyPlan>
const line = (label: string, key: string, more: Partial<PlanField> = {}): PlanField => ({
  label,
  key,
  ...more,
})
/**
 * Without a third argument dict stays undefined, as for environmentRisk.
 */
const half = (label: string, key: string, dict?: string): PlanField =>
  line(label, key, { dict, half: true, none: '无' })
/**
 * Goes by truthiness, so a missing flag reads 否 just like a false one.
 */
const yesNo = (label: string, key: string): PlanField => ({
  label,
  half: true,
  value: plan => (plan[key] ? '是' : '否'),
})

/**
 * The flag chooses between the state of the whole plan and that of the day. Text and tone each
 * make this choice, and both have to follow the same state, or the colour would contradict the
 * words.
 */
export const detailHead = (ofWhole: boolean): CardHead<DailyPlan> => ({
  title: plan => plan.content,
  // Times are cut to the minute: 2026-12-20 08:00:00 becomes 2026-12-20 08:00. A missing time
  // leaves its side of the tilde blank.
  where: plan => [
    plan.location,
    [plan.beginTime, plan.endTime].map(time => time?.slice(0, 16) ?? '').join(' ~ '),
  ],
  risk: plan => plan.riskLevel,
  state: plan => ({
    text: ofWhole
      ? getZQGloPlaDicTitle('WholePlanState', plan.stateWhole as string)
      : getZQGloPlaDicTitle('DailyAllPlanState', plan.state),
    tone: toneOfWork(ofWhole ? (plan.stateWhole as string) : plan.state),
  }),
})

/** The cards below it, from what one looks for first to what one seldom needs. */
export const detailCards: { title: string; fields: PlanField[] }[] = [
  {
    title: '作业',
    fields: [
      {
        label: '负责人',
        people: ({ directorId, directorName }) => [{ id: directorId, name: directorName }],
      },
      { label: '班组成员', slot: 'workers' },
      { label: '票号', slot: 'tickets' },
    ],
  },
  {
    title: '风险与类型',
    fields: [
      half('环境风险', 'environmentRisk'),
      {
        label: '电网风险',
        half: true,
        dict: 'SRP_GRIDRISK_LEVEL',
        // The fallback uses || and not ??, so an empty string gives '09' as well as a missing
        // value does.
        value: plan => plan.gridRiskLevel || '09',
      },
      half('电压等级', 'voltage', 'Voltage'),
      half('停电类型', 'electricMode', 'WorkElectricMode'),
      half('数据来源', 'dataSource', 'PlanDataSource'),
      yesNo('抢修计划', 'rushRepair'),
      yesNo('周计划', 'hasWeeklyPlan'),
      half('专业', 'speciality', 'Speciality'),
      half('作业类型', 'workType', 'WorkType'),
      half('项目类型', 'projectType', 'ProjectType'),
      half('工作性质', 'workCharacter', 'WorkCharacter'),
      line('作业名称', 'plaAbstract', {
        // Both conditions must hold, so the name is left out for 02 as well as for 03.
        when: plan => !same(plan.workCharacter, '02') && !same(plan.workCharacter, '03'),
      }),
    ],
  },
  {
    title: '单位',
    fields: [
      line('单位', 'unitName', { none: '无' }),
      line('班组', 'groupName', { none: '无' }),
      line('作业组织（建管）单位', 'managementUnitName', { none: '无' }),
      line('作业实施（施工）单位', 'constructionUnitName', { none: '无' }),
      line('分包单位', 'subOrganizationName', { none: '无' }),
      line('监理单位', 'supervisionUnitName', { none: '无' }),
      line('设备运维部门', 'equipmentOwnerPathName', { none: '无' }),
      line('项目名称', 'projectName', { none: '无' }),
      line('备注', 'remark', { none: '无' }),
    ],
  },
]

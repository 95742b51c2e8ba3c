import type { Field } from '@/components/card/fields'
import { same } from '@/common/code'
import type { DailyPlan } from '@/common/records'

type PlanField = Field<DailyPlan>
const line = (label: string, key: string, more: Partial<PlanField> = {}): PlanField => ({
  label,
  key,
  ...more,
})
const half = (label: string, key: string, dict?: string): PlanField =>
  line(label, key, { dict, half: true, none: '无' })
const yesNo = (label: string, key: string): PlanField => ({
  label,
  half: true,
  value: plan => (plan[key] ? '是' : '否'),
})

/** The cards of the detail page, from what one looks for first to what one seldom needs. */
export const detailCards = (ofWhole: boolean): { title: string; fields: PlanField[] }[] => [
  {
    title: '作业',
    fields: [
      { label: '票号', slot: 'tickets' },
      {
        label: '计划时间',
        value: plan => [plan.beginTime, plan.endTime].map(time => time?.slice(0, 16) ?? '').join('~\n'),
      },
      line('作业地点', 'location'),
      line('作业内容', 'content'),
      {
        label: '负责人',
        people: ({ directorId, directorName }) => [{ id: directorId, name: directorName }],
      },
      { label: '班组成员', slot: 'workers' },
      ofWhole
        ? line('执行状态', 'stateWhole', { dict: 'WholePlanState', when: plan => plan.stateWhole })
        : line('开工状态', 'state', { dict: 'DailyAllPlanState' }),
    ],
  },
  {
    title: '风险与类型',
    fields: [
      half('作业风险', 'riskLevel', 'RiskLevel'),
      half('环境风险', 'environmentRisk'),
      {
        label: '电网风险',
        half: true,
        dict: 'SRP_GRIDRISK_LEVEL',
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

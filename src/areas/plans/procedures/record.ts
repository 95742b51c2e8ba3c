import type { RiskProcedure } from '@/common/businessServiceZQ/procedures'
import { codeText } from '@/common/code'
import type { Field } from '@/components/card/fields'
import { withLevel } from '../form/days'
import type { DailyRisk } from '../form/record'

/** How dangerous a step is, and the level that it gives its day. */
const levels: Record<string, { text: string; color: string; day: number }> = {
  '01': { text: '高', color: 'var(--risk-1)', day: 3 },
  '02': { text: '中', color: 'var(--risk-3)', day: 4 },
  '03': { text: '低', color: 'var(--risk-5)', day: 5 },
}
export const levelOf = ({ riskLevel }: RiskProcedure) => levels[codeText(riskLevel)]

/** A day is as dangerous as the most dangerous of its steps. */
export const withProcedures = (day: DailyRisk, procedures: RiskProcedure[]): DailyRisk => ({
  ...withLevel(day, Math.min(5, ...procedures.map(each => levelOf(each)?.day ?? 5))),
  proceduresIds: procedures.map(each => each.id),
})

export const dayFields: Field<RiskProcedure>[] = [
  { label: '设备', key: 'deviceName' },
  { label: '专业类型', key: 'specialityCode', dict: 'Speciality' },
  { label: '工序内容', key: 'context' },
  { label: '常规后果', key: 'generalResult', dict: 'GeneralResults' },
]
export const libraryFields: Field<RiskProcedure>[] = [
  { label: '工序', key: 'context' },
  { label: '可能后果', key: 'generalResult', dict: 'GeneralResults' },
  { label: '设备', key: 'deviceName' },
  { label: '专业', key: 'specialityCode', dict: 'Speciality' },
  { label: '风险后果', key: 'otherResult' },
]
export const detailCards: { title: string; fields: Field<RiskProcedure>[] }[] = [
  {
    title: '工序风险基本信息',
    fields: [
      { label: '工序专业', key: 'specialityCode', dict: 'Speciality' },
      { label: '工序设备', key: 'deviceName' },
      { label: '工序编号', key: 'code', half: true },
      { label: '工序风险', value: step => levelOf(step)?.text, none: '无', half: true },
      { label: '工序内容', key: 'context' },
      { label: '常规后果', key: 'generalResult', dict: 'GeneralResults' },
      { label: '其他后果', key: 'otherResult' },
    ],
  },
  {
    title: '防范管控措施',
    fields: [
      { label: '风险防控措施', key: 'preventionMeasures' },
      { label: '工艺管控措施', key: 'controlMeasures' },
    ],
  },
]

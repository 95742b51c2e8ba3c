/*
 * Turns risk procedures into what a day stores and what the cards show. One table maps a step's
 * code to its wording, its tone and the level for its day; withProcedures takes the smallest of
 * these levels, while the card head and the detail cards read the wording from the same table. The
 * field lists are plain data: a key of the step, some with a dictionary name, or a function where
 * the text is computed.
 */
import type { RiskProcedure } from '@/common/businessServiceZQ/procedures'
import { codeText } from '@/common/code'
import { getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import type { CardHead, Field, Tone } from '@/components/card/fields'
import { withLevel } from '../form/days'
import type { DailyRisk } from '../form/record'

/** How dangerous a step is, and the level that it gives its day. */
const levels: Record<string, { text: string; tone: Tone; day: number }> = {
  '01': { text: '高', tone: 'bad', day: 3 },
  '02': { text: '中', tone: 'warn', day: 4 },
  '03': { text: '低', tone: 'good', day: 5 },
}
/**
 * Undefined for a code outside the table, so callers need a fallback: withProcedures then counts
 * 5, and the card head returns no state. Steps coded 02 and 01 give 4 and 3, and their day gets 3.
 */
const levelOf = ({ riskLevel }: RiskProcedure) => levels[codeText(riskLevel)]

/** A day is as dangerous as the most dangerous of its steps. */
export const withProcedures = (day: DailyRisk, procedures: RiskProcedure[]): DailyRisk => ({
  ...withLevel(day, Math.min(5, ...procedures.map(each => levelOf(each)?.day ?? 5))),
  proceduresIds: procedures.map(each => each.id),
})

export const stepHead: CardHead<RiskProcedure> = {
  title: step => step.context,
  where: step => [step.deviceName, getZQGloPlaDicTitle('Speciality', step.specialityCode)],
  state(step) {
    const level = levelOf(step)
    return level && { text: `${level.text}风险`, tone: level.tone }
  },
}
export const dayFields: Field<RiskProcedure>[] = [
  { label: '常规后果', key: 'generalResult', dict: 'GeneralResults' },
]
export const libraryFields: Field<RiskProcedure>[] = [
  { label: '可能后果', key: 'generalResult', dict: 'GeneralResults' },
  { label: '风险后果', key: 'otherResult', none: '无' },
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

/*
 * Supplies the empty values, fields and checks of two forms, one that arranges an exam and one
 * that enters its result.
 */
import { formatDate } from '@/common/public/dates'
import type { FormField } from '@/components/form/fields'
import type { Check } from '@/composables/useAction'
import { today } from '@/platform/clock'
import { isPassed, type Exam, type Paper } from './record'

/** The only way to take these exams. */
const mode = '线下考试'

export const newExam = (): Exam => ({ mode, date: '', address: '' })
/**
 * A day that the target year lacks rolls over: 29 February 2028 gives 1 March 2030.
 */
const inTwoYears = () => {
  const now = today()
  return formatDate(new Date(now.getFullYear() + 2, now.getMonth(), now.getDate()))
}
/**
 * A function, so that the date limits follow the current day at each call.
 */
export const examFields = (): FormField<Exam>[] => [
  { kind: 'text', label: '考试方式', key: 'mode', readonly: true },
  { kind: 'date', label: '考试时间', key: 'date', from: formatDate(today()), until: inTwoYears() },
  { kind: 'text', label: '考试地点', key: 'address' },
]

export const newPaper = (): Paper => ({ mode, examScore: '', photos: [] })
export const paperFields: FormField<Paper>[] = [
  { kind: 'text', label: '考试方式', key: 'mode', readonly: true },
  { kind: 'decimal', label: '考试成绩', key: 'examScore' },
  {
    kind: 'told',
    label: '是否合格',
    key: 'examScore',
    // Follows the score as typed: 89.5 shows 否, 90 shows 是.
    value: ({ examScore }) => (isPassed(examScore) ? '是' : '否'),
  },
  { kind: 'photos', label: '考试试卷', key: 'photos' },
]
/**
 * One digit is enough for the score check, so "0" passes while "" and "abc" are stopped.
 */
export const paperChecks = ({ examScore, photos }: Paper): Check[] => [
  { when: !/\d/.test(examScore), toast: '请输入正确的成绩', field: '考试成绩' },
  { when: !photos.length, toast: '请上传试卷照片', field: '考试试卷' },
]

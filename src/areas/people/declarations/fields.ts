/*
 * Describes how candidates and exam arrangements appear on cards, with the tone of a candidate's
 * state looked up by its standing.
 */
import type { CardHead, Field, Tone } from '@/components/card/fields'
import type { Candidate, Exam } from './record'

/**
 * A standing that is not listed, such as 已撤销, gets no tone.
 */
const tones: Record<string, Tone> = {
  待审核: 'warn',
  已审核: 'good',
  已驳回: 'bad',
  已拒绝: 'bad',
  待评聘: 'warn',
  已评聘: 'good',
}
export const candidateHead: CardHead<Candidate> = {
  title: ({ personName }) => personName,
  personId: ({ personId }) => personId,
  where: ({ personGroupName }) => [personGroupName],
  // Unsaved outranks the standing's own tone: 已评聘 becomes 已评聘，未保存 in busy.
  state: ({ standing, unsaved }) =>
    unsaved ? { text: `${standing}，未保存`, tone: 'busy' } : { text: standing, tone: tones[standing] },
  reason: ({ review }) => (review?.opinion ? { text: review.opinion } : undefined),
}
export const candidateFields: Field<Candidate>[] = [
  { label: '申报专业', key: 'specialities', dict: 'Speciality' },
]
export const arrangementFields: Field<Exam>[] = [
  { label: '考试方式', key: 'mode' },
  { label: '考试时间', key: 'date', none: '未定' },
  { label: '考试地点', key: 'address', none: '未定' },
]

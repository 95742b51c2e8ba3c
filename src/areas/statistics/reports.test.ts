/*
 * Checks which columns `reportCard` shows, in what order, and what heads the card. `columns`
 * builds the service's columns from words of `label:key`, with a third part for a hidden one, and
 * `labels` joins what is left for a given row.
 */
import { expect, it } from 'vitest'
import { asCode } from '@/common/code'
import { reportCard, type ReportRow } from './reports'

const columns = (names: string) =>
  names.split(' ').map(name => {
    const [label = '', key = '', hidden] = name.split(':')
    return { name: key, label, hidden: asCode(hidden ? 1 : 0) }
  })
const labels = (model: string, names: string, row: Partial<ReportRow> = {}) =>
  reportCard(model, columns(names))
    .fields.filter(({ when }) => when?.({ ID: '1', ...row }) ?? true)
    .map(({ label }) => label)
    .join(' ')

it('shows a plan by the columns that the service tells, the known pairs in their places', () => {
  // CONTENT becomes the title, yet still counts among the three fields before the middle pair, so
  // just 甲 and 乙 stand there. VOLTAGE is left out of plans, and E is hidden.
  const told =
    '是否抢修计划:IS_RUSH_REPAIR 内容:CONTENT 状态:STATE 甲:A 乙:B 专业:SPECIALITY 电压:VOLTAGE 丙:C 丁:D 密:E:hidden 类型:WORK_TYPE 人:DIRECTOR_NAME'
  expect(labels('PLA_PLAN', told)).toBe('人 专业 甲 乙 类型 当日状态 丙 丁 是否抢修')
})

it('leaves out of an inspection what is known only once it was made, row by row', () => {
  const told =
    '违章数:VIOLATION_COUNT 检查人:PERSON_NAME 被查单位:COVER_GROUP_NAME 状态:STATE 人数:VIOLATOR_COUNT'
  expect(labels('PLA_INSPECTION', told, { STATE: '未开始' })).toBe('检查人 状态 人数')
  expect(labels('PLA_INSPECTION', told, { STATE: '已执行' })).toBe('检查人 被查单位 状态 违章数 人数')
})

it('is headed by the first column where it has none of the known ones, never by an id', () => {
  // TICKET_NO heads the card although SPECIALITY is told first, because halves come after single
  // fields.
  const { head, fields } = reportCard('PLA_TICKET', columns('密:ID:hidden 专业:SPECIALITY 票号:TICKET_NO'))
  expect(head.title({ ID: 'A1', TICKET_NO: '07', SPECIALITY: '配电' })).toBe('07')
  expect(fields.map(({ label }) => label)).toEqual(['专业'])
})

/*
 * Checks the rules of the form on small records, without a server: what stops a record, which day
 * it counts for, who stays listed, and how it is evaluated.
 */
import { expect, it } from 'vitest'
import type { Violation } from '@/common/findings'
import {
  entryOf,
  gradeOf,
  newRecord,
  newSharers,
  recordChecks,
  withoutViolation,
  type SupervisionForm,
} from './record'

/**
 * Each sharer's id serves as the name too, so the lists below can be read by id.
 */
const violation = (...sharers: string[]): Violation => ({
  imageList: [],
  violators: [{ personId: 'v' }],
  share: sharers.map(id => ({ id, personName: id, type: 'SHARED', fines: 100 })),
})
/**
 * Without overrides this form passes each check: it has a site, a requirement and one photo. The
 * begin lacks seconds and the end has them, so both ways of writing a time are covered.
 */
const visit = (record = {}, more: Partial<SupervisionForm> = {}): SupervisionForm => ({
  record: newRecord({
    name: '顾长河',
    planId: 'p',
    leaderRequire: '加强监护',
    beginTime: '2026-12-23 10:00',
    endTime: '2026-12-23 12:00:00',
    ...record,
  }),
  imageList: [{ type: 0 }],
  violations: [],
  sharers: [],
  ...more,
})

it.each([
  [undefined, {}],
  ['开始时间不能等于结束时间', { endTime: '2026-12-23 10:00:00' }],
  ['结束时间不能早于开始时间', { endTime: '2026-12-23 09:59' }],
  ['督导开始时间不能早于计划督导日期', { supervisionDate: '2026-12-24 00:00:00' }],
  ['请选择督导现场', { planId: undefined }],
  ['请选择督导班组', { supervisionType: '01' }],
])('stops a record with: %s', (toast, record) => {
  // Only the first check that applies is compared, so the order of the checks matters here.
  expect(recordChecks(visit(record), false).find(check => check.when)?.toast).toBe(toast)
})

it('counts an unplanned visit for the day on which it began, also when the time was changed', () => {
  const form = visit()
  expect(entryOf(form, false).supervisionDate).toBe('2026-12-23 00:00:00')
  // The day may not be stored in the form by the first call, or the second would still give the
  // 23rd.
  form.record.beginTime = '2026-12-22 10:00'
  expect(entryOf(form, false)).toMatchObject({
    supervisionDate: '2026-12-22 00:00:00',
    beginTime: '2026-12-22 10:00:00',
  })
})

it('lists who answers for the violations that are still there', () => {
  const [first, second] = [violation('a', 'b'), violation('b', 'c')]
  const form = visit({}, { violations: [first, second], sharers: [{ id: 0, personId: 'd' }] })
  // The list grows between the two violations, which is why 'b' is added once.
  for (const found of form.violations) form.sharers.push(...newSharers(form.sharers, found))
  expect(form.sharers.map(sharer => sharer.personId)).toEqual(['d', 'a', 'b', 'c'])
  // 'a' leaves with the first violation, 'b' is still named by the second, and 'd' was named by
  // neither.
  expect(withoutViolation(form, first).sharers.map(sharer => sharer.personId)).toEqual(['d', 'b', 'c'])
  // The server keeps those of a filed record.
  expect(entryOf(form, true)).not.toHaveProperty('sharedImplicators')
  // The form still lists sharers, but without violations none are sent.
  expect(entryOf({ ...form, violations: [] }, false).sharedImplicators).toEqual([])
})

it('evaluates by what was found', () => {
  // Four characters count for nothing and five count as one finding, so two violations with such a
  // text make 3, and five violations are held at 3.
  const grade = (count: number, discoverProblems: string) =>
    gradeOf(visit({ discoverProblems }, { violations: Array.from({ length: count }, () => violation()) }))
  expect([grade(0, '四个字符'), grade(0, '有五个字符'), grade(2, '有五个字符'), grade(5, '')]).toEqual([
    0, 1, 3, 3,
  ])
})

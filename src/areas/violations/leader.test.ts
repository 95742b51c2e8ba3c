/*
 * Checks which of the two reports, appeal and correction, the safety department can make on a
 * violation. A case expects true where it can report, false where it can't, and undefined where
 * the question doesn't arise.
 */
import { expect, it, vi } from 'vitest'
import { offerOf, type LeaderViolationRow } from './leader'

/**
 * Mock factories run before the imports, so the person they hand out has to be hoisted with them.
 */
const person = vi.hoisted(() => ({ unitName: '云溪供电公司', deptCharacter: 'SAFETY_DEPT' }))
vi.mock('@/common/session', () => ({ personInfo: () => person }))

const row = (BUSINESS_STATUS: string, more: Partial<LeaderViolationRow> = {}): LeaderViolationRow => ({
  VIOLATIONFILE_ID: '1',
  IS_PROVINCE: '1',
  VIOLATION_ORG: '云溪供电公司',
  BUSINESS_STATUS,
  ...more,
})

it.each([
  ['new', row('01'), true, false],
  ['appealed already', row('01', { APPEAL_TIME: '2026-12-20 09:00:00' }), false, false],
  ['appeal refused', row('04', { VIOLATION_APPEAL_STATUS: '04' }), undefined, true],
  ['rectification sent back', row('09', { VIOLATION_STATUS: '09' }), false, true],
  ['settled', row('10'), undefined, undefined],
  ['of another unit', row('06', { VIOLATION_STATUS: '06', VIOLATION_ORG: '青岚供电公司' }), false, false],
  ['of another province', row('06', { VIOLATION_STATUS: '06', IS_PROVINCE: '0' }), undefined, undefined],
])('%s: what the safety department can report', (_, violation, appeal, correct) => {
  // In the `04` case the table hides the appeal, while the appeal status `04` opens the
  // correction.
  expect([offerOf(violation, 'appeal'), offerOf(violation, 'correct')]).toEqual([appeal, correct])
})

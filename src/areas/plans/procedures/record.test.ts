/*
 * Checks that withProcedures derives the day's level from its lowest-numbered step, whatever the
 * order, and replaces the old ids.
 */
import { expect, it } from 'vitest'
import { asCode } from '@/common/code'
import { withProcedures } from './record'

it('gives a day the level of its most dangerous step', () => {
  const day = { effectiveTime: '2026-12-23', riskLevel: 2, proceduresIds: ['old'], isHighRisk: true }
  const levelWith = (...codes: string[]) => {
    const steps = codes.map((code, at) => ({ id: `G${at}`, riskLevel: asCode(code) }))
    const { riskLevel, isHighRisk, proceduresIds } = withProcedures(day, steps)
    expect(proceduresIds).toEqual(steps.map(step => step.id))
    return [riskLevel, isHighRisk]
  }
  expect(levelWith('02', '01')).toEqual([3, true])
  expect(levelWith('01', '02')).toEqual([3, true])
  // The day starts as high risk, so a step of level 4 has to turn the flag off, not just change
  // the number.
  expect(levelWith('03', '02')).toEqual([4, false])
  expect(levelWith('03')).toEqual([5, false])
  expect(levelWith()).toEqual([5, false])
})

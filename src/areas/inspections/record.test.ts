/*
 * Checks what is derived from an inspection form: the violations in sight, those who answer for
 * them, and the record for the server.
 */
import { expect, it } from 'vitest'
import type { Violation } from '@/common/findings'
import { newInspection, inspectionOf, sharersOfAll, violationsOf } from './record'

const violation = (violator: string, sharers: string[]): Violation => ({
  regulationId: violator,
  imageList: [],
  violators: [{ personId: violator, deducted: 4, fines: 500 }],
  share: sharers.map(id => ({ id, personName: id, deducted: 1, fines: 100 })),
})

it('keeps the violations of each group of kinds, and points where they count', () => {
  const form = newInspection(undefined, '')
  form.violations = { own: [violation('x', [])], others: [violation('a', ['b'])] }
  const seen = (type: string) =>
    violationsOf({ ...form, type }).map(each => [each.regulationId, each.violators[0]!.deducted])
  // BY_SAFETY and BY_SELF read the same list, but the second shows 0 points. The 4 is back at the
  // end because the zeros are put on copies, never on the form.
  expect([seen('BY_SAFETY'), seen('BY_PANGTSA'), seen('BY_SELF'), seen('BY_SAFETY')]).toEqual([
    [['a', 4]],
    [['x', 0]],
    [['a', 0]],
    [['a', 4]],
  ])
})

it('fines those who share a violation that is still there, once', () => {
  const form = {
    ...newInspection(undefined, ''),
    isAssigned: true,
    type: 'BY_SAFETY',
    removedSharers: ['d'],
  }
  form.violations.others = [violation('a', ['b', 'c', 'd']), violation('b', ['c', 'e'])]
  // As the work is assigned, the violators a and b are barred; d was taken out, and c is named
  // twice but listed once.
  expect(sharersOfAll(form).map(sharer => sharer.personId)).toEqual(['c', 'e'])
  form.violations.others.pop()
  // Without the second violation b is no violator any more, so b comes back as a sharer of the
  // first.
  expect(sharersOfAll(form).map(sharer => sharer.personId)).toEqual(['b', 'c'])
})

it('says where the inspector was, also when there is no position', () => {
  const form = newInspection(undefined, '2026-12-22 09:30:00')
  expect(inspectionOf(form, { location: '东线', longitude: 112, latitude: 28 }, 'now')).toMatchObject({
    signCoordinate: '112,28',
    location: '东线',
    date: '2026-12-22',
    time: '2026-12-22 09:30:00',
  })
  expect(inspectionOf(form, { location: '无位置信息' }, 'now').signCoordinate).toBe('')
})

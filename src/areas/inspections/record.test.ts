import { expect, it } from 'vitest'
import type { Violation } from '@/common/findings'
import { kindsFor, newInspection, recordOf, roleOf, sharersOfAll, sourceOf, violationsOf } from './record'

const all = ['BY_PANGTSA', 'BY_SELF', 'BY_SAFETY', 'BY_STRAIGHT', 'BY_VIDEO', 'BY_FAR', 'BY_OTHER'].map(
  value => ({ value, name: value, parentName: null, parentValue: null }),
)

it.each([
  ['a team member', { isTeamPeople: true }, 'BY_PANGTSA BY_SELF', '自查自纠', 'BY_PANGTSA'],
  ['a safety officer', { isSafetyRole: true }, 'BY_SAFETY BY_STRAIGHT BY_OTHER', '督查督纠', 'BY_SAFETY'],
  ['a manager', {}, 'BY_SELF BY_OTHER', '到岗到位', 'BY_SELF'],
])('%s records the own kinds', (_, person, kinds, title, type) => {
  expect(
    kindsFor(person, 'APP', all)
      .map(kind => kind.value)
      .join(' '),
  ).toBe(kinds)
  expect(roleOf(person, { id: '', type: '' })).toMatchObject({ title, type })
})

it('offers the kind that was assigned, and knows a photo from a live video', () => {
  const kinds = kindsFor({ isSafetyRole: true }, 'APP', all, 'BY_SELF').map(kind => kind.value)
  expect(kinds).toContain('BY_SELF')
  const photos = [{ type: 3 as const, InspectionSource: 'APP_BY_FAR' }, { type: 0 as const }]
  expect([sourceOf(photos), sourceOf(photos.slice(1))]).toEqual(['APP_BY_FAR', 'APP'])
})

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
  expect(sharersOfAll(form).map(sharer => sharer.personId)).toEqual(['c', 'e'])
  form.violations.others.pop()
  expect(sharersOfAll(form).map(sharer => sharer.personId)).toEqual(['b', 'c'])
})

it('says where the inspector was, also when there is no position', () => {
  const form = newInspection(undefined, '2026-12-22 09:30:00')
  expect(recordOf(form, { location: '东线', longitude: 112, latitude: 28 }, 'now')).toMatchObject({
    signCoordinate: '112,28',
    location: '东线',
    date: '2026-12-22',
    time: '2026-12-22 09:30:00',
  })
  expect(recordOf(form, { location: '无位置信息' }, 'now').signCoordinate).toBe('')
})

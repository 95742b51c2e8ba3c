/*
 * Tries which kinds of inspection each role may record, and what source a set of photos gives.
 * `all` holds more kinds than any one person gets, so the cases also show what is dropped.
 */
import { expect, it } from 'vitest'
import { kindsFor, roleOf, sourceOf } from './kinds'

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
  // The type expected is the first of that person's kinds.
  expect(roleOf(person, { id: '', type: '' })).toMatchObject({ title, type })
})

it('offers the kind that was assigned, and knows a photo from a live video', () => {
  // By the cases above a safety officer doesn't get BY_SELF; the last argument adds it.
  const kinds = kindsFor({ isSafetyRole: true }, 'APP', all, 'BY_SELF').map(kind => kind.value)
  expect(kinds).toContain('BY_SELF')
  const photos = [{ type: 3 as const, InspectionSource: 'APP_BY_FAR' }, { type: 0 as const }]
  // The slice leaves only the photo without a source.
  expect([sourceOf(photos), sourceOf(photos.slice(1))]).toEqual(['APP_BY_FAR', 'APP'])
})

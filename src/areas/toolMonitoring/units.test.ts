/*
 * Checks which path `listPath` builds from a unit's name, the user's `isSyzx` and the two options,
 * and when `percent` works a share out itself.
 */
import { expect, it } from 'vitest'
import { listPath, percent } from './units'

const path = '/省/云溪'
it.each([
  ['a unit', '云溪供电公司', {}, {}, path],
  ['a head office', '云溪局本部', {}, {}, `${path}/局本部`],
  ["a test centre's own tools", '云溪供电公司', { isSyzx: 1 }, {}, `${path}/局本部`],
  ['only a name that is nothing else, for stores', '云溪局本部', {}, { stores: true }, path],
  ["a test centre's stores", '云溪供电公司', { isSyzx: 1 }, { stores: true }, `${path}/局本部`],
  ['stores below a unit', '配电一班', { isSyzx: 1 }, { stores: true, unfolded: true }, path],
])('the list behind a figure looks for %s', (_, orgName, user, options, found) =>
  expect(listPath({ orgName, path }, user, options)).toBe(found),
)

// A given share keeps its four decimals, one worked out gets two: 100 * 1 / 3 becomes 33.33. A
// whole of 0 is not divided by.
it.each([
  ['as the server gives it', [33.3333, 1, 3], '33.3333%'],
  ['from the counts where it gives none', [undefined, 1, 3], '33.33%'],
  ['of nothing', [undefined, undefined, 0], '0.00%'],
] as const)('a share is told %s', (_, [share, part, whole], text) =>
  expect(percent(share, part, whole)).toBe(text),
)

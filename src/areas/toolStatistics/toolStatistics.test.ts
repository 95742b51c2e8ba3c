/*
 * Checks by example how a maker's name is shortened and how a choice of class and kind becomes a
 * list of ids.
 */
import { expect, it } from 'vitest'
import { asCode } from '@/common/code'
import { kindsOf } from './categories'
import { shortMaker } from './makers'

// In the second name 公司 occurs twice and just the first goes.
it.each([
  ['恒盾安全股份有限公司', '恒盾安全'],
  ['恒盾有限公司云溪公司', '恒盾云溪公司'],
  [undefined, ''],
])('the maker %s is called %s', (name, short) => expect(shortMaker(name)).toBe(short))

it('a class stands for all of its kinds, or for itself where it has none', () => {
  const tree = [{ id: asCode(1), subList: [{ id: asCode(11) }, { id: asCode(12) }] }, { id: asCode(2) }]
  expect([kindsOf(tree), kindsOf(tree, '1'), kindsOf(tree, '1', '12'), kindsOf(tree, '2')]).toEqual([
    undefined,
    '11,12',
    '12',
    '2',
  ])
})

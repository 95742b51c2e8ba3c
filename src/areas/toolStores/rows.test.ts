/*
 * Pins down how a text is matched to a tool and how filter values narrow a list. One tool with a
 * code of 22 signs serves most scan cases; typed, listed and filtered tools have tests of their
 * own.
 */
import { expect, it } from 'vitest'
import { isListed, isScanned, isTyped, numberIn, passes, type IdMember, type StoreTool } from './rows'

/**
 * 22 signs are compared when the text has 28, so six more make a full tag.
 */
const long = 'E20034120000000000000001X'.slice(0, 22)
const short = long.slice(0, 20)
const tool: StoreTool = { id: '013L', applianceId: '013A', code: long }

// Five signs more make 27, a length without an entry, so nothing is left to compare and the scan
// fails; the bare code of 22 fails likewise. The text that begins with 013 is compared as an id
// alone, although its first 22 signs equal the code.
it.each<[string, StoreTool, string, IdMember[], boolean]>([
  ['its id', tool, '013A', ['applianceId'], true],
  ["the line's id", tool, '013L', ['applianceId'], false],
  ['either id', tool, '013L', ['id', 'applianceId'], true],
  ['a tag of 28 signs', tool, `${long}ABCDEF`, ['id'], true],
  ['a tag of 24 signs', { ...tool, code: short }, `${short}ABCD`, ['id'], true],
  ['a tag of another length', tool, `${long}ABCDE`, ['id'], false],
  ['the code alone', tool, long, ['id'], false],
  [
    'an id that looks like a tag',
    { id: 'x', code: `013${long.slice(3)}` },
    `013${long.slice(3)}ABCDEF`,
    ['id'],
    false,
  ],
  ['a tool without a tag', { id: '013B' }, 'E2', ['id'], false],
])('a scan of %s', (_, row, text, members, fits) => expect(isScanned(row, text, members)).toBe(fits))

it('a typed id is compared whole, a listed tool by its id first', () => {
  expect(isTyped(tool, `${long}ABCDEF`, ['id'])).toBe(false)
  expect(isListed({ id: 'old-17' }, 'old-17')).toBe(true)
  expect(isListed(tool, `${long}ABCDEF`)).toBe(true)
})

it('codes of tickets and plans tell a number, those of tools none', () => {
  expect(['云配2026-12$1', '云配2026-12', '013'].map(numberIn)).toEqual([
    '云配2026-12',
    '云配2026-12',
    undefined,
  ])
})

it('one spec of a type hides every other type, and a spec counts only with its type', () => {
  const tools = ['手套 长', '手套 短', '靴 高'].map(text => {
    const [categoryName, specName] = text.split(' ')
    return { id: text, categoryName, specName, statusStr: '可使用' }
  })
  const left = (values: Record<string, string>) =>
    tools.filter(each => passes(each, values)).map(({ id }) => id)
  // 靴 高 falls although its type is chosen, because 高 is not among the specs.
  expect(left({ categories: '手套,靴', specs: '长' })).toEqual(['手套 长'])
  // Without a type the spec is ignored, so all three stay.
  expect(left({ categories: '', specs: '长' })).toHaveLength(3)
  expect(left({ states: '可使用', categories: '靴' })).toEqual(['靴 高'])
})

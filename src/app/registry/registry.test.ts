/*
 * Checks the gathered registry by its totals, and how buttonsOf turns the short names in an entry
 * into pairs of name and text.
 */
import { expect, it } from 'vitest'
import { buttonsOf, glyphs, registry } from '.'

it('knows every page, and what stands around it', () => {
  const entries = Object.values(registry)
  // Adding or removing a page, its buttons or its pullDown shifts these totals, so they change
  // together with the registry.
  expect(entries).toHaveLength(388)
  expect(entries.filter(entry => entry.pullDown)).toHaveLength(61)
  expect(entries.filter(entry => entry.buttons)).toHaveLength(160)
  expect(entries.filter(entry => entry.root)).toHaveLength(6)
})

it('takes a button by a name: of a sign, or the word on it', () => {
  const texts = (path: keyof typeof registry) =>
    buttonsOf(registry[path]).map(({ name, text }) => [name, text])
  expect(texts('pages/comm/cutRanks')).toEqual([
    ['help', glyphs.help],
    ['保存', '保存'],
  ])
  // Here the same name comes with an empty text, so a button has to be found by its name and not
  // by what it shows.
  expect(texts('pages/comm/ranksQuery')[2]).toEqual(['保存', ''])
  expect(buttonsOf({})).toEqual([])
})

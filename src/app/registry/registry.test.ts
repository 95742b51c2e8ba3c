import { expect, it } from 'vitest'
import { glyphs, registry } from '.'

const entries = Object.values(registry)

it('knows every page, and what stands around it', () => {
  expect(entries).toHaveLength(376)
  expect(entries.filter(entry => entry.pullDown)).toHaveLength(60)
  expect(entries.filter(entry => entry.buttons)).toHaveLength(153)
  expect(entries.filter(entry => entry.root)).toHaveLength(6)
  expect(registry['pages/comm/messages'].buttons?.map(button => button.text)).toEqual([
    glyphs.help,
    glyphs.allRead,
    glyphs.filter,
  ])
  expect(registry['pages/comm/contractorAdmittance'].buttons?.[2]?.text).toBe('')
})

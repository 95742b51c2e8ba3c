// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { h } from 'vue'
import { DatedText } from './DatedText'

// A year is optional. "2026-12-0031" holds no date because more digits follow, "03-001" because a
// hyphen stands before it.
it.each([
  ['2026-12-25 08:30', ['2026-12-25']],
  ['12-25 00:00 ~ 12-26 23:59', ['12-25', '12-26']],
  ['自2026-12-24到2026-12-27', ['2026-12-24', '2026-12-27']],
  ['云配一票2026-12-0031', []],
  ['GX-03-001', []],
])('keeps the dates of %s whole, and every sign', (text, dates) => {
  const shown = mount(() => h('p', h(DatedText, { text })))
  // Splitting the text must not lose or double a sign.
  expect(shown.element.textContent).toBe(text)
  expect(shown.findAll('.unbroken').map(each => each.text())).toEqual(dates)
})

// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import '@/components/frames/resizing.mock'
import PrintedForm from './PrintedForm.vue'
import { partsOf } from './printed'

/**
 * Makes the invisible visible: a fixed blank reads "·", and a line to write on reads one "_" per
 * letter, so "____" gives "__".
 */
const printed = (text: string, record: object) =>
  partsOf(text, record)
    .map(part => part.text.replaceAll('\u00a0', '·') + '_'.repeat(part.line ?? 0))
    .join('')

// Blanks stand in for a missing, null or empty value, but 0 is a value. In "<{place:2}{unit:2}>"
// the "<" gives one blank, the missing place two, and ">" one more: "···东线·". Signs inside a value
// are printed as they are.
it.each([
  ['共{count:2}人', { count: 3 }, '共3人'],
  ['共{count:2}人', {}, '共··人'],
  ['共{count:2}人', { count: '' }, '共··人'],
  ['{count}组', { count: 0 }, '0组'],
  ['单位<{unit:4}>', { unit: '配电一班' }, '单位·配电一班·'],
  ['单位<{unit:4}>', { unit: null }, '单位······'],
  ['<{place:2}{unit:2}>', { unit: '东线' }, '···东线·'],
  ['签名____，', {}, '签名__，'],
  ['地点{place}', { place: '**{unit}** ____ <b>', unit: '配电一班' }, '地点**{unit}** ____ <b>'],
])('"%s" with %o reads "%s"', (text, record, expected) => {
  expect(printed(text, record)).toBe(expected)
})

// The second "**" ends the bold, so "，其中" is left out.
it('makes words bold, and values among them', () => {
  const bold = partsOf('**共{count}人**，其中', { count: 3 }).filter(part => part.bold)
  expect(bold.map(part => part.text)).toEqual(['共', '3', '人'])
})

// Three records give three rows between the heading and the last row. The empty one still has its
// row, and "{place}" as a value is not filled from the outer record.
it('prints a row for each record of a list, with its own values', () => {
  const towers = [{ name: '3 号杆' }, {}, { name: '{place}' }]
  const form = mount(PrintedForm, {
    props: {
      record: { place: '东线' },
      lines: [
        { table: [[{ text: '装设位置', heading: true }], { of: towers, rows: [['{name}']] }, ['{place}']] },
      ],
    },
  })
  expect(form.findAll('tr').map(row => row.text())).toEqual(['装设位置', '3 号杆', '', '{place}', '东线'])
})

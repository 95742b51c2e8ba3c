// @vitest-environment jsdom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'
import '@/components/frames/resizing.mock'
import { frameKey } from '@/platform/pages/frame'
import { testPage } from '@/platform/pages/testPage'
import CountTable from './CountTable.vue'
import PagedTable from './PagedTable.vue'

const units = [{ id: 'D1', name: '配电运检部' }]
/**
 * The same checks run for both tables that use the moving heading; PagedTable gets its row through
 * load, CountTable directly.
 */
const tables = {
  units: [CountTable, { rows: units, columns: [] }],
  records: [
    PagedTable,
    { load: async () => done({ rows: units }), columns: [{ title: '单位', key: 'name' }] },
  ],
} as const
/**
 * Each way has the top of the table and the shift expected. The tabs end at 100, so a top of 120
 * gives -20 and no shift, and -200 gives 300. At -990 it would be 1090, but the table's height of
 * 1000 less the heading's 20 stops it at 980.
 */
const ways = [
  ['not yet', 120, ''],
  ['by what lies above the tabs', -200, 'translateY(300px)'],
  ['no further than the end of the table', -990, 'translateY(980px)'],
] as const
const kinds = ['units', 'records'] as const
it.each(kinds.flatMap(kind => ways.map(way => [kind, ...way] as const)))(
  'moves the heading of a table of %s %s while the page scrolls',
  async (kind, _, top, transform) => {
    const [table, props] = tables[kind]
    const box = document.body.appendChild(document.createElement('div'))
    // The tabs must stand before the table, as the heading minds only tab lists that the table
    // follows in the document.
    box.innerHTML = '<nav role="tablist"></nav><div></div>'
    const shown = mount(table as never, {
      attachTo: box.lastElementChild!,
      props: props as never,
      global: { provide: { ...testPage().provide, [frameKey as symbol]: { scroller: { value: box } } } },
    })
    // The paged table has to receive its rows before its elements are measured.
    await flushPromises()
    // jsdom lays nothing out and would report zeros, so every rectangle that counts is given here.
    const place = (each: Element, top: number, height: number) =>
      vi.spyOn(each, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, top, 300, height))
    place(box, 50, 600)
    place(box.firstElementChild!, 50, 50)
    place(shown.get('table').element, top, 1000)
    const head = shown.get<HTMLElement>('thead').element
    vi.spyOn(head, 'offsetHeight', 'get').mockReturnValue(20)
    // The shift is worked out anew on each scroll, so the event has to come after the measures are
    // in place.
    box.dispatchEvent(new Event('scroll'))
    expect(head.style.transform).toBe(transform)
  },
)

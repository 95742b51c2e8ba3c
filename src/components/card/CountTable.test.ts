// @vitest-environment jsdom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { done, failed } from '@/common/result'
import '@/components/frames/resizing.mock'
import CountTable from './CountTable.vue'

/**
 * Figures come as numbers or as text and may be missing, so both kinds go through the same cells
 * below.
 */
interface Unit {
  id: string
  name: string
  late?: number | string
  rate?: string
}
/**
 * Reads the body of the table as rows of cell texts. Taking th along with td keeps the name of a
 * unit as the first entry, which names() below relies on.
 */
const linesOf = (table: ReturnType<typeof mount>) =>
  table.findAll('tbody tr').map(line => line.findAll('th, td').map(cell => cell.text()))

// The text '2' and the number 3 must add up to 5, not be joined to '23'. A rate is marked as word,
// so the line of the whole leaves it empty: rates can't be added.
it('sums up figures, but neither rates nor what is hidden', () => {
  const rows: Unit[] = [
    { id: '1', name: '配电一班', late: '2', rate: '97.5' },
    { id: '2', name: '配电二班', late: 3 },
    { id: '3', name: '带电作业班', late: '0', rate: '100' },
  ]
  const table = mount(CountTable<Unit>, {
    props: {
      rows,
      columns: [
        { title: '超期', key: 'late' },
        { title: '试验率', key: 'rate', word: true },
      ],
      whole: { id: '0', name: '全部' },
      // Leaves out 带电作业班, whose late is '0'. The function converts the value itself, as it gets
      // the row as the server told it.
      shows: ({ late }: Unit) => Number(late) > 0,
    },
  })
  expect(linesOf(table)).toEqual([
    ['全部', '5', ''],
    ['配电一班', '2', '97.5'],
    ['配电二班', '3', ''],
  ])
})

it('asks for the units below one until they are there, and keeps them for other tabs', async () => {
  // The first call fails and later ones succeed, so the same mock shows that a failure is not
  // remembered as an answer.
  const below = vi
    .fn()
    .mockResolvedValueOnce(failed('unanswered', ''))
    .mockResolvedValue(done([{ id: '11', name: '配电一班', late: 0, rate: '4' }]))
  const props = {
    rows: [{ id: '1', name: '配电运检部', late: 1, rate: '4' }],
    columns: [{ title: '超期', key: 'late' as const }],
    below,
    keeps: true,
  }
  // At first the rate decides, and '4' lets both units through. Changing shows later is how
  // another tab looks at the same rows.
  const table = mount(CountTable<Unit>, { props: { ...props, shows: ({ rate }: Unit) => Number(rate) > 0 } })
  const names = () => linesOf(table).map(([name]) => name)
  const unfold = async () => {
    // The units below arrive through a promise; without flushing it the names would be read before
    // they are drawn.
    await table.get('th button').trigger('click')
    await flushPromises()
  }
  await unfold()
  expect(names()).toEqual(['配电运检部'])
  await unfold()
  expect(names()).toEqual(['配电运检部', '配电一班'])
  // The unit below has late 0 and disappears, while the one above has 1 and stays.
  await table.setProps({ shows: ({ late }: Unit) => Number(late) > 0 })
  expect(names()).toEqual(['配电运检部'])
  // It comes back without a further click: the answer was kept, not dropped with the filter.
  await table.setProps({ shows: () => true })
  expect(names()).toEqual(['配电运检部', '配电一班'])
  await unfold()
  await unfold()
  expect(names()).toEqual(['配电运检部', '配电一班'])
  // One failed and one answered call. Folding, unfolding and both changes of shows add none.
  expect(below).toHaveBeenCalledTimes(2)
})

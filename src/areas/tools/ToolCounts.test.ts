// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { pagedBelow } from '@/areas/toolStatistics/tabs'
import { done } from '@/common/result'

/**
 * D1 is the unit asked for, and it comes back among its own rows. T1 has no subNum, which is not
 * the same as 0. S1 shares D1's name, so only the id tells them apart.
 */
const rows = [
  { orgId: 'D1', orgName: '配电运检部', subNum: 3 },
  { orgId: 'T1', orgName: '配电一班' },
  { orgId: 'T2', orgName: '配电二班', subNum: 0 },
  { orgId: 'S1', orgName: '配电运检部', subNum: 0 },
]
type Query = { page?: number; pageSize?: number }
const get = vi.fn(async (_: string, _query: Query) => done(rows))
vi.mock('@/common/into/wmqApi', () => ({ wmqRequest: { get } }))
vi.mock('@/platform/pages', () => ({ usePage: () => ({ query: { orgId: 'D1' } }) }))
/**
 * vi.mock is hoisted, but its factory reads `get`: importing the component only here makes sure
 * that `get` has its value by then.
 */
const { default: ToolCounts } = await import('./ToolCounts.vue')

type Row = { id: string; name: string; leaf?: boolean }
interface Table {
  load: (values: object, above?: Row) => Promise<{ data: Row[] }>
  whole: (rows: Row[], values: object) => Row
}
/**
 * CountPage is stubbed, yet its props still carry the functions that ToolCounts hands down, so the
 * tests call these directly.
 */
const table = (more = {}) =>
  mount(ToolCounts, { props: { path: '', columns: [], ...more }, global: { stubs: { CountPage: true } } })
    .getComponent({ name: 'CountPage' })
    .props() as Table

it('the figures of a unit that the page was opened for stand under its name', async () => {
  const { load, whole } = table()
  const { data } = await load({})
  expect(whole(data, {}).name).toBe('配电运检部')
  expect(whole([{ ...data[0]!, orgName: '全部' } as Row], {}).name).toBe('全部')
})

it('a unit below another leads on, unless it says that nothing lies below it', async () => {
  const { data } = await table().load({}, { id: 'D1', name: '配电运检部' })
  expect(data.map(({ name, leaf }) => [name, leaf])).toEqual([
    ['配电一班', false],
    ['配电二班', true],
    // A store that is called like its unit.
    ['配电运检部', true],
  ])
})

it.each([
  ['all pages', true, 60],
  ['the one page that a server gives again and again', false, 25],
])('a table in pages has %s', async (_, knowsPages, count) => {
  const units = Array.from({ length: count }, (_each, at) => ({ orgId: `T${at}`, orgName: `${at} 班` }))
  get.mockImplementation(async (_path, { page = 1, pageSize = 0 }) => {
    const from = knowsPages ? (page - 1) * pageSize : 0
    return done([{ orgId: 'D1', orgName: '配电运检部' }, ...units].slice(from, from + pageSize))
  })
  const { data } = await table(pagedBelow()).load({}, { id: 'D1', name: '配电运检部' })
  // With 25 rows to a page, the 61 rows of the first case need three pages. Where each page is the
  // same, its 25 rows are D1 and T0 to T23: D1 is dropped and 24 units remain, none of them twice.
  expect(data.map(({ id }) => id)).toEqual(units.slice(0, knowsPages ? 60 : 24).map(({ orgId }) => orgId))
})

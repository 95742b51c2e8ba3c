// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { getIntervalDay } from '@/common/public/dates'

vi.mock('@/common/session', () => ({ personInfo: () => ({ id: 'me', name: '我' }) }))
// Gives 一级, 二级 and 三级 the codes 1, 2 and 3, which the expected values below are made of.
vi.mock('@/common/businessServiceZQ/dictionary', () => ({
  dictionary: () => ['一级', '二级', '三级'].map((name, at) => ({ name, value: `${at + 1}` })),
  getDictText: () => '',
}))
vi.mock('@/components/pickers/AnyPicker.vue', () => ({ default: { render: () => null } }))
const { default: FilterDrawer } = await import('./FilterDrawer.vue')
const { filterFields, keysOf } = await import('./fields')

const { mine, riskLevels, camera, day } = filterFields
const today = getIntervalDay(0)
// Each row has the field, the buttons tapped in order, those pressed at the end and the value
// searched for. For several, 一级 is chosen and taken back, which leaves '3,2': the value keeps the
// order of the taps, while the pressed buttons are read in the order they stand in.
it.each([
  ['one of those that never stay empty', mine, ['我参与的', '我负责的', '我负责的'], ['我负责的'], '1'],
  ['the one that stands for all', mine, ['全部'], ['全部'], ''],
  ['several', riskLevels, ['一级', '三级', '一级', '二级'], ['二级', '三级'], '3,2'],
  ['the days of a button, once more the same', day, ['明日', '今日', '今日'], ['今日'], today],
  ['one, and takes it back', camera, ['已绑定', '未绑定', '未绑定'], ['全部'], ''],
])('chooses %s', async (_, field, taps, shown, value) => {
  // The update handler does nothing, so modelValue stays empty throughout. The taps can add up
  // only if the drawer keeps its own state until the search.
  const drawer = mount(FilterDrawer, {
    // As a page holds it: its value follows later.
    props: { fields: [field], open: true, modelValue: {}, 'onUpdate:modelValue': () => undefined },
    global: { stubs: { teleport: true, transition: true } },
  })
  // The whole text has to match; a name without a button makes the test fail at the tap.
  const named = (name: string) => drawer.findAll('button').find(button => button.text() === name)!
  // One tap after another: each needs the state that the one before has left.
  for (const name of taps) await named(name).trigger('click')
  expect(drawer.findAll('[aria-pressed=true]').map(button => button.text())).toEqual(shown)
  await named('查询').trigger('click')
  // Looks at the first key the field writes: beginDate for the days, cameraMode for the camera. A
  // key that was never written counts as empty.
  expect(drawer.emitted<[Record<string, string>]>('search')![0]![0][keysOf(field)[0]!] ?? '').toBe(value)
})

// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { SetupContext } from 'vue'

vi.mock('@/platform/pages', () => ({ usePage: () => ({ query: {} }) }))
const { default: UnitFigures } = await import('./UnitFigures.vue')

it('a long share is short enough for its bar', () => {
  const rows = [
    { id: 'D1', name: '配电运检部', useProportion: 33.3333333 },
    { id: 'D2', name: '输电运检部' },
  ]
  // Stands in for the page around the chart and hands the rows straight to its `chart` slot, so no
  // request is needed.
  const CountPage = {
    inheritAttrs: false,
    setup:
      (_: object, { slots }: SetupContext) =>
      () =>
        slots.chart?.({ rows, values: {} }),
  }
  const bars = [
    {
      name: '可使用',
      tone: 'good' as const,
      // The cast hides that D2 has no share: the function returns undefined there.
      share: (unit: Record<string, unknown>) => unit.useProportion as number,
    },
  ]
  const page = mount(UnitFigures, {
    props: { path: '', columns: [], bars },
    global: { stubs: { CountPage, ChartBox: true } },
  })
  const { option } = page.getComponent({ name: 'ChartBox' }).props() as {
    option: { series: { data: number[] }[] }
  }
  // 33.3333333 is cut to two decimals, and the missing share of D2 becomes 0, which keeps one
  // number for each of the two units.
  expect(option.series[0]!.data).toEqual([33.33, 0])
})

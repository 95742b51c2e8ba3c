// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import StepSlider from './StepSlider.vue'

const open = (disabled = false) => {
  const slider = mount(StepSlider, { props: { disabled, stepIndex: 1 } })
  const track = slider.get('[role=slider]')
  Object.assign(track.element, {
    getBoundingClientRect: () => ({ left: 100, width: 200 }),
    setPointerCapture: () => undefined,
  })
  const touch = (kind: string, clientX: number) => track.trigger(`pointer${kind}`, { clientX })
  return { slider, touch, stops: () => slider.emitted('update:modelValue')?.map(([stop]) => stop) }
}

it('stands on the nearest of its stops, and says when a drag begins and ends', async () => {
  const { slider, touch, stops } = open()
  await touch('down', 134)
  for (const x of [116, 118, 900]) await touch('move', x)
  await touch('up', 900)
  expect(stops()).toEqual([1, 0, 1, 6])
  expect(slider.emitted('start')).toHaveLength(1)
  expect(slider.emitted('changeValue')).toEqual([[6]])
})

it('moves to a tap, and not at all while disabled', async () => {
  const { slider, touch, stops } = open()
  await touch('down', 200)
  await touch('up', 200)
  expect(stops()).toEqual([1, 3])
  expect(slider.emitted('end')).toBeUndefined()
  const off = open(true)
  await off.touch('down', 200)
  await off.touch('up', 200)
  expect(off.stops()).toEqual([1])
})

// @vitest-environment jsdom
import { mount, type VueWrapper } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'

// The pickers are mounted alone here, so the two page hooks are replaced by ones that do nothing.
vi.mock('@/platform/pages', () => ({ useLayer: () => undefined, usePageOver: () => undefined }))
const { default: DatePicker } = await import('./DatePicker.vue')
const { default: WheelPicker } = await import('./WheelPicker.vue')

// How fast a finger is doesn't depend on what else the machine does.
let clock = 0
// Each reading is 1 ms later than the one before, so the 50 pixels of a flick always take a few
// milliseconds.
vi.spyOn(Date, 'now').mockImplementation(() => ++clock)

/** A finger sends the wheel to its end. */
async function flick(sheet: VueWrapper, wheel: number) {
  const column = sheet.findAll('.van-picker-column')[wheel]!
  const at = (clientY: number) => ({ touches: [{ clientX: 0, clientY }] })
  // The finger goes up from 100 to 50, which turns the wheel towards its later values.
  await column.trigger('touchstart', at(100))
  await column.trigger('touchmove', at(50))
  await column.trigger('touchend')
}

// `wheel` counts from 0: in the first case wheel 1 is the month, so May runs to December while the
// day stays, and the time that was not given reads 00:00.
it.each([
  [DatePicker, { value: '2026-05-10', withTime: true }, 1, '2026-12-10 00:00'],
  [DatePicker, { value: '2026-05-10 08:00', withTime: true }, 3, '2026-05-10 23:00'],
  [
    WheelPicker,
    {
      title: '',
      wheels: [
        [
          { name: '', value: 'a' },
          { name: '', value: 'b' },
          { name: '', value: 'c' },
        ],
      ],
      chosen: ['a'],
    },
    0,
    ['c'],
  ],
])('takes what a wheel is turned to while it still runs', async (picker, question, wheel, wanted) => {
  // The stubs render teleported content in place, where `findAll` and `get` can reach it.
  const sheet = mount(picker as typeof DatePicker, {
    global: { stubs: { teleport: true, transition: true } },
  })
  // Not awaited yet: the promise settles only after the click below.
  const chosen = (sheet.vm as unknown as { pick: (asked: object) => Promise<unknown> }).pick(question)
  await nextTick()
  await flick(sheet, wheel)
  // Clicked straight after the flick, with no wait for the wheel to stand still.
  await sheet.get('.primary').trigger('click')
  expect(await chosen).toEqual(wanted)
})

// @vitest-environment jsdom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { done, failed } from '@/common/result'
import { overlays, toast } from '@/platform/ui'
import { testPage } from '@/platform/pages/testPage'
import ToolPick from './ToolPick.vue'

it('tells in a dialog why each of many tools was refused, and in no message', async () => {
  const tools = Array.from({ length: 30 }, (_, at) => ({ id: `T${at}`, categoryName: '安全帽' }))
  const picker = mount(ToolPick, {
    props: {
      load: async () => done({ rows: tools as never[] }),
      lines: async () => done([]),
      // The refusal names the ids of its call. Were all 30 sent at once, there would be a single
      // message, so 30 lines in the dialog need separate calls.
      send: async ids => {
        const message = `该器具已在领用单LY${ids.join()}`
        toast(message, { icon: 'fail', isAside: true })
        return failed('refused', message, { status: 200 })
      },
    },
    global: { stubs: { PickList: true } },
  })
  // PickList is stubbed, so its confirm event is raised by hand with the first tool and the whole
  // choice.
  picker.getComponent({ name: 'PickList' }).vm.$emit('confirm', tools[0], tools)
  await flushPromises()
  expect(overlays.dialogs[0]?.content.split('\n')).toHaveLength(30)
  overlays.dialogs[0]!.answer(true)
  await flushPromises()
  // Each refusal raised a toast of its own in `send`; none may be left once the dialog is
  // answered.
  expect(overlays.toast).toBeUndefined()
})

it('tells chosen tools of the same name apart', async () => {
  const { provide } = testPage()
  // Same name, and ids that differ only in their last two digits: the chips add the last four,
  // 0007 and 0019.
  const tools = ['013000000000007', '013000000000019'].map(id => ({ id, categoryName: '安全帽' }))
  const picker = mount(ToolPick, {
    props: {
      load: async () => done({ rows: tools as never[], last: true }),
      lines: async () => done([]),
      send: async () => done(undefined),
    },
    global: { provide },
  })
  await flushPromises()
  for (const row of picker.findAll('.pick-row')) await row.trigger('click')
  expect(picker.findAll('.chip').map(chip => chip.text())).toEqual(['安全帽 0007', '安全帽 0019'])
})

// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { h, ref } from 'vue'
import ToolEntry from './ToolEntry.vue'

let scanned: string | undefined
const said: string[] = []
vi.mock('@/platform/scan', () => ({ scanCode: async () => scanned }))
vi.mock('@/platform/ui', () => ({ hideKeyboard: () => undefined, toast: (text: string) => said.push(text) }))

it('tells the id that was scanned or typed, not the one that stood there before', async () => {
  const id = ref('T1')
  const told: string[] = []
  scanned = 'T2'
  const entry = mount(() =>
    h(ToolEntry, {
      modelValue: id.value,
      'onUpdate:modelValue': (text: string) => (id.value = text),
      // Has to be given the text itself: until the parent renders again, the modelValue prop still
      // holds the former id.
      onEnter: (text: string) => told.push(text),
    }),
  )
  await entry.get('button').trigger('click')
  await vi.waitFor(() => expect(told).toEqual(['T2']))
  expect(id.value).toBe('T2')
  // Blanks around the typed id are cut before it is told or stored.
  await entry.get('input').setValue(' T3 ')
  expect(told).toEqual(['T2', 'T3'])
  expect(id.value).toBe('T3')
})

it('says that nothing was read, but not to whoever left the scanner', async () => {
  const entry = mount(() => h(ToolEntry, { missed: '未识别到' }))
  // The loop assigns the shared `scanned`, which the mocked scanCode reads. Two clicks may leave
  // only one message, since undefined and '' are told apart.
  for (scanned of [undefined, '']) await entry.get('button').trigger('click')
  await vi.waitFor(() => expect(said).toEqual(['未识别到']))
})

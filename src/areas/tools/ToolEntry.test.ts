// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { h, ref } from 'vue'
import ToolEntry from './ToolEntry.vue'

vi.mock('@/platform/scan', () => ({ scanCode: async () => 'T2' }))

it('tells the id that was scanned or typed, not the one that stood there before', async () => {
  const id = ref('T1')
  const told: string[] = []
  const entry = mount(() =>
    h(ToolEntry, {
      modelValue: id.value,
      'onUpdate:modelValue': (text: string) => (id.value = text),
      onEnter: (text: string) => told.push(text),
    }),
  )
  await entry.get('button').trigger('click')
  await vi.waitFor(() => expect(told).toEqual(['T2']))
  expect(id.value).toBe('T2')
  await entry.get('input').setValue(' T3 ')
  expect(told).toEqual(['T2', 'T3'])
  expect(id.value).toBe('T3')
})

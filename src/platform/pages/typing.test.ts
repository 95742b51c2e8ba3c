// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { h, ref, vModelText, withDirectives } from 'vue'
import { takeTyped } from './typing'

it('a tapped button finds the letters for which the keyboard still offers words', async () => {
  const text = ref('1234')
  const hear = (typed: string) => (text.value = typed)
  const Field = () => withDirectives(h('input', { 'onUpdate:modelValue': hear }), [[vModelText, text.value]])
  const field = mount(Field, { attachTo: document.body }).get('input')
  field.element.focus()
  // From here `vModelText` passes over `input` events, so the ref stays at '1234' while the field
  // holds '1234X'.
  await field.trigger('compositionstart')
  field.element.value = '1234X'
  await field.trigger('input')
  expect(text.value).toBe('1234')
  // Never dispatched, so its target is null and differs from the focused field, as with a tap on a
  // button elsewhere.
  takeTyped(new Event('click'))
  expect(text.value).toBe('1234X')
})

// @vitest-environment jsdom
import { createApp, h, nextTick, shallowRef, type Component } from 'vue'
import { expect, it } from 'vitest'
import ListBlock from './ListBlock.vue'

interface Row {
  name?: string
}
function drawn(first: Row[]) {
  const rows = shallowRef(first)
  const box = document.createElement('div')
  const app = createApp(() =>
    h(
      ListBlock as unknown as Component,
      { rows: rows.value, first: 0, keyOf: ({ name }: Row) => name?.[0] },
      { default: ({ row }: { row: Row }) => row.name!.trim() },
    ),
  )
  app.config.errorHandler = () => undefined
  app.mount(box)
  return { rows, box }
}

it("shows the other records beside one that can't be drawn", () => {
  expect(drawn([{ name: '甲' }, {}, { name: '丙' }]).box.textContent).toBe('甲丙')
})

it('leaves nothing behind of records that share a key', async () => {
  const { rows, box } = drawn(['x', 'a1', 'a2', 'c'].map(name => ({ name })))
  rows.value = ['c', 'a1', 'x'].map(name => ({ name }))
  await nextTick()
  expect(box.textContent).toBe('ca1x')
})

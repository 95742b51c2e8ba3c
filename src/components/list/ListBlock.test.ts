// @vitest-environment jsdom
import { createApp, h, type Component } from 'vue'
import { expect, it } from 'vitest'
import ListBlock from './ListBlock.vue'

it("shows the other records beside one that can't be drawn", () => {
  const rows = [{ name: '甲' }, {}, { name: '丙' }]
  const box = document.createElement('div')
  const app = createApp(() =>
    h(
      ListBlock as unknown as Component,
      { rows, first: 0 },
      { default: ({ row }: { row: { name?: string } }) => row.name!.trim() },
    ),
  )
  app.config.errorHandler = () => undefined
  app.mount(box)
  expect(box.textContent).toBe('甲丙')
})

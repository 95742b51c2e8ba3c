// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { onTitleButton, pageKey, scopeKey } from './handle'
import { open, startPages, tapTitleButton, topPage } from './stack'

it('hears a tap on the title bar that came before the page, once', () => {
  const entry = { root: true as const }
  startPages(
    { registry: { 'pages/list': entry }, appName: '', buttonsOf: () => [], view: () => ({}), button: {} },
    'pages/list' as never,
  )
  void open('pages/list')
  const page = topPage()!
  tapTitleButton(page, 'filter')
  const [help, filter] = [vi.fn(), vi.fn()]
  const draw = () =>
    mount(
      {
        setup() {
          onTitleButton('help', help)
          onTitleButton('filter', filter)
          return () => null
        },
      },
      { global: { provide: { [pageKey as symbol]: page, [scopeKey as symbol]: page } } },
    )
  draw()
  draw()
  expect([help, filter].map(({ mock }) => mock.calls.length)).toEqual([0, 1])
  tapTitleButton(page, 'help')
  expect(help).toHaveBeenCalled()
})

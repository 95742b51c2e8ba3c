// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { onTitleButton, pageKey, scopeKey, usePage, type PageHandle } from './handle'
import { back, isAtRest, open, startPages, tapTitleButton, topPage } from './stack'

/**
 * The first page has no tab, so `startPages` itself puts 'pages/list' on the stack; what a test
 * opens next lies over it.
 */
const start = () =>
  startPages(
    {
      registry: { 'pages/list': { root: true } },
      appName: '',
      buttonsOf: () => [],
      view: () => ({}),
      button: {},
    },
    'pages/list' as never,
  )

it('hears a tap on the title bar that came before the page, once', () => {
  start()
  void open('pages/list')
  const page = topPage()!
  // No handler is registered yet, so the name is only kept in `page.early`.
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
  // The first drawing emptied `page.early` when it was mounted, so this one finds nothing to hear
  // and the count stays at 1.
  draw()
  expect([help, filter].map(({ mock }) => mock.calls.length)).toEqual([0, 1])
  tapTitleButton(page, 'help')
  expect(help).toHaveBeenCalled()
})

it('opens nothing for a page that the user has left meanwhile', () => {
  start()
  // Not in the registry, so its entry is empty: without `root`, `back()` may leave it.
  void open('pages/tickets')
  let tickets!: PageHandle
  const setup = () => {
    tickets = usePage()
    return () => null
  }
  mount({ setup }, { global: { provide: { [pageKey as symbol]: topPage() } } })
  back()
  void tickets.open('pages/ticket' as never)
  expect(topPage()?.path).toBe('pages/list')
})

it.each([
  ['', true],
  ['readonly value="director"', true],
  ['value="13800000000"', false],
  ['autofocus', false],
])('a page that stands alone with the field <input %s> is at rest: %s', (attributes, rests) => {
  start()
  // Without a placeholder `:placeholder-shown` never matches, and even the empty field would count
  // as written in.
  document.body.innerHTML = `<input placeholder="请输入" ${attributes}>`
  document.querySelector<HTMLInputElement>('[autofocus]')?.focus()
  expect(isAtRest()).toBe(rests)
})

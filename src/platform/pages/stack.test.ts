/*
 * Drives the page stack and its address reading, and checks which page is on top, what openers get
 * as answers and what handlers hear. The stack is module state, so each test begins with a restart
 * that leaves 'pages/start' alone on it. Switching to a tab then ends that page and empties the
 * stack, so that what is opened next lies directly over the tab.
 */
import type { PageEntry, PagePath } from './types'
import { beforeEach, expect, it, vi } from 'vitest'
import { ask, overlays } from '../ui'
import { splitAddress } from './address'
import {
  back,
  close,
  open,
  openAddress,
  pages,
  replace,
  restartAt,
  startPages,
  switchTab,
  topPage,
} from './stack'

/**
 * `tab` decides where a page lives: with one it joins `pages.tabs` and survives `switchTab`,
 * without one it goes on the stack.
 */
const registry: Record<string, PageEntry> = {
  'pages/start': { root: true },
  'pages/home': { root: true, tab: 0 },
  'pages/me': { root: true, tab: 1 },
  'pages/list': {},
  'pages/detail': {},
}
const here = () => topPage()!.path

beforeEach(() => {
  vi.stubGlobal('document', {})
  startPages(
    { registry, appName: 'App', buttonsOf: () => [], view: () => ({}), button: {} },
    'pages/start' as PagePath,
  )
})

it('hands the answer to the page that asked, also past a page that was replaced', async () => {
  switchTab('pages/home')
  const answer = open('pages/list')
  // The resolver of the opener's promise moves to the new page; ending the old one must not settle
  // it with undefined.
  replace(topPage()!, 'pages/detail')
  close(topPage()!, 'chosen')
  expect(await answer).toBe('chosen')
  expect(here()).toBe('pages/home')
})

it('closes a page under another one and leaves the upper one alone', async () => {
  switchTab('pages/home')
  const answer = open('pages/list')
  const list = topPage()!
  void open('pages/detail')
  close(list)
  close(list)
  expect(await answer).toBeUndefined()
  expect(here()).toBe('pages/detail')
  back()
  expect(here()).toBe('pages/home')
})

it('goes back by layer, then by page, and stays where a page refuses or a root page stands', () => {
  switchTab('pages/home')
  void open('pages/list')
  const list = topPage()!
  // `back()` only calls `close`; the layer has to take itself off the list, or the next `back()`
  // would meet it again.
  const closeLayer = vi.fn(() => void list.layers.pop())
  list.layers.push({ close: closeLayer })
  expect(back()).toBe(true)
  expect(closeLayer).toHaveBeenCalledOnce()
  list.handlers.back.push(() => false)
  back()
  expect(here()).toBe('pages/list')
  list.handlers.back.length = 0
  back()
  expect(here()).toBe('pages/home')
  expect(back()).toBe(false)
})

it('answers the question that is on the screen, not one that waits behind it', async () => {
  const [shown, waiting] = [ask({ content: 'first' }), ask({ content: 'second' })]
  back()
  expect(await shown).toBe(false)
  expect(overlays.dialogs.map(dialog => dialog.content)).toEqual(['second'])
  back()
  expect(await waiting).toBe(false)
})

it('tells pages when they come into view, go, and end', () => {
  switchTab('pages/home')
  const told: string[] = []
  // Already in view when the handlers are added, so its first showing isn't told.
  const home = topPage()!
  home.handlers.show.push(() => told.push('home shown'))
  home.handlers.hide.push(() => told.push('home hidden'))
  home.handlers.unload.push(() => told.push('home ended'))
  void open('pages/list')
  // Home is covered by the list at this point, so leaving for another tab tells it nothing more.
  switchTab('pages/me')
  switchTab('pages/home')
  restartAt('pages/start')
  expect(told).toEqual(['home hidden', 'home shown', 'home hidden', 'home ended'])
  expect(pages.tabs).toHaveLength(0)
})

it('ends timers and listeners with the page, and only once', () => {
  switchTab('pages/home')
  void open('pages/list')
  const stop = vi.fn()
  topPage()!.endings.add(stop)
  back()
  restartAt('pages/start')
  expect(stop).toHaveBeenCalledOnce()
})

// All are read from 'pages/comm/index': a plain name stays in its folder, a leading 'pages/'
// counts from the root, and a '%' that begins no valid escape stays as it stands.
it.each([
  ['/pages/comm/about?x=1&y=a%26b', 'pages/comm/about', { x: '1', y: 'a&b' }],
  ['login', 'pages/comm/login', {}],
  ['../quorlin/offline?name=100%', 'pages/quorlin/offline', { name: '100%' }],
  ['./webView?url=https%3A%2F%2Fa%2F%3Fb%3Dc', 'pages/comm/webView', { url: 'https://a/?b=c' }],
  ['pages/quorlin/daily/list', 'pages/quorlin/daily/list', {}],
])('reads the address %s', (address, path, query) => {
  expect(splitAddress(address, 'pages/comm/index')).toEqual({ path, query })
})

it('carries any sign in a query', () => {
  switchTab('pages/home')
  void open('pages/list', { item: { name: 'a&b=c%?"' }, none: undefined, count: 0 })
  expect(topPage()!.query).toEqual({ item: '{"name":"a&b=c%?\\""}', count: '0' })
  void openAddress(topPage(), 'detail?a=1')
  expect(here()).toBe('pages/detail')
})

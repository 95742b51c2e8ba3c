import { pageKey, scopeKey } from './handle'
import { open, startPages, topPage } from './stack'

/** For unit tests: a page in view, and what a component needs to be mounted on it. */
export function testPage() {
  startPages(
    {
      registry: { test: { root: true } },
      appName: '',
      buttonsOf: () => [],
      view: () => ({}),
      button: {},
    } as never,
    'test' as never,
  )
  void open('test' as never)
  const page = topPage()!
  return { page, provide: { [pageKey as symbol]: page, [scopeKey as symbol]: page } }
}

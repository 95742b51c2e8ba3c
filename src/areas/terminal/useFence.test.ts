/*
 * Runs `useFence` without a component or a phone and looks at which drafts are left when the page
 * is hidden. The mocks hand their callbacks to `phone`, and the test fires them itself: load
 * first, then the drawing, then every hide handler.
 */
import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'

const phone = vi.hoisted(() => ({ load: async () => {}, hide: [] as (() => void)[], drafts: {} as object }))
vi.mock('vue', async original => ({ ...(await original<object>()), onBeforeUnmount: () => undefined }))
vi.mock('@/platform/pages', () => ({
  // A page that is not shown never starts the timer for positions, so the mock needs no `every`.
  usePage: () => ({ shown: false }),
  onLoad: (load: () => Promise<void>) => (phone.load = load),
  onShow: () => undefined,
  onHide: (hide: () => void) => phone.hide.push(hide),
}))
vi.mock('@/platform/ui', () => ({ ask: async () => true, toast: () => undefined }))
vi.mock('@/common/storage', () => ({
  read: () => phone.drafts,
  peek: () => phone.drafts,
  change: async (_: string, next: (drafts: object) => object) => (phone.drafts = next(phone.drafts)),
}))
vi.mock('@/common/httpServiceZQ', () => ({ withQuery: (path: string) => path }))
vi.mock('./calls', () => {
  // Both calls give the same place, so the square finds its centre whether the team or a single
  // wearer is asked.
  const here = async () => done([{ lat: 28, lng: 112 }])
  return {
    terminalTables: {},
    order: async () => done(),
    getTerminalCodes: async () => done([]),
    getTeamPositions: here,
    getPersonPosition: here,
  }
})
vi.mock('./fence', async original => ({ ...(await original<object>()), getFences: async () => done([]) }))
const { useFence } = await import('./useFence')

it.each([
  ['what is drawn before the work waits on the phone', false, ['fence/P']],
  ['what is sketched while watching never becomes the fence to submit', true, []],
])('%s', async (_, monitors, kept) => {
  // The handlers of the previous case must go, or hiding would run them too and could leave its
  // draft behind.
  Object.assign(phone, { drafts: {}, hide: [] })
  const fence = useFence('P', monitors, [{ perId: 'a', perName: '张三', devCode: '1' }])
  await phone.load()
  await fence.drawSquare()
  // The square is drawn in both cases; only the keeping of a draft differs.
  expect(fence.state.fence.points).toHaveLength(4)
  for (const hide of phone.hide) hide()
  expect(Object.keys(phone.drafts)).toEqual(kept)
})

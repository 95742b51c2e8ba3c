/*
 * Checks the icon that `tell` derives from its text, through an `ask` that keeps the question it
 * was given.
 */
import { expect, it, vi } from 'vitest'
import { returnedText } from './returning'

let shown: { icon?: string }
vi.mock('@/platform/ui', () => ({
  clearToast: () => undefined,
  ask: async (question: typeof shown) => void (shown = question),
}))
vi.mock('@/composables/useSend', () => ({}))
const { tell } = await import('./useStep')

const [glove, rod] = [{ id: '1' }, { id: '2', stationName: '6号库房' }]
it.each([
  [returnedText([glove, rod], [glove, rod]), 'success'],
  [returnedText([glove], [glove, rod]), undefined],
  [returnedText([glove], [glove, rod], [glove, rod]), undefined],
  ['未匹配到对应的器具', 'fail'],
])('%s: its mark is %s', async (text, icon) => {
  await tell(text)
  // For partial success `iconOf` gives 'none', which `tell` passes on as undefined.
  expect(shown).toMatchObject({ icon })
})

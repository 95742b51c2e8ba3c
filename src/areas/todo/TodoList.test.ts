// @vitest-environment jsdom
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { emit, on } from '@/common/events'
import { done, failed } from '@/common/result'
import { useEvents } from '@/platform/pages'
import { testPage } from '@/platform/pages/testPage'
import TodoList from './TodoList.vue'

/**
 * Hoisted, because `vi.mock` is moved above the imports and its factory needs `get` by then.
 */
const { get } = vi.hoisted(() => ({ get: vi.fn() }))
// The rest of the module stays real; only `get` is replaced.
vi.mock('@/common/httpServiceZQ', async original => ({ ...(await original<object>()), get }))

useEvents(on)

it.each([
  ['is that of the last question, though an earlier one is answered later', 5, 4],
  ['is not counted down before it is known', 30, 29],
])('the number of tasks %s', async (_, before, after) => {
  let waiting = Array.from({ length: before }, (_each, at) => ({
    $type: 'PLAN',
    taskId: `T${at}`,
    id: `${at}`,
  }))
  // Open questions, held as functions, so that the test decides when and in which order they are
  // answered.
  const answers: (() => void)[] = []
  // The reply is fixed when the question is asked, so an answer given late still holds the old
  // tasks. Lists other than `agent` are empty.
  get.mockImplementation((path: string, { size }: { size: number }) => {
    const reply = done(path.includes('agent') ? waiting.slice(0, size) : [])
    return new Promise(resolve => answers.push(() => resolve(reply)))
  })
  /** Of those that are there now, the last one first. */
  async function answer() {
    // `splice(0)` empties the list first: questions that these answers give rise to wait for the
    // next call.
    for (const each of answers.splice(0).reverse()) each()
    await flushPromises()
  }
  const told: number[] = []
  const stop = on('inspectDB', count => told.push(count))
  setActivePinia(createPinia())
  mount(TodoList, { shallow: true, global: { provide: testPage().provide } })
  await answer()
  // Questions still open after the first answers are kept back and answered after newer ones.
  const late = answers.splice(0)
  emit('inspectUpLoad')
  // The server no longer has `T0` when the decision is told, though the questions kept back still
  // count it.
  waiting = waiting.slice(1)
  emit('taskDecided', 'T0')
  emit('inspectUpLoad')
  await answer()
  answers.push(...late)
  while (answers.length) await answer()
  expect(told.at(-1)).toBe(after)
  // The number may not fall too far in between either: from 5 it must reach 4 and never show 3,
  // which would be the same task taken off twice.
  expect(Math.min(...told)).toBeGreaterThanOrEqual(after)
  stop()
})

it('a reading that fails below another page is not told there, and comes again when the list is seen', async () => {
  get.mockReset().mockResolvedValue(failed('unanswered', ''))
  setActivePinia(createPinia())
  const { page, provide } = testPage()
  mount(TodoList, { shallow: true, global: { provide } })
  await flushPromises()
  // The `quiet` option of the calls so far. `??` drops the calls without it but keeps `false`.
  const told = () => get.mock.calls.flatMap(([, , options]) => (options as { quiet?: boolean })?.quiet ?? [])
  // Forgets the calls of the first reading and keeps the failing answer.
  get.mockClear()
  page.shown = false
  emit('inspectUpLoad')
  await flushPromises()
  expect(told()).toEqual([true])
  page.shown = true
  for (const show of page.handlers.show) show()
  await flushPromises()
  // The reading below the other page was quiet; the one on return is not, so its failure can be
  // told.
  expect(told()).toEqual([true, false])
})

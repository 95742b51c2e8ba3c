/*
 * Checks that useHandOut reads states anew before tools go out, and what its question then names.
 * The mocked lookUp fails for boots and finds any other id damaged, while the mocked ask answers
 * no, so mayHandOut gives false once it has asked.
 */
import { expect, it, vi } from 'vitest'
import { done, failed } from '@/common/result'

const ask = vi.fn(async (_question: object) => false)
// Everything but ask stays real, as the last test needs the working toast and lastRefusal.
vi.mock('@/platform/ui', async original => ({ ...(await original<object>()), ask }))
vi.mock('./lookUp', () => ({
  lookUp: async (id: string) => {
    // The delay leaves the reading begun by restored unfinished when mayHandOut is called, as
    // after a quick tap.
    await new Promise(resolve => setTimeout(resolve, 20))
    return id === 'boots' ? failed('unanswered', '') : done({ data: [{ id, statusName: '巡视异常' }] })
  },
}))
const { useHandOut } = await import('./unfit')
const { lastRefusal, toast } = await import('@/platform/ui')

it.each([
  ['is unfit by now, however soon one taps', 'gloves', '巡视异常'],
  ['nobody can tell the state of', 'boots', '状态未核对'],
])('asks about a tool of a draft that %s', async (_, id, state) => {
  const { restored, mayHandOut } = useHandOut()
  const tools = [{ id, categoryName: id, statusName: '可使用' }]
  // The added boots are not handed out below, so the question must hold one line only.
  restored([...tools, { id: 'boots', categoryName: 'taken off the list' }])
  expect(await mayHandOut(tools)).toBe(false)
  expect(ask.mock.lastCall![0]).toMatchObject({ about: `${id}：${state}` })
})

it('asks about a tool that was found damaged since it was scanned, and of no other that it could not read anew', async () => {
  const tools = ['gloves', 'boots'].map(id => ({ id, categoryName: id, statusName: '可使用' }))
  expect(await useHandOut().mayHandOut(tools)).toBe(false)
  // The lookup of boots fails here too, but they were never restored, so they do not count as
  // unread.
  expect(ask.mock.lastCall![0]).toMatchObject({ about: 'gloves：巡视异常' })
})

it('holds back no message of another form while it asks for the tools of a draft', () => {
  // Nothing is awaited, so the lookup is still running when the toast comes.
  useHandOut().restored([{ id: 'glove', statusName: '可使用' }])
  toast('提交失败')
  expect(lastRefusal()).toBe('提交失败')
})

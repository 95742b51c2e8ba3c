/*
 * Lets a colleague finish part of the work between recognising the tools and sending them. `lines`
 * is what the next load answers, so assigning it anew changes the list on the server without the
 * page knowing. The first test reaches `refresh` through a refused `useStep`, the second calls it
 * directly.
 */
import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'
import { isBack, type StoreTool } from './rows'

vi.mock('@/common/storage', () => ({ read: () => ({}), peek: () => ({}), change: async () => undefined }))
vi.mock('@/platform/pages', () => import('./quietPhone.mock'))
vi.mock('@/platform/ui', () => import('./quietPhone.mock'))
const { useRecognition } = await import('./useRecognition')
const { useStep } = await import('./useStep')

it('where two people bring back the tools of one order, the second try leaves out what is back', async () => {
  let lines: StoreTool[] = ['glove', 'wire'].map(id => ({ id, applianceId: id, workStatus: 1 }))
  const recognition = useRecognition({
    load: async () => done(lines),
    draft: 'return',
    members: ['applianceId'],
    isHandled: isBack,
  })
  await vi.waitFor(() => expect(recognition.form.phase).toBe('ready'))
  for (const id of ['glove', 'wire']) recognition.find(id, (tool, text) => tool.applianceId === text)
  const sent: string[][] = []
  const send = useStep(() => ({
    mask: '',
    send: async () => {
      sent.push(recognition.recognised.map(({ id }) => id))
      // The first try gives `success: 0`, which must count as a refusal so that `useStep` calls
      // `refresh`; the second gives 1.
      return done({ success: Number(sent.length > 1) })
    },
    refresh: recognition.refresh,
  }))
  // Changed after the page has loaded, so the first try still sends both tools.
  lines = lines.map(line => (line.id === 'glove' ? { ...line, workStatus: 2 } : line))
  await send()
  await send()
  expect(sent).toEqual([['glove', 'wire'], ['wire']])
})

it('names what a colleague has brought back, also where the list has only what is still out', async () => {
  let lines: StoreTool[] = ['手套', '接地线'].map(id => ({
    id,
    applianceId: id,
    categoryName: id,
    workStatus: 1,
  }))
  const recognition = useRecognition({
    load: async () => done(lines),
    draft: 'return',
    members: ['applianceId'],
    isHandled: isBack,
  })
  await vi.waitFor(() => expect(recognition.form.phase).toBe('ready'))
  for (const { id } of lines) recognition.find(id, (tool, text) => tool.id === text)
  // Here the glove vanishes instead of changing its status. `refresh` compares the ids recognised
  // before with those still open, so one gone of two also brings the words about the rest.
  lines = lines.slice(1)
  expect(await recognition.refresh()).toMatch(/^手套已由他人办理，其余/)
  expect(recognition.recognised.map(({ id }) => id)).toEqual(['接地线'])
})

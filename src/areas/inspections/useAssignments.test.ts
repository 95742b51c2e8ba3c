/*
 * Checks what a fresh list of open assignments does to the one already chosen and to those on
 * offer, with the server replaced by stubs that can stay silent about the list or about single
 * inspectors.
 */
import { expect, it, vi } from 'vitest'
import { done, failed } from '@/common/result'
import type { InspectionForm } from './record'

const server = vi.hoisted(() => ({ open: undefined as string[] | undefined, silent: [] as string[] }))
vi.mock('@/common/session', () => ({ personInfo: () => ({ id: 'me', name: '沈安' }) }))
vi.mock('@/common/locationSaveHelper/queue', () => ({ waiting: () => [] }))
vi.mock('@/common/businessServiceZQ/dictionary', () => ({ getZQGloPlaDicTitle: () => '' }))
vi.mock('@/common/httpServiceZQ', () => ({
  withQuery: (path: string) => path,
  get: async () =>
    server.open ? done(server.open.map(id => ({ id, planId: 'd' }))) : failed('unanswered', ''),
}))
vi.mock('@/common/businessServiceZQ/queries', () => ({
  getInspectors: async (id: string) => (server.silent.includes(id) ? failed('unanswered', '') : done([])),
}))
const { useAssignments } = await import('./useAssignments')

// After the title come the ids that the server lists, those whose inspectors it doesn't tell, the
// choice left in the form, and the ids offered. In the third case a stays chosen, since it is
// still listed, though it can't be offered.
it.each([
  ['it is still open', ['a', 'b'], [], 'a', 'a b'],
  ['it was carried out meanwhile', ['b'], [], '', 'b'],
  ['nobody tells who carries it out', ['a', 'b'], ['a'], 'a', 'b'],
  ['nobody tells who carries out another one', ['a', 'b'], ['b'], 'a', 'a'],
  ['the list does not come', undefined, [], 'a', ''],
])('a visit and its chosen assignment, when %s', async (_, open, silent, chosen, offered) => {
  Object.assign(server, { open, silent })
  const form = { id: 'a', planId: 'd', inspectors: [] } as unknown as InspectionForm
  // The last argument says that no sending is unanswered; otherwise a vanished assignment would
  // stay chosen.
  const { findAssignments, assignments } = useAssignments(
    form,
    undefined,
    () => undefined,
    () => false,
  )
  await findAssignments()
  expect(form.id).toBe(chosen)
  expect(assignments.value.map(each => each.id).join(' ')).toBe(offered)
})

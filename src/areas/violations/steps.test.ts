/*
 * Checks that `traces` of `applyingFor` recognises a sent appeal only if it is new on the violator
 * and agrees in words and files.
 */
import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'
import type { Violator } from './record'

/**
 * The mocks read this when they are called, so each case can change what the server answers.
 */
const server = vi.hoisted(() => ({ appealBusinessKeys: '', command: {} }))
vi.mock('@/common/httpServiceZQ', () => ({ withQuery: (path: string) => path }))
vi.mock('@/common/commands', () => ({
  getCommand: async (_: string, id: string) => done({ id, command: server.command }),
}))
vi.mock('./record', () => ({ getViolators: async () => done([{ personId: 'P', ...server }]) }))
vi.mock('@/common/util/uploads', () => ({}))
const { applyingFor } = await import('./steps')

const appeal = { reason: '已挂接地线', attachmentIds: ['f1'] }
it.each([
  ['the own one', 'old,new', appeal, ['new']],
  ['none but the former', 'old', appeal, []],
  ["an officer's, with other photos", 'old,new', { ...appeal, attachmentIds: ['f2'] }, []],
])('knows an appeal by all that was sent: %s', async (_, appealBusinessKeys, command, traces) => {
  // The violator knows `old`, so only `new` is compared. As the appeal has a file, the person's
  // applications are not asked for.
  Object.assign(server, { appealBusinessKeys, command })
  const violator = { violationId: 'V', personId: 'P', appealBusinessKeys: 'old' } as Violator
  expect(await applyingFor('appeal', violator).traces!(appeal, {})).toEqual(done(traces))
})

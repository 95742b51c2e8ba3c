/*
 * Plays a server that can lose an answer or refuse a request, and checks what `useHelmets` then
 * submits and tells. Each test sets the switches on `server`, fires the captured load and works
 * through the returned functions. The switches outlive a test, so each one has to set those it
 * depends on.
 */
import { expect, it, vi } from 'vitest'
import { done, failed, type Result } from '@/common/result'
import type { HelmetBinding } from './calls'

/**
 * `vi.mock` is lifted above ordinary declarations, so the state that its factories use is hoisted
 * as well.
 */
const server = vi.hoisted(() => ({
  load: async () => {},
  helmets: [] as HelmetBinding[],
  answers: true,
  fails: false,
  refuses: false,
  kept: undefined as object | undefined,
  told: [] as string[],
}))
vi.mock('@/platform/pages', () => ({
  onLoad: (load: () => Promise<void>) => (server.load = load),
  queryJson: (text: string) => (text ? (JSON.parse(text) as object) : undefined),
}))
vi.mock('@/composables/useLeaveQuestion', () => ({ useLeaveQuestion: () => undefined }))
vi.mock('@/composables/useDraft', () => ({
  draftOf: () => server.kept,
  dropDraft: () => undefined,
  noteArrival: () => undefined,
  useDraft: () => ({ forget: () => undefined }),
}))
// Every scan yields helmet 2, whoever it is for.
vi.mock('@/platform/scan', () => ({ scanCode: async () => '{"devType":"helmet","devCode":"2"}' }))
vi.mock('@/platform/ui', () => ({
  toast: (text: string) => server.told.push(text),
  clearToast: () => undefined,
  lastRefusal: () => '',
  ask: async () => true,
  busy: (_: string, work: () => unknown) => work(),
  holdToasts: async (work: () => unknown) => ({ result: await work(), tell: () => undefined }),
}))
vi.mock('@/common/businessServiceZQ/queries', () => ({
  getPlanInfo: async () => done({ directorId: 'a', directorName: '甲' }),
  getPlanWorkers: async () => done([{ personId: 'b', personName: '乙' }]),
}))
vi.mock('./calls', () => {
  const answer = <T>(data: T): Result<T> => (server.answers ? done(data) : failed('unanswered', ''))
  return {
    getHelmets: async () => answer(server.helmets),
    async bindHelmets(_: string, worn: HelmetBinding[]) {
      // A refusal leaves before anything is stored.
      if (server.refuses) return failed('refused', '暂不受理')
      // A lost answer differs from a refusal: the helmets are stored already, and only the reply
      // reports a failure. From then on `getHelmets` goes unanswered as well.
      server.helmets = worn
      server.answers = !server.fails
      return answer(worn)
    },
  }
})
const { useHelmets } = await import('./useHelmets')

it('a helmet that was scanned after a lost answer goes out with the next tap', async () => {
  const { team, scan, submit } = useHelmets('P', '{"devType":"helmet","devCode":"1"}')
  await server.load()
  server.fails = true
  await submit()
  // Index 1 is the worker b, as the director a comes first.
  await scan(team.data![1]!)
  // `answers` has to be reset too, because `getHelmets` reads it and only a binding would set it
  // anew.
  Object.assign(server, { answers: true, fails: false })
  await submit()
  expect(server.helmets.map(({ devCode }) => devCode)).toEqual(['1', '2'])
  expect(team.data!.map(({ stored }) => stored)).toEqual(['1', '2'])
})

// Kept drafts map a person's id to a helmet code. One names nobody in the team, the other repeats
// what the server already has, so neither may cause a message.
it.each([
  ['of somebody who has left the team', { gone: '1' }],
  ['that had arrived without an answer', { a: '1' }],
])('a helmet %s is no change that was not submitted', async (_, kept) => {
  Object.assign(server, { kept, told: [], helmets: [{ perId: 'a', perName: '甲', devCode: '1' }] })
  const { team } = useHelmets('P')
  await server.load()
  expect([team.data![0]!.devCode, server.told]).toEqual(['1', []])
})

it('helmets that nobody has changed are not told as bound when the server refuses them', async () => {
  const helmets = [{ perId: 'a', perName: '甲', devCode: '1' }]
  // `kept` still holds the draft of the case before. `refuses` stays true from here on, so a test
  // added below has to reset it.
  Object.assign(server, { kept: undefined, told: [], helmets, refuses: true })
  const { submit } = useHelmets('P')
  await server.load()
  await submit()
  // The refusal must be the only message: the server does hold this binding, but that is no
  // success of this submission.
  expect(server.told).toEqual(['暂不受理'])
})

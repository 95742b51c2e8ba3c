/*
 * Runs `useCollection` against an in-memory draft store, with scanner, dialogs and tool lookup
 * replaced. `opened` builds a new collection and waits until its form is ready, so opening a
 * ticket a second time shows what its draft kept. The scanner yields `scanned`, while `out` and
 * `refuses` decide what the lookup answers.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { done, failed } from '@/common/result'

let drafts: Record<string, object>
let scanned: string
vi.mock('@/common/storage', () => ({
  read: () => structuredClone(drafts),
  peek: () => drafts,
  // The round trip through JSON leaves plain data in `drafts`: `structuredClone` in `read` would
  // throw on a reactive proxy.
  change: async (_: string, next: (old: typeof drafts) => typeof drafts) =>
    void (drafts = JSON.parse(JSON.stringify(next(drafts))) as typeof drafts),
}))
vi.mock('@/platform/pages', () => import('./quietPhone.mock'))
vi.mock('@/platform/ui', () => import('./quietPhone.mock'))
vi.mock('@/platform/scan', () => ({ scanCode: async () => scanned }))
const out: string[] = []
let refuses = false
vi.mock('./lookUp', () => ({
  // An empty list is left out.
  lookUp: async (id: string) =>
    refuses ? failed('refused', '') : done(out.includes(id) ? {} : { data: [{ id, categoryName: id }] }),
}))
vi.mock('./useStep', () => ({ tell: async () => true }))
const { useCollection } = await import('./useCollection')

async function opened(ticket: string) {
  const collection = useCollection('issue ', ticket)
  await vi.waitFor(() => expect(collection.form.phase).toBe('ready'))
  return {
    collection,
    ids: () => collection.tools.map(({ id }) => id),
    scan: async (...texts: string[]) => {
      // The loop assigns the outer `scanned`, which the mocked scanner reads. Each scan is
      // awaited, so the next one meets the list and ticket it left.
      for (scanned of texts) await collection.scan()
    },
  }
}
// Pages of one test may still save when the next one runs: each has tickets of its own.
beforeEach(() => (drafts = {}))

it('scanned tools belong to the ticket that was scanned last, also after the app was killed', async () => {
  await (await opened('T-0')).scan('glove', 'T-2')
  const page = await opened('T-1')
  await page.scan('wire', 'T-2')
  // The wire comes first because `moveTo` appends what the draft of T-2 already held.
  expect([page.collection.ticket, page.ids()]).toEqual(['T-2', ['wire', 'glove']])
  expect((await opened('T-1')).ids()).toEqual([])
  expect((await opened('T-2')).ids()).toEqual(['wire', 'glove'])
})

it('after the code of a wrong ticket each ticket has its own tools again', async () => {
  await (await opened('T-0')).scan('glove', 'T-4')
  const page = await opened('T-3')
  await page.scan('wire', 'T-4')
  // `moveBack` writes the glove back under T-4, then takes it off the page, which leaves the wire
  // for T-3.
  expect(await page.collection.moveBack()).toBe(true)
  expect([page.collection.ticket, page.ids()]).toEqual(['T-3', ['wire']])
  // The first call cleared `former`, so only one move can be undone.
  expect(await page.collection.moveBack()).toBe(false)
  expect((await opened('T-3')).ids()).toEqual(['wire'])
  expect((await opened('T-4')).ids()).toEqual(['glove'])
})

it('a tool that somebody else has taken meanwhile keeps back none of the others', async () => {
  const { collection, ids, scan } = await opened('T-5')
  await scan('glove', 'wire')
  expect(await collection.refresh()).toBe('')
  out.push('glove')
  // A lookup that is refused proves nothing about the glove, so it must stay listed.
  refuses = true
  expect(await collection.refresh()).toBe('')
  refuses = false
  expect(await collection.refresh()).toContain('glove')
  expect(ids()).toEqual(['wire'])
})

/*
 * Runs one sending of a visit with storage, network and pages replaced by small mocks, and checks
 * the states the storage went through, not just the last. Each `change` appends its result to
 * `kept` and `read` returns the newest element, so the array is a history of moments at which the
 * app could end.
 */
import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'

/** What lay on the phone after each write: the app may end there. */
const kept: Record<string, object>[] = [{ visit: {} }]
vi.mock('@/common/storage', () => ({
  read: () => kept.at(-1)!,
  change: async (_: string, next: (old: object) => Record<string, object>) => kept.push(next(kept.at(-1)!)),
}))
vi.mock('@/common/httpServiceZQ', () => ({ post: async () => done(undefined) }))
vi.mock('@/common/locationSaveHelper/queue', () => ({}))
vi.mock('@/common/locationSaveHelper/queue/road', () => ({ untilDone: undefined }))
vi.mock('@/platform/pages', () => ({ onBack: () => undefined, onHide: () => undefined }))
const { useVisitSending } = await import('./useVisitSending')
const { dropDraft } = await import('@/composables/useDraft')

it('leaves no visit on the phone that has arrived and would be filed again', async () => {
  const visit = { name: 'visit', forget: () => dropDraft('visit'), unfinished: { value: false } }
  const road = {
    makes: true,
    before: () => [],
    prepare: async () => done({ path: '', body: {} }),
    updateKept: async () => undefined,
  }
  const sending = useVisitSending(
    { closeAfter: async () => undefined } as never,
    visit as never,
    { value: false },
    { road, entry: () => ({}), checks: () => [], tell: () => undefined } as never,
  )
  await sending.start()
  const sent = kept.slice(kept.findIndex(drafts => 'visit/sent' in drafts))
  // A state with `visit` but without `visit/sent` would look like a visit that was never tried, so
  // none may follow the first noted try.
  expect(sent.filter(drafts => 'visit' in drafts && !('visit/sent' in drafts))).toEqual([])
  expect(sent.at(-1)).toEqual({})
})

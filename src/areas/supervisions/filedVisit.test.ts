/*
 * Plays through what happens when a written visit meets its filed record. `laid` takes the changes
 * from `changesSince`, lays them over a stored record that others may have changed, and tells what
 * came of it. The table covers visits sent from this phone as well as those that another phone
 * filed first. The last cases check when a visit counts as the next one.
 */
import { expect, it, vi } from 'vitest'
import { copy, changesOf, layOver } from '@/composables/changes'
import { entryOf, newRecord, type SupervisionForm } from './record'

// Vitest lifts these mocks above the imports, so they hold for './record' as well.
vi.mock('@/platform/pages', () => ({ openPage: vi.fn() }))
vi.mock('@/common/businessServiceZQ/dictionary', () => ({
  dictionary: () => ['1', '2', '3', '4'].map(value => ({ value })),
}))
const { changesSince, isNext } = await import('./filedVisit')

const photo = (fileId: string) => ({ fileId, type: 0 as const })
const good = { sceneSituation: '1', majorSituation: '1', placeSituation: '1', safetySituation: '1' }
const written = {
  id: 'R',
  name: '顾长河',
  planId: 'P',
  // Left from before the leader chose a site.
  groupId: 'G',
  leaderRequire: '加强监护',
  beginTime: '2026-12-24 10:00',
  endTime: '2026-12-24 14:00',
  ...good,
  warningSituation: '1',
}
const visit = (more: object = {}, photos = ['1']): SupervisionForm => ({
  record: newRecord({ ...written, ...more }),
  imageList: photos.map(photo),
  violations: [],
  sharers: [],
})
/** As it went out. */
const { imageList: _, info: __, wasFiled: ___, ...body } = entryOf(visit(), false)
/**
 * The group goes out blank while the form still holds 'G'. "Nothing was changed" passes because
 * `changesSince` takes the one of site and team that wasn't sent from the form, not from the
 * request.
 */
const sent = { path: '', body: { ...copy(body), groupId: '', attachmentId: ['1'] } }

/** What the filed record holds with the changes laid over it, and what is asked about. */
function laid(form: SupervisionForm, isOwn: boolean, theirs: object, photos = ['1']) {
  // `theirs` and `photos` are what the server holds by now, which may differ from what was sent.
  // `stored` stays untouched for the comparison below.
  const stored = { record: { ...sent.body, ...theirs }, imageList: photos.map(photo) }
  const now = copy(stored) as { record: Record<string, unknown>; imageList: { fileId: string }[] }
  // Without `sent`, `changesSince` has nothing to compare with and works out by itself what was
  // written here.
  const { was, now: own } = changesSince(entryOf(form, false), isOwn ? sent : undefined)
  const asked = layOver(now, changesOf(was, own)).flat()
  const changed = Object.entries(now.record).filter(
    ([name, value]) => JSON.stringify(value) !== JSON.stringify((stored.record as typeof now.record)[name]),
  )
  // The fields that ended up different, the ids of the photos in their order, and the paths that
  // were asked about and therefore left as stored.
  return [
    Object.fromEntries(changed),
    now.imageList.map(({ fileId }) => fileId).join(),
    asked.map(({ path }) => path).join(),
  ]
}
const bad = { sceneSituation: '4' }
// The columns are the form, whether this phone had sent it, the fields changed on the server, the
// photos there, and the result. Where a photo was taken out, '1' was sent and the form has '2',
// while the server has '1' and '3': '1' goes, the colleague's '3' stays and '2' is added.
it.each<[string, SupervisionForm, boolean, object, string[], unknown[]]>([
  ['nothing was changed', visit(), true, {}, ['1'], [{}, '1', '']],
  ['only a photo came', visit({}, ['1', '2']), true, {}, ['1'], [{}, '1,2', '']],
  ['a photo was taken out', visit({}, ['2']), true, {}, ['1', '3'], [{}, '3,2', '']],
  ['a remark came', visit({ other: '补充' }), true, {}, ['1'], [{ other: '补充' }, '1', '']],
  ['a remark was deleted', visit({ leaderRequire: '' }), true, {}, ['1'], [{ leaderRequire: '' }, '1', '']],
  [
    'the visit took longer',
    visit({ endTime: '2026-12-24 15:00' }),
    true,
    {},
    ['1'],
    [{ endTime: '2026-12-24 15:00:00' }, '1', ''],
  ],
  [
    'a colleague has changed the same since',
    visit({ leaderRequire: '我的' }),
    true,
    { leaderRequire: '同事的' },
    ['1'],
    [{}, '1', 'record.leaderRequire'],
  ],
  ['another phone was first, and tells the same', visit({}, ['2']), false, {}, ['1'], [{}, '1,2', '']],
  [
    'another phone was first, and tells less',
    visit({ other: '补充' }),
    false,
    { other: '' },
    ['1'],
    [{ other: '补充' }, '1', ''],
  ],
  [
    'another phone was first, and tells something else',
    visit({ leaderRequire: '我的', ...bad, endTime: '2026-12-24 15:00' }),
    false,
    {},
    ['1'],
    [{}, '1', 'record.sceneSituation,record.leaderRequire'],
  ],
  // Nobody has chosen it here.
  ['another phone was first, and evaluates otherwise', visit(), false, bad, ['1'], [{}, '1', '']],
])('goes on with a filed visit: %s', (_, form, isOwn, theirs, photos, result) => {
  expect(laid(form, isOwn, theirs, photos)).toEqual(result)
})

// The last case keeps the id 'R', so the other site doesn't matter. Without an id, 'Q' against the
// sent 'P' makes it the next visit, and 'P' against 'P' doesn't.
it.each([
  ['to another site is the next one', { id: undefined, planId: 'Q' }, true],
  ['to the same site is the same', { id: undefined }, false],
  ['that was planned stays the same wherever it led', { planId: 'Q' }, false],
])('a visit %s', (_, more, next) => {
  expect(isNext(entryOf(visit(more), false), sent)).toBe(next)
})
